/*
 * Keeps the settings of a rich text in one map, _defaults, and gives them typed setters and
 * getters. The getters read with at(), which relies on initialDefaults having put their keys in.
 * Colours are stored as strings and enums as ints, and both are turned back when read. The line
 * and the effect of links are one string key each, so that choosing one replaces another. Of these
 * setters, only those for the wrap mode and the alignment can mark the layout as pending.
 */
#include "engine/base/ValueLookup.h"
#include "engine/ui/richtext/RichText.h"

namespace engine::ui {

// Every key has a value from the start, and keeps its type.
ValueMap RichText::initialDefaults() {
    // Colours are kept as text, so black takes the same conversion as in the setters. The outline,
    // the shadow and the glow all start from it.
    const Value black(stringWithColor3B(Color3B::BLACK));
    return {
        {KEY_VERTICAL_SPACE, Value(0.0f)},
        {KEY_WRAP_MODE, Value(static_cast<int>(WrapMode::WRAP_PER_WORD))},
        {KEY_HORIZONTAL_ALIGNMENT, Value(static_cast<int>(HorizontalAlignment::LEFT))},
        {KEY_FONT_COLOR_STRING, Value("#ffffff")},
        {KEY_FONT_SIZE, Value(12.0f)},
        {KEY_FONT_FACE, Value("Verdana")},
        {KEY_ANCHOR_FONT_COLOR_STRING, Value("#0000FF")},
        {KEY_ANCHOR_TEXT_BOLD, Value(false)},
        {KEY_ANCHOR_TEXT_ITALIC, Value(false)},
        {KEY_ANCHOR_TEXT_LINE, Value(VALUE_TEXT_LINE_NONE)},
        {KEY_ANCHOR_TEXT_STYLE, Value(VALUE_TEXT_STYLE_NONE)},
        {KEY_ANCHOR_TEXT_OUTLINE_COLOR, black},
        {KEY_ANCHOR_TEXT_OUTLINE_SIZE, Value(-1)},
        {KEY_ANCHOR_TEXT_SHADOW_COLOR, black},
        {KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH, Value(2.0f)},
        {KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT, Value(-2.0f)},
        {KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS, Value(0)},
        {KEY_ANCHOR_TEXT_GLOW_COLOR, black},
    };
}

void RichText::setDefaults(const ValueMap& defaults) {
    // Walks its own keys rather than the given ones, so a key that it does not know is never
    // added.
    for (auto& [key, value] : _defaults) {
        const Value* given = scalarAt(defaults, key);
        // A setting without a given value keeps what it has now, which need not be the initial
        // one.
        if (!given)
            continue;
        // The type already stored decides the conversion: a font size given as the text "18" is
        // stored as the float 18. What is neither float, int nor bool is kept as text.
        if (value.getType() == Value::Type::FLOAT)
            value = given->asFloat();
        else if (value.getType() == Value::Type::INTEGER)
            value = given->asInt();
        else if (value.getType() == Value::Type::BOOLEAN)
            value = given->asBool();
        else
            value = given->asString();
    }
}

void RichText::setLayoutDefault(const char* key, int value) {
    // Compared before the write, while the old value is still there. The |= keeps a layout that is
    // already pending when this value stays the same.
    _formatPending |= _defaults.at(key).asInt() != value;
    _defaults[key] = value;
}

void RichText::switchChoice(const char* key, const char* choice, const char* none, bool enable) {
    // Switching off clears the key only if this choice holds it. With the underline chosen,
    // setAnchorTextDel(false) leaves it alone, while setAnchorTextDel(true) replaces it.
    if (enable || isChosen(key, choice))
        _defaults[key] = enable ? choice : none;
}

bool RichText::isChosen(const char* key, const char* choice) const {
    return _defaults.at(key).asString() == choice;
}

Color3B RichText::colorAt(const char* key) const {
    return color3BWithString(_defaults.at(key).asString());
}

// Layout

void RichText::setWrapMode(WrapMode mode) {
    setLayoutDefault(KEY_WRAP_MODE, static_cast<int>(mode));
}

RichText::WrapMode RichText::getWrapMode() const {
    // setDefaults can store this number too, so a map given to it must use those of the enum: 0
    // per word, 1 per character.
    return static_cast<WrapMode>(_defaults.at(KEY_WRAP_MODE).asInt());
}

void RichText::setHorizontalAlignment(HorizontalAlignment alignment) {
    setLayoutDefault(KEY_HORIZONTAL_ALIGNMENT, static_cast<int>(alignment));
}

RichText::HorizontalAlignment RichText::getHorizontalAlignment() const {
    return static_cast<HorizontalAlignment>(_defaults.at(KEY_HORIZONTAL_ALIGNMENT).asInt());
}

void RichText::setVerticalSpace(float space) {
    _defaults[KEY_VERTICAL_SPACE] = space;
}

// Text

void RichText::setFontColor(const std::string& color) {
    _defaults[KEY_FONT_COLOR_STRING] = color;
}

std::string RichText::getFontColor() const {
    return _defaults.at(KEY_FONT_COLOR_STRING).asString();
}

Color3B RichText::getFontColor3B() const {
    return colorAt(KEY_FONT_COLOR_STRING);
}

void RichText::setFontSize(float size) {
    // Serves twice: initWithXML writes it into the markup once, and placeWrappedRows reads it at
    // each layout for the height of a row with neither renderers nor an emptyHeight. Setting it
    // does not ask for a layout.
    _defaults[KEY_FONT_SIZE] = size;
}

float RichText::getFontSize() const {
    return _defaults.at(KEY_FONT_SIZE).asFloat();
}

void RichText::setFontFace(const std::string& face) {
    _defaults[KEY_FONT_FACE] = face;
}

std::string RichText::getFontFace() const {
    return _defaults.at(KEY_FONT_FACE).asString();
}

// Links

void RichText::setAnchorFontColor(const std::string& color) {
    _defaults[KEY_ANCHOR_FONT_COLOR_STRING] = color;
}

std::string RichText::getAnchorFontColor() const {
    return _defaults.at(KEY_ANCHOR_FONT_COLOR_STRING).asString();
}

Color3B RichText::getAnchorFontColor3B() const {
    return colorAt(KEY_ANCHOR_FONT_COLOR_STRING);
}

void RichText::setAnchorTextBold(bool enable) {
    _defaults[KEY_ANCHOR_TEXT_BOLD] = enable;
}

bool RichText::isAnchorTextBoldEnabled() const {
    return _defaults.at(KEY_ANCHOR_TEXT_BOLD).asBool();
}

void RichText::setAnchorTextItalic(bool enable) {
    _defaults[KEY_ANCHOR_TEXT_ITALIC] = enable;
}

bool RichText::isAnchorTextItalicEnabled() const {
    return _defaults.at(KEY_ANCHOR_TEXT_ITALIC).asBool();
}

void RichText::setAnchorTextUnderline(bool enable) {
    switchChoice(KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_UNDER, VALUE_TEXT_LINE_NONE, enable);
}

bool RichText::isAnchorTextUnderlineEnabled() const {
    return isChosen(KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_UNDER);
}

void RichText::setAnchorTextDel(bool enable) {
    switchChoice(KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_DEL, VALUE_TEXT_LINE_NONE, enable);
}

bool RichText::isAnchorTextDelEnabled() const {
    return isChosen(KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_DEL);
}

void RichText::setAnchorTextOutline(bool enable, const Color3B& color, int size) {
    switchChoice(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_OUTLINE, VALUE_TEXT_STYLE_NONE, enable);
    // Stored even when enable is false, and kept when another effect is chosen later, so the
    // colour and the size can be read back whatever isAnchorTextOutlineEnabled says.
    _defaults[KEY_ANCHOR_TEXT_OUTLINE_COLOR] = stringWithColor3B(color);
    _defaults[KEY_ANCHOR_TEXT_OUTLINE_SIZE] = size;
}

bool RichText::isAnchorTextOutlineEnabled() const {
    return isChosen(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_OUTLINE);
}

Color3B RichText::getAnchorTextOutlineColor3B() const {
    return colorAt(KEY_ANCHOR_TEXT_OUTLINE_COLOR);
}

int RichText::getAnchorTextOutlineSize() const {
    return _defaults.at(KEY_ANCHOR_TEXT_OUTLINE_SIZE).asInt();
}

void RichText::setAnchorTextShadow(bool enable, const Color3B& color, const Size& offset, int blurRadius) {
    switchChoice(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_SHADOW, VALUE_TEXT_STYLE_NONE, enable);
    _defaults[KEY_ANCHOR_TEXT_SHADOW_COLOR] = stringWithColor3B(color);
    // The offset is split over two float keys, since each key holds a single number here; the
    // getter puts it together again.
    _defaults[KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH] = offset.width;
    _defaults[KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT] = offset.height;
    _defaults[KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS] = blurRadius;
}

bool RichText::isAnchorTextShadowEnabled() const {
    return isChosen(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_SHADOW);
}

Color3B RichText::getAnchorTextShadowColor3B() const {
    return colorAt(KEY_ANCHOR_TEXT_SHADOW_COLOR);
}

Size RichText::getAnchorTextShadowOffset() const {
    return {_defaults.at(KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH).asFloat(),
            _defaults.at(KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT).asFloat()};
}

int RichText::getAnchorTextShadowBlurRadius() const {
    return _defaults.at(KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS).asInt();
}

void RichText::setAnchorTextGlow(bool enable, const Color3B& color) {
    switchChoice(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_GLOW, VALUE_TEXT_STYLE_NONE, enable);
    _defaults[KEY_ANCHOR_TEXT_GLOW_COLOR] = stringWithColor3B(color);
}

bool RichText::isAnchorTextGlowEnabled() const {
    return isChosen(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_GLOW);
}

Color3B RichText::getAnchorTextGlowColor3B() const {
    return colorAt(KEY_ANCHOR_TEXT_GLOW_COLOR);
}

} // namespace engine::ui
