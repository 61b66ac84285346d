#pragma once

#include "analyser/state/AppState.h"

#include <cstddef>
#include <string>

/// Shortens a text that is longer than the limit to its head, "..." and its tail. All count characters.
struct MiddleEllipsis {
    std::string shorten(const std::string& text) const {
        const std::size_t length = AppState::getUTF8StringSize(text);
        if (length <= limit)
            return text;
        return AppState::getUTF8Substring(text, 0, head) + "..." +
               AppState::getUTF8Substring(text, length - tail, tail);
    }

    std::size_t limit;
    std::size_t head;
    std::size_t tail;
};
