#pragma once

#include <cstddef>
#include <string_view>

// For cutting UTF-8 at a number of bytes. A place between two characters, or at an end, stays as it is.

inline bool isInsideCharacter(std::string_view text, std::size_t place) {
    return place > 0 && place < text.size() && (static_cast<unsigned char>(text[place]) & 0xC0) == 0x80;
}

inline std::size_t moveBeforeCharacter(std::string_view text, std::size_t place) {
    while (isInsideCharacter(text, place))
        --place;
    return place;
}

inline std::size_t moveBehindCharacter(std::string_view text, std::size_t place) {
    while (isInsideCharacter(text, place))
        ++place;
    return place;
}
