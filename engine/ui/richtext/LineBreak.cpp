/*
 * Finds how many characters of a text fit on the rest of a row. Each search starts at an estimate,
 * measures there, and then goes forward while the text fits or back while it doesn't. A result of
 * 0 moves the whole text to the next row; on a new row, a text that isn't empty always yields at
 * least one character.
 */
#include "engine/ui/richtext/LineBreak.h"

#include <algorithm>
#include <locale>

namespace engine::ui {

namespace {

using StringUtils::StringUTF8;

constexpr int NO_POSITION = -1;

int lengthOf(const StringUTF8& text) {
    return static_cast<int>(text.length());
}

/// Spaces, punctuation, and every character beyond ASCII: scripts without spaces break anywhere.
bool isUTF8CharWrappable(const StringUTF8::CharUTF8& character) {
    // The classic locale keeps the break points the same whatever locale the program has set.
    return !character.isASCII() || !std::isalnum(character.bytes[0], std::locale::classic());
}

bool isWrappable(const StringUTF8& text) {
    return std::ranges::any_of(text.getString(), isUTF8CharWrappable);
}

/// Before the next break point, or the end of the text.
int getNextWordPos(const StringUTF8& text, int position) {
    // In "one two", 0 gives 3: the break character itself is left for the next piece.
    for (int i = position + 1; i < lengthOf(text); ++i)
        if (isUTF8CharWrappable(text.getString()[i]))
            return i;
    return lengthOf(text);
}

/// Behind an earlier break point.
int getPrevWordPos(const StringUTF8& text, int position) {
    // Starting two back keeps the result below position, so repeated calls come to an end.
    for (int i = position - 2; i >= 0; --i)
        if (isUTF8CharWrappable(text.getString()[i]))
            return i + 1;
    return NO_POSITION;
}

/// Takes steps for as long as the text still fits.
template <class Step>
int fillRow(const LineBreak& line, int position, float width, Step next) {
    while (width < line.remainingWidth && position < lengthOf(line.text)) {
        const int further = next(position);
        // A step that is too wide ends the loop through its width, while position keeps the last
        // place that fitted.
        width = line.widthOf(further);
        if (width <= line.remainingWidth)
            position = further;
    }
    return position;
}

} // namespace

int LineBreak::estimate(float wholeWidth, float fontSize) const {
    const auto count = static_cast<float>(text.length());
    // With 45 left, 10 characters and a whole width of 100, this is 4.5, hence 4.
    const float fitting = wholeWidth > 0 ? remainingWidth / wholeWidth * count
                          : fontSize > 0 ? remainingWidth / fontSize
                                         : 0;
    return fitting > 0 ? static_cast<int>(std::min(fitting, count)) : 0;
}

int LineBreak::findSplitPositionForWord(int estimate) const {
    if (!isWrappable(text))
        return onNewRow ? lengthOf(text) : 0;
    int position = getNextWordPos(text, estimate);
    const float width = widthOf(position);
    if (width <= remainingWidth)
        return fillRow(*this, position, width, [this](int from) { return getNextWordPos(text, from); });

    for (int earlier = getPrevWordPos(text, position); earlier != NO_POSITION;
         earlier = getPrevWordPos(text, position)) {
        position = earlier;
        if (widthOf(position) <= remainingWidth)
            return position;
    }
    return onNewRow ? position : 0;
}

int LineBreak::findSplitPositionForChar(int estimate) const {
    int position = estimate;
    float width = widthOf(position);
    if (width <= remainingWidth)
        position = fillRow(*this, position, width, [](int from) { return from + 1; });
    // After fillRow, width is still that of the estimate, so this loop runs only if the estimate
    // itself was too wide.
    while (width > remainingWidth && position > 0)
        width = widthOf(--position);
    return std::max(position, onNewRow ? 1 : 0);
}

} // namespace engine::ui
