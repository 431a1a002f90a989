/*
 * Reads and writes whole files as bytes and turns failures into exceptions.
 */
#include "host/Files.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

std::vector<uint8_t> ReadFile(const std::string& path)
{
    // On Linux a folder can be opened for reading, so it would pass for an empty file.
    if (std::filesystem::is_directory(path))
        throw std::runtime_error(path + " is a folder, not a file.");
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error("The file " + path + " can't be opened.");
    return {std::istreambuf_iterator<char>(file), {}};
}

void WriteFile(const std::string& path, const std::vector<uint8_t>& bytes)
{
    std::ofstream file(path, std::ios::binary);
    file.write((const char*)bytes.data(), (std::streamsize)bytes.size());
    // Closing writes out what is still buffered, so that a full disk shows in the check below,
    // too.
    file.close();
    if (!file)
        throw std::runtime_error("The file " + path + " can't be written.");
}
