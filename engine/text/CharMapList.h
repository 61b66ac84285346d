#pragma once

#include <optional>
#include <string>

namespace engine {

/// The property list of a character map: the picture, which lies beside it, and its cells, in pixels.
struct CharMapList {
    static constexpr const char* UNSUPPORTED = "Unsupported version. Upgrade engine version";

    /// Nothing unless the file is such a list of version 1. The caller logs that it is unsupported.
    static std::optional<CharMapList> read(const std::string& plistFile);

    std::string texturePath;
    int itemWidth;
    int itemHeight;
    int firstChar;
};

} // namespace engine
