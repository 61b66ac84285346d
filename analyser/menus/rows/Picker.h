#pragma once

#include <functional>
#include <string>
#include <vector>

/// What the wheels of a picker offer, where they start, and what closing the picker does.
struct Picker {
    using Rows = std::vector<unsigned>; // one for each column

    struct Element {
        std::string text;
        unsigned color = 0xFFFFFF;
    };
    using Column = std::vector<Element>;

    /// One column of that many rows.
    static Picker makeList(unsigned count, const std::function<std::string(unsigned row)>& getText,
                           unsigned preset, std::function<void(unsigned row)> choose);

    std::vector<Column> columns;
    Rows preset;
    std::function<void(const Rows&)> commit;
};
