#pragma once

#include <cstdlib>
#include <optional>
#include <string>

// A variable of the environment, for the length of a block. Without a value it is missing there.
class Variable {
public:
    Variable(const char* name, const char* value) : name(name)
    {
        if (const char* text = getenv(name))
            old = text;
        value ? setenv(name, value, 1) : unsetenv(name);
    }
    Variable(const Variable&) = delete;
    ~Variable() { old ? setenv(name, old->c_str(), 1) : unsetenv(name); }

private:
    const char* name;
    std::optional<std::string> old;
};
