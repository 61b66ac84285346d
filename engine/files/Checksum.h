#pragma once

#include <string>

namespace engine {

class Data;

namespace utils {

/// The MD5 digest as 32 lower-case hexadecimal characters; empty when there is nothing to read.
std::string getFileMD5Hash(const std::string& filename);
std::string getDataMD5Hash(const Data& data);

} // namespace utils
} // namespace engine
