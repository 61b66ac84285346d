/*
 * Builds a picker with a single wheel and passes the one selected row on as a plain number.
 */
#include "analyser/menus/rows/Picker.h"

Picker Picker::makeList(unsigned count, const std::function<std::string(unsigned)>& getText, unsigned preset,
                        std::function<void(unsigned)> choose) {
    Column column;
    for (unsigned row = 0; row < count; ++row)
        column.push_back({getText(row)});
    // front() needs a selection that is not empty, which PickerRowMenu checks before it commits.
    return {{column}, {preset}, [choose = std::move(choose)](const Rows& rows) { choose(rows.front()); }};
}
