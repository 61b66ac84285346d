/*
 * Creates labels, picks their font and stores their settings, while the actual layout waits.
 * Loaded fonts of the three atlas kinds go through useFont, which swaps the atlas on success and
 * resets the whole label on failure; system fonts only set a name or size and mark themselves
 * dirty. Most setters store a value and raise _contentDirty, and the next call that needs a size
 * or line count runs updateContent through updateDirtyContent. A null _fontAtlas is what makes
 * updateContent build system sprites. _originalFontSize remembers the requested size, so text
 * shrunk to fit can return to it.
 */
#include "engine/text/Label.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/FontFNT.h"
#include "engine/text/LabelBatchCommand.h"
#include "engine/text/LabelLetter.h"

#include <algorithm>

namespace engine {

namespace {

/// Returns whether the value is a new one.
template <class T>
bool assign(T& field, const T& value) {
    if (field == value)
        return false;
    field = value;
    return true;
}

} // namespace

// Creation

Label* Label::create() {
    return finishCreate(new Label, true);
}

Label* Label::createWithSystemFont(const std::string& text, const std::string& font, float fontSize,
                                   const Size& dimensions, TextHAlignment hAlignment,
                                   TextVAlignment vAlignment) {
    Label* label = create();
    label->setSystemFontName(font);
    label->setSystemFontSize(fontSize);
    label->setAlignment(hAlignment, vAlignment);
    label->setDimensions(dimensions.width, dimensions.height);
    label->setString(text);
    return label;
}

Label* Label::createWithTTF(const std::string& text, const std::string& fontFilePath, float fontSize,
                            const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment) {
    auto* label = new Label;
    return finishCreate(label,
                        label->initWithTTF(text, fontFilePath, fontSize, dimensions, hAlignment, vAlignment));
}

Label* Label::createWithTTF(const _ttfConfig& ttfConfig, const std::string& text, TextHAlignment hAlignment,
                            int maxLineWidth) {
    auto* label = new Label;
    return finishCreate(label, label->initWithTTF(ttfConfig, text, hAlignment, maxLineWidth));
}

bool Label::initWithTTF(const std::string& text, const std::string& fontFilePath, float fontSize,
                        const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment) {
    if (!FileUtils::getInstance()->isFileExist(fontFilePath))
        return false;
    // When the file exists but no atlas comes of it, useFont has already reset the label, so the
    // remaining settings are skipped and the result is still true.
    if (setTTFConfig(_ttfConfig(fontFilePath, fontSize))) {
        setAlignment(hAlignment, vAlignment);
        setDimensions(dimensions.width, dimensions.height);
        setString(text);
    }
    return true;
}

bool Label::initWithTTF(const _ttfConfig& ttfConfig, const std::string& text, TextHAlignment hAlignment,
                        int maxLineWidth) {
    if (!setTTFConfig(ttfConfig))
        return false;
    setAlignment(hAlignment);
    setMaxLineWidth(static_cast<float>(maxLineWidth));
    setString(text);
    return true;
}

Label* Label::createWithBMFont(const std::string& bmfontFilePath, const std::string& text,
                               TextHAlignment hAlignment, int maxLineWidth, const Vec2& imageOffset) {
    auto* label = new Label;
    if (!finishCreate(label, label->setBMFontFilePath(bmfontFilePath, imageOffset)))
        return nullptr;
    label->setAlignment(hAlignment);
    label->setMaxLineWidth(static_cast<float>(maxLineWidth));
    label->setString(text);
    return label;
}

Label* Label::createWithCharMap(const std::string& plistFile) {
    auto* label = new Label;
    return finishCreate(label, label->setCharMap(plistFile));
}

Label* Label::createWithCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap) {
    auto* label = new Label;
    return finishCreate(label, label->setCharMap(texture, itemWidth, itemHeight, startCharMap));
}

Label* Label::createWithCharMap(const std::string& charMapFile, int itemWidth, int itemHeight,
                                int startCharMap) {
    auto* label = new Label;
    return finishCreate(label, label->setCharMap(charMapFile, itemWidth, itemHeight, startCharMap));
}

Label::Label() {
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    // The event carries the atlas that was reset, and each label reacts only to its own. The
    // callback captures this, so the listener must not outlive the label.
    _resetAtlasListener =
        EventListenerCustom::create(FontAtlas::CMD_RESET_FONTATLAS, [this](EventCustom* event) {
            if (_currentLabelType == LabelType::TTF && _fontAtlas && event->getUserData() == _fontAtlas)
                renewFontAtlas();
        });
    // The label keeps its own reference because the destructor needs the pointer again to
    // unregister it.
    _resetAtlasListener->retain();
    _eventDispatcher->addEventListenerWithFixedPriority(_resetAtlasListener, 1);
}

Label::~Label() {
    _eventDispatcher->removeEventListener(_resetAtlasListener);
    _resetAtlasListener->release();
    // Dropping the atlas also detaches the letter sprites from it, which has to happen while they
    // are still children; Node's destructor runs only after this one.
    Label::setFontAtlas(nullptr);
    replaceHeld<TextureAtlas>(_shadowAtlas, nullptr);
}

// Children go first, so that _letters is already empty when setFontAtlas comes to detach letters
// from the atlas.
void Label::reset() {
    keepForFrame(std::exchange(_systemSprites, {}));
    removeAllChildrenWithCleanup(true);
    setFontAtlas(nullptr);
    // This assigns only the LabelSettings part of the object. State held in Node or in Label
    // itself is untouched by it, which is why the colour, the skew and the dirty flag are set
    // separately.
    static_cast<LabelSettings&>(*this) = LabelSettings();
    setColor(Color3B::WHITE);
    setRotationSkewX(0);
    _contentDirty = true;
}

std::string Label::getDescription() const {
    return StringUtils::format("<Label | Tag = %d, Label = >", _tag) + _utf8Text;
}

void Label::setString(const std::string& text) {
    if (!assign(_utf8Text, text))
        return;
    StringUtils::UTF8ToUTF32(StringUtils::getValidUTF8(text), _utf32Text);
    _contentDirty = true;
    // The old text may have forced a smaller size. Going back to the original one lets a shorter
    // text grow again; the next layout can shrink it anew.
    if (_overflow == Overflow::SHRINK)
        restoreFontSize();
}

int Label::getStringNumLines() {
    if (_utf32Text.empty())
        return 0;
    // This must come before the test of _fontAtlas, because a pending system font makes
    // updateContent drop the atlas.
    updateDirtyContent();
    if (_fontAtlas)
        return static_cast<int>(_layout.lines.size());
    // Only explicit line breaks count here, and one at the very end opens no further line:
    // "a\nb\n" gives 1 + 1 = 2. The text isn't empty at this point, so end() - 1 is valid.
    return 1 + static_cast<int>(std::count(_utf32Text.begin(), _utf32Text.end() - 1, U'\n'));
}

// Font

bool Label::useFont(LabelType type, FontAtlas* atlas) {
    if (!atlas) {
        reset();
        return false;
    }
    _currentLabelType = type;
    // A system font request still pending would make the next updateContent throw away the atlas
    // set here.
    _systemFontDirty = false;
    setFontAtlas(atlas);
    // TrueType fonts are left out because useFontConfig chooses their effect from the outline and
    // distance field settings, then updates the shader itself.
    if (type != LabelType::TTF) {
        _currentEffect = LabelEffect::NORMAL;
        updateShaderProgram();
    }
    return true;
}

void Label::setFontAtlas(FontAtlas* atlas) {
    if (_fontAtlas == atlas)
        return;
    // Letters and batch commands must let go of the old atlas before the label does. A new atlas
    // also brings its own line height, replacing one given to setLineHeight, whereas null leaves
    // the value as it was.
    forgetQuads();
    replaceHeld(_fontAtlas, atlas);
    if (atlas)
        _lineHeight = atlas->getLineHeight();
}

void Label::forgetQuads() {
    for (const auto& [index, letter] : _letters)
        letter->setTextureAtlas(nullptr);
    keepForFrame(std::exchange(_batchCommands, {}));
    _contentDirty = true;
}

bool Label::setTTFConfig(const _ttfConfig& ttfConfig) {
    // useFontConfig would keep a glow on a distance field font, so the effect is cleared
    // beforehand.
    _currentEffect = LabelEffect::NORMAL;
    _fontConfig = ttfConfig;
    if (!useFontConfig())
        return false;
    _originalFontSize = _fontConfig.fontSize;
    if (_fontConfig.italics)
        enableItalics();
    if (_fontConfig.bold)
        enableBold();
    if (_fontConfig.underline)
        enableUnderline();
    if (_fontConfig.strikethrough)
        enableStrikethrough();
    return true;
}

bool Label::useFontConfig() {
    if (!useFont(LabelType::TTF, FontAtlasCache::getFontAtlasTTF(&_fontConfig)))
        return false;
    // An outline rules out distance fields: with outlineSize 2 the flag becomes false even if it
    // was requested.
    _fontConfig.distanceFieldEnabled &= _fontConfig.outlineSize <= 0;
    if (_fontConfig.outlineSize > 0)
        _currentEffect = LabelEffect::OUTLINE;
    else if (!_fontConfig.distanceFieldEnabled || _currentEffect != LabelEffect::GLOW)
        _currentEffect = LabelEffect::NORMAL;
    updateShaderProgram();
    return true;
}

void Label::renewFontAtlas() {
    // setFontAtlas takes over the line height of the new atlas, so the present one, perhaps set by
    // the user, is saved and put back. After a failure the label has been reset and nothing is
    // restored.
    const float lineHeight = _lineHeight;
    setFontAtlas(nullptr); // a purged atlas can return as the new one
    if (useFontConfig())
        _lineHeight = lineHeight;
}

bool Label::setBMFontFilePath(const std::string& bmfontFilePath, const Vec2& imageOffset, float fontSize) {
    if (!useFont(LabelType::BMFONT, FontAtlasCache::getFontAtlasFNT(bmfontFilePath, imageOffset)))
        return false;
    _bmFontPath = bmfontFilePath;
    setBMFontSize(fontSize);
    return true;
}

void Label::setBMFontSize(float fontSize) {
    if (_currentLabelType != LabelType::BMFONT)
        return;
    // Without a given size the font's own is used, converted from pixels by the content scale: 32
    // at a factor of 2 becomes 16.
    if (fontSize <= 0)
        fontSize = static_cast<const FontFNT*>(_fontAtlas->getFont())->getOriginalFontSize() /
                   _director->getContentScaleFactor();
    _originalFontSize = _bmFontSize = fontSize;
    _contentDirty = true;
}

bool Label::setCharMap(const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap) {
    return useFont(LabelType::CHARMAP,
                   FontAtlasCache::getFontAtlasCharMap(charMapFile, itemWidth, itemHeight, startCharMap));
}

bool Label::setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap) {
    return useFont(LabelType::CHARMAP,
                   FontAtlasCache::getFontAtlasCharMap(texture, itemWidth, itemHeight, startCharMap));
}

bool Label::setCharMap(const std::string& plistFile) {
    return useFont(LabelType::CHARMAP, FontAtlasCache::getFontAtlasCharMap(plistFile));
}

void Label::setSystemFontName(const std::string& font) {
    if (!assign(_systemFont, font))
        return;
    // The type changes at once, but an earlier atlas stays until updateContent sees
    // _systemFontDirty and drops it.
    _currentLabelType = LabelType::STRING_TEXTURE;
    _systemFontDirty = true;
}

void Label::setSystemFontSize(float fontSize) {
    if (!assign(_systemFontSize, fontSize))
        return;
    _originalFontSize = fontSize;
    _currentLabelType = LabelType::STRING_TEXTURE;
    _systemFontDirty = true;
}

float Label::getRenderingFontSize() const {
    switch (_currentLabelType) {
    case LabelType::TTF:
        return _fontConfig.fontSize;
    case LabelType::BMFONT:
        return _bmFontSize;
    // A character map has no font size setting, so its scaled line height stands in.
    case LabelType::CHARMAP:
        return getLineHeight();
    default:
        return _systemFontSize;
    }
}

// Leaves _originalFontSize alone, so that restoreFontSize can find its way back. A TrueType font
// needs an atlas for the new size, while a bitmap font only needs a new layout. Other types ignore
// the call.
void Label::setRenderingFontSize(float fontSize) {
    if (_currentLabelType == LabelType::BMFONT) {
        _bmFontSize = fontSize;
        _contentDirty = true;
    } else if (_currentLabelType == LabelType::TTF) {
        _fontConfig.fontSize = fontSize;
        useFontConfig();
    }
}

void Label::restoreFontSize() {
    // Sizes only ever go up here: a label asked for at 30 and shrunk to 18 returns to 30, and one
    // already at 30 is left alone.
    if (getRenderingFontSize() < _originalFontSize)
        setRenderingFontSize(_originalFontSize);
}

// Layout settings

void Label::setDimensions(float width, float height) {
    // In this mode the height follows the text, so a given height is discarded.
    if (_overflow == Overflow::RESIZE_HEIGHT)
        height = 0;
    if (_dimensions.width == width && _dimensions.height == height)
        return;
    _dimensions = {width, height};
    // A fixed width is also the line limit. While it isn't 0, setMaxLineWidth has no effect.
    _maxLineWidth = width;
    _contentDirty = true;
    if (_overflow == Overflow::SHRINK)
        restoreFontSize();
}

void Label::setMaxLineWidth(float maxLineWidth) {
    if (_dimensions.width == 0)
        _contentDirty |= assign(_maxLineWidth, maxLineWidth);
}

void Label::setOverflow(Overflow overflow) {
    // Shrinking works through setRenderingFontSize, which can't resize a character map, so that
    // mode is refused.
    if (_overflow == overflow || (overflow == Overflow::SHRINK && _currentLabelType == LabelType::CHARMAP))
        return;
    // Both calls must precede the assignment of _overflow, since enableWrap does nothing once the
    // mode is RESIZE_HEIGHT. That same check keeps wrapping on for as long as the mode lasts.
    if (overflow == Overflow::RESIZE_HEIGHT) {
        setDimensions(_dimensions.width, 0);
        enableWrap(true);
    }
    _overflow = overflow;
    restoreFontSize();
    _contentDirty = true;
}

void Label::enableWrap(bool enable) {
    if (_overflow == Overflow::RESIZE_HEIGHT || !assign(_wrapEnabled, enable))
        return;
    restoreFontSize();
    _contentDirty = true;
}

void Label::setLineBreakWithoutSpace(bool breakWithoutSpace) {
    _contentDirty |= assign(_lineBreakWithoutSpace, breakWithoutSpace);
}

void Label::setAlignment(TextHAlignment hAlignment, TextVAlignment vAlignment) {
    // The |= keeps a change noted earlier when the new value is the same as the old. Unlike ||, it
    // also evaluates assign every time, so the value is stored even if the label is already dirty.
    _contentDirty |= assign(_hAlignment, hAlignment);
    _contentDirty |= assign(_vAlignment, vAlignment);
}

void Label::setLineHeight(float height) {
    ENGINE_ASSERT(_currentLabelType != LabelType::STRING_TEXTURE, "Not supported system font!");
    _contentDirty |= assign(_lineHeight, height);
}

float Label::getLineHeight() const {
    ENGINE_ASSERT(_currentLabelType != LabelType::STRING_TEXTURE, "Not supported system font!");
    // The stored height is unscaled: 20 with a font scale of 0.5 is reported as 10.
    return _lineHeight * _fontScale;
}

void Label::setLineSpacing(float spacing) {
    _contentDirty |= assign(_lineSpacing, spacing);
}

void Label::setAdditionalKerning(float space) {
    if (_currentLabelType == LabelType::STRING_TEXTURE)
        log("Label::setAdditionalKerning not supported on LabelType::STRING_TEXTURE");
    else
        _contentDirty |= assign(_additionalKerning, space);
}

float Label::getAdditionalKerning() const {
    ENGINE_ASSERT(_currentLabelType != LabelType::STRING_TEXTURE, "Not supported system font!");
    return _additionalKerning;
}

const Size& Label::getContentSize() const {
    // Measuring counts as reading, yet it may have to lay out the text first, hence the cast.
    const_cast<Label*>(this)->updateDirtyContent();
    return _contentSize;
}

Rect Label::getBoundingBox() const {
    // Called only to bring the layout up to date before Node works out the box.
    getContentSize();
    return Node::getBoundingBox();
}

void Label::updateDirtyContent() {
    if (_systemFontDirty || _contentDirty)
        updateContent();
}

void Label::updateContent() {
    // Without an atlas, the steps below treat the text as drawn by the system.
    if (_systemFontDirty)
        setFontAtlas(nullptr);
    keepForFrame(std::exchange(_systemSprites, {}));
    alignText();
    if (!_fontAtlas)
        updateSystemFontSprites();
    updateUnderline();
    // The flags are cleared last because the steps above can raise them again, as setFontAtlas
    // does through forgetQuads. Cleared earlier, they would cause another layout at the next
    // measurement.
    _systemFontDirty = _contentDirty = false;
}

// What the label passes on to what it consists of

void Label::setGlobalZOrder(float globalZOrder) {
    Node::setGlobalZOrder(globalZOrder);
    for (Sprite* sprite : _systemSprites)
        sprite->setGlobalZOrder(globalZOrder);
}

void Label::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    // The system's sprites get the mask even when applyChildren is false, since they are the
    // label's own text.
    for (Sprite* sprite : _systemSprites)
        sprite->setCameraMask(mask, true);
}

void Label::removeChild(Node* child, bool cleanup) {
    // The map holds plain pointers, so the entry has to go before Node lets go of the child.
    std::erase_if(_letters, [child](const auto& entry) {
        if (entry.second != child)
            return false;
        entry.second->setTextureAtlas(nullptr);
        return true;
    });
    // The underline and the strikethrough share this node, so both end with it.
    if (child == _underlineNode) {
        _underlineNode = nullptr;
        _strikethroughEnabled = false;
    }
    Node::removeChild(child, cleanup);
}

void Label::removeAllChildrenWithCleanup(bool cleanup) {
    // Letters are detached and forgotten first, as Node may destroy them below and the map would
    // keep dangling pointers.
    for (const auto& [index, letter] : _letters)
        letter->setTextureAtlas(nullptr);
    _letters.clear();
    _underlineNode = nullptr;
    _strikethroughEnabled = false;
    Node::removeAllChildrenWithCleanup(cleanup);
}

} // namespace engine
