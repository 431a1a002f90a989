#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder that goes with the test, and that no other test shares.
struct TemporaryFolder {
    TemporaryFolder() { mkdtemp(path.data()); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    std::string path = std::filesystem::temp_directory_path() / "testXXXXXX";
};
