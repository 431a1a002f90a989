#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Whole files. Both throw std::runtime_error with a message for the user.
std::vector<uint8_t> ReadFile(const std::string& path);
void WriteFile(const std::string& path, const std::vector<uint8_t>& bytes);
