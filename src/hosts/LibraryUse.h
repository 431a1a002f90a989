#pragma once

// Keeps the library's module alive. Each host adapter holds one, whichever its interface, so that the module
// ends with the last of them all.
class OxLibraryUse {
public:
    OxLibraryUse();
    OxLibraryUse(const OxLibraryUse&) = delete;
    ~OxLibraryUse();
};
