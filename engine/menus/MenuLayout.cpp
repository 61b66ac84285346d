/*
 * Places the children of a menu around its origin, either in a single line or in a grid. The
 * single lines go through lineUp, which counts the scaled sizes. The grids first cut the children,
 * in their order, into lines by a list of counts, then measure the block and place line after line
 * with unscaled sizes. alignItemsInColumns takes the number of items in each row, and
 * alignItemsInRows the number in each column.
 */
#include "engine/menus/Menu.h"

#include <algorithm>
#include <span>
#include <vector>

namespace engine {

namespace {

constexpr int NARROW_GAP = 5;
constexpr int WIDE_GAP = 10;

/// The items of one row or one column.
using Line = std::span<Node* const>;

/// What the assertions say when the counts do not fit the items.
struct CountErrors {
    const char* tooFewCounts;
    const char* zeroCount;
    const char* tooFewItems;
};

constexpr CountErrors ROW_ERRORS = {"row should less than rows.size()!", "rowColumns can't be 0.",
                                    "columnsOccupied should be 0."};
constexpr CountErrors COLUMN_ERRORS = {"column should be less than columns.size().", "columnRows can't be 0.",
                                       "rowsOccupied should be 0."};

// The arguments must end with a 0, which is not stored; a first count of 0 gives an empty list
// without reading any further.
ValueVector countsUntilZero(int first, va_list others) {
    ValueVector counts;
    for (int count = first; count != 0; count = va_arg(others, int))
        counts.emplace_back(count);
    return counts;
}

// Each line is a view into the items, so they must outlive the result and not be moved. Five items
// with the counts 2 and 3 give items 0 to 1 and 2 to 4. Counts left over once the items run out
// are ignored, and a negative count turns into a huge size that trips the last assertion.
std::vector<Line> cutIntoLines(const Vector<Node*>& items, const ValueVector& counts,
                               const CountErrors& errors) {
    std::vector<Line> lines;
    for (Line rest(items.begin(), items.end()); !rest.empty(); rest = rest.subspan(lines.back().size())) {
        ENGINE_ASSERT(lines.size() < counts.size(), errors.tooFewCounts);
        const auto count = static_cast<std::size_t>(counts[lines.size()].asInt());
        ENGINE_ASSERT(count != 0, errors.zeroCount);
        ENGINE_ASSERT(count <= rest.size(), errors.tooFewItems);
        lines.push_back(rest.first(count));
    }
    return lines;
}

/// In whole points.
int largest(Line line, float Size::*side) {
    float result = 0;
    for (const Node* item : line)
        result = std::max(result, item->getContentSize().*side);
    return static_cast<int>(result);
}

/// Puts the items one behind the other along an axis, with the middle of the line on the origin.
template <class LengthOf>
void lineUp(const Vector<Node*>& items, const Vec2& direction, float padding, LengthOf lengthOf) {
    // Starting one padding below zero leaves gaps only between items. Three items of length 10
    // with padding 5 give -5 + 3 * 15 = 40, so the line starts at -20 and the centres are at -15,
    // 0 and 15.
    float length = -padding;
    for (const Node* item : items)
        length += lengthOf(item) + padding;

    float start = -length / 2;
    for (Node* item : items) {
        item->setPosition(direction * (start + lengthOf(item) / 2));
        start += lengthOf(item) + padding;
    }
}

} // namespace

void Menu::alignItemsVertically() {
    alignItemsVerticallyWithPadding(NARROW_GAP);
}

void Menu::alignItemsVerticallyWithPadding(float padding) {
    // The direction points down, so the first item ends up at the top.
    lineUp(_children, {0, -1}, padding,
           [](const Node* item) { return item->getContentSize().height * item->getScaleY(); });
}

void Menu::alignItemsHorizontally() {
    alignItemsHorizontallyWithPadding(NARROW_GAP);
}

void Menu::alignItemsHorizontallyWithPadding(float padding) {
    lineUp(_children, {1, 0}, padding,
           [](const Node* item) { return item->getContentSize().width * item->getScaleX(); });
}

void Menu::alignItemsInColumns(int columns, ...) {
    ENGINE_ASSERT(columns >= 0, "Columns must be >= 0");
    va_list others;
    va_start(others, columns);
    alignItemsInColumnsWithArray(countsUntilZero(columns, others));
    va_end(others);
}

void Menu::alignItemsInColumnsWithArray(const ValueVector& rows) {
    const std::vector<Line> lines = cutIntoLines(_children, rows, ROW_ERRORS);
    int height = -NARROW_GAP;
    for (const Line row : lines)
        height += largest(row, &Size::height) + NARROW_GAP;

    // Two rows of height 20 give a height of 45 and a top of 22, as the half is cut to a whole
    // number. Their centres are at 12 and, after top has dropped by 25 to -3, at -13.
    int top = height / 2;
    for (const Line row : lines) {
        // One more step than there are items leaves the same space at both ends. Two items in a
        // width of 300 get a step of 100 and stand at -50 and 50 from the middle.
        const float step = _contentSize.width / static_cast<float>(row.size() + 1);
        float x = step;
        for (Node* item : row) {
            item->setPosition(x - _contentSize.width / 2,
                              static_cast<float>(top) - item->getContentSize().height / 2);
            x += step;
        }
        top -= largest(row, &Size::height) + NARROW_GAP;
    }
}

void Menu::alignItemsInRows(int rows, ...) {
    va_list others;
    va_start(others, rows);
    alignItemsInRowsWithArray(countsUntilZero(rows, others));
    va_end(others);
}

// The block is measured with wide gaps between columns and narrow ones between items, and placed with the
// two the other way round.
void Menu::alignItemsInRowsWithArray(const ValueVector& columns) {
    const std::vector<Line> lines = cutIntoLines(_children, columns, COLUMN_ERRORS);
    int width = -WIDE_GAP;
    for (const Line column : lines)
        width += largest(column, &Size::width) + WIDE_GAP;

    // Two columns of width 40 measure 90, so the first starts at -45 with its centre at -25. The
    // next one starts 40 + 5 further on, at 0, with its centre at 20.
    int left = -width / 2;
    for (const Line column : lines) {
        int height = -NARROW_GAP;
        // The fraction is dropped for each item, not once for the sum.
        for (const Node* item : column)
            height += static_cast<int>(item->getContentSize().height + NARROW_GAP);

        const int columnWidth = largest(column, &Size::width);
        auto y = static_cast<float>(height);
        for (Node* item : column) {
            item->setPosition(static_cast<float>(left + columnWidth / 2), y - _contentSize.height / 2);
            y -= item->getContentSize().height + WIDE_GAP;
        }
        left += columnWidth + NARROW_GAP;
    }
}

} // namespace engine
