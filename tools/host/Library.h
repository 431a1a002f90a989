#pragma once

#include <string>

// A plug-in's library, loaded as hosts load it.
class Library {
public:
    explicit Library(const std::string& path); // throws std::runtime_error
    Library(const Library&) = delete;
    ~Library();

    void* GetHandle() const { return handle; }
    template <class Function>
    Function Find(const char* name) const // null when it isn't exported
    {
        return (Function)FindSymbol(name);
    }
    template <class Function>
    Function Get(const char* name) const // throws when it isn't exported
    {
        return (Function)GetSymbol(name);
    }

    static bool IsLoaded(const std::string& path); // by anyone in this process

    // The library inside a VST3 bundle.
    static std::string GetBundleBinary(const std::string& bundle);

private:
    void* FindSymbol(const char* name) const;
    void* GetSymbol(const char* name) const;

    void* handle;
};
