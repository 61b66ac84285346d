/*
 * Turns the elements into labels, sprites and custom nodes and places them in rows. formatText
 * first fills _rows; formatRenderers then places them, sets the content size and empties _rows
 * again. There are two paths: with _ignoreSize a row ends only at a newline element, otherwise
 * text is cut and nodes move to a new row as _remainingWidth runs out. Renderers join the tree
 * only when their row is placed, because its position depends on the heights of other rows.
 */
#include "engine/files/FileUtils.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteFrameCache.h"
#include "engine/text/Label.h"
#include "engine/ui/richtext/LineBreak.h"
#include "engine/ui/richtext/ListenerComponent.h"
#include "engine/ui/richtext/RichText.h"

#include <sstream>

namespace engine::ui {

namespace {

constexpr int RENDERER_Z_ORDER = 1;

/// In the size that the element asks for. Null when there is no such picture.
Sprite* createSprite(const RichElementImage& element) {
    Sprite* sprite = nullptr;
    if (element.getTextureType() == Widget::TextureResType::IMAGE_FILE)
        sprite = Sprite::create(element.getFilePath());
    else if (SpriteFrame* frame =
                 SpriteFrameCache::getInstance()->getSpriteFrameByName(element.getFilePath()))
        sprite = Sprite::createWithSpriteFrame(frame);
    if (sprite) {
        // Each side is chosen by itself, so the proportions may change: a 40 by 20 picture that is
        // asked for a width of 80 alone becomes 80 by 20.
        const auto side = [](int asked, float own) {
            return asked == RichElementImage::OWN_SIZE ? own : static_cast<float>(asked);
        };
        const Size& own = sprite->getContentSize();
        sprite->setContentSize({side(element.getWidth(), own.width), side(element.getHeight(), own.height)});
    }
    return sprite;
}

float tallest(const Vector<Node*>& renderers) {
    float height = 0;
    for (const Node* renderer : renderers)
        height = std::max(height, renderer->getContentSize().height);
    return height;
}

std::string rtrim(const std::string& text) {
    // For text of whitespace alone find_last_not_of gives npos, and npos + 1 wraps to 0, so the
    // result is empty.
    return text.substr(0, text.find_last_not_of(" \t\n\v\f\r") + 1);
}

float getPaddingAmount(RichText::HorizontalAlignment alignment, float leftover) {
    using enum RichText::HorizontalAlignment;
    ENGINE_ASSERT(alignment == CENTER || alignment == RIGHT, "invalid horizontal alignment!");
    return alignment == CENTER ? leftover / 2 : leftover;
}

} // namespace

void RichText::formatText() {
    if (!_formatPending)
        return;
    // Labels and sprites are made anew, but a custom node is the same node each time, so it has to
    // leave the tree before placeRow adds it again.
    removeAllProtectedChildren();
    // pushToContainer writes to the last row, so one must exist before the first element.
    addNewLine();
    for (const RichElement* element : _elements) {
        if (element->equalType(RichElement::Type::NEWLINE))
            addNewLine();
        else if (_ignoreSize)
            addUnwrapped(*element);
        else
            addWrapped(*element);
    }
    formatRenderers();
    _formatPending = false;
}

// Renderers

Label* RichText::createLabel(const RichElementText& element, const std::string& text) {
    const RichElementText::Style& style = element.getStyle();
    Label* label = FileUtils::getInstance()->isFileExist(style.fontName)
                       ? Label::createWithTTF(text, style.fontName, style.fontSize)
                       : Label::createWithSystemFont(text, style.fontName, style.fontSize);
    if (!label)
        return nullptr;
    if (style.flags & RichElementText::ITALICS_FLAG)
        label->enableItalics();
    if (style.flags & RichElementText::BOLD_FLAG)
        label->enableBold();
    if (style.flags & RichElementText::UNDERLINE_FLAG)
        label->enableUnderline();
    if (style.flags & RichElementText::STRIKETHROUGH_FLAG)
        label->enableStrikethrough();
    if (style.flags & RichElementText::URL_FLAG)
        makeLink(label, style.url);
    if (style.flags & RichElementText::OUTLINE_FLAG)
        label->enableOutline(Color4B(style.outlineColor), style.outlineSize);
    if (style.flags & RichElementText::SHADOW_FLAG)
        label->enableShadow(Color4B(style.shadowColor), style.shadowOffset, style.shadowBlurRadius);
    if (style.flags & RichElementText::GLOW_FLAG)
        label->enableGlow(Color4B(style.glowColor));
    label->setTextColor(Color4B(element.getColor()));
    label->setOpacity(element.getOpacity());
    return label;
}

void RichText::makeLink(Node* renderer, const std::string& url) {
    // Goes through openUrl at the click instead of copying the handler, so a handler set after the
    // layout still counts. The callback holds a bare this, so the renderer must not outlive the
    // rich text.
    renderer->addComponent(
        ListenerComponent::create(renderer, url, [this](const std::string& link) { openUrl(link); }));
}

// Filling the rows

void RichText::addNewLine(float emptyHeight) {
    _remainingWidth = _customSize.width;
    _rows.push_back({{}, emptyHeight});
}

void RichText::pushToContainer(Node* renderer) {
    _rows.back().renderers.pushBack(renderer);
}

void RichText::addUnwrapped(const RichElement& element) {
    Node* renderer = nullptr;
    if (const auto* text = dynamic_cast<const RichElementText*>(&element)) {
        renderer = createLabel(*text, text->getText());
    } else if (const auto* image = dynamic_cast<const RichElementImage*>(&element)) {
        renderer = createUnwrappedImage(*image);
    } else if (const auto* custom = dynamic_cast<const RichElementCustomNode*>(&element)) {
        renderer = custom->getCustomNode();
        if (renderer)
            renderer->setColor(element.getColor());
    }
    if (renderer) {
        renderer->setOpacity(element.getOpacity());
        pushToContainer(renderer);
    }
}

Sprite* RichText::createUnwrappedImage(const RichElementImage& element) {
    Sprite* sprite = createSprite(element);
    const bool sized =
        element.getWidth() != RichElementImage::OWN_SIZE || element.getHeight() != RichElementImage::OWN_SIZE;
    if (sprite && sized) {
        makeLink(sprite, element.getUrl());
        sprite->setColor(element.getColor());
    }
    return sprite;
}

void RichText::addWrapped(const RichElement& element) {
    if (const auto* text = dynamic_cast<const RichElementText*>(&element))
        handleTextRenderer(*text);
    else if (const auto* image = dynamic_cast<const RichElementImage*>(&element))
        handleImageRenderer(*image);
    else if (const auto* custom = dynamic_cast<const RichElementCustomNode*>(&element))
        handleCustomRenderer(custom->getCustomNode());
}

void RichText::handleTextRenderer(const RichElementText& element) {
    // getline yields an empty line between two breaks but none after a final one: "a\n\nb" begins
    // two further rows, the first of them empty, while "a\n" begins none.
    std::istringstream lines(StringUtils::getValidUTF8(element.getText()));
    bool first = true;
    for (std::string line; std::getline(lines, line); first = false) {
        // The first line continues the row that the element before it left off. The font size
        // gives a later row its height should nothing be put into it.
        if (!first)
            addNewLine(element.getStyle().fontSize);
        if (!wrapLine(element, line))
            return;
    }
}

bool RichText::wrapLine(const RichElementText& element, std::string line) {
    const float fontSize = element.getStyle().fontSize;
    while (!line.empty()) {
        Label* label = createLabel(element, line);
        if (!label)
            return false;
        const float width = label->getContentSize().width;
        if (width > 0 && width <= _remainingWidth) {
            _remainingWidth -= width;
            pushToContainer(label);
            break;
        }

        const StringUtils::StringUTF8 characters(line);
        const auto cutTo = [&](int count) {
            label->setString(characters.getAsCharSequence(0, static_cast<std::size_t>(count)));
            return label->getContentSize().width;
        };
        const LineBreak search{characters, cutTo, _remainingWidth, _remainingWidth == _customSize.width};
        const int estimate = search.estimate(width, fontSize);
        const int count = getWrapMode() == WrapMode::WRAP_PER_WORD
                              ? search.findSplitPositionForWord(estimate)
                              : search.findSplitPositionForChar(estimate);
        // A count of 0 means that nothing is taken for this row: the label is dropped and the
        // whole line is tried again on a new one. The loop makes headway only through a count
        // above 0.
        if (count > 0) {
            // Called for its effect as well as for the width: the label may still hold another cut
            // from the search, and this sets the final one.
            _remainingWidth -= cutTo(count);
            pushToContainer(label);
        }
        line = characters.getAsCharSequence(static_cast<std::size_t>(count));
        if (!line.empty())
            addNewLine(fontSize);
    }
    return true;
}

void RichText::handleImageRenderer(const RichElementImage& element) {
    if (Sprite* sprite = createSprite(element)) {
        handleCustomRenderer(sprite);
        makeLink(sprite, element.getUrl());
    }
}

void RichText::handleCustomRenderer(Node* renderer) {
    if (!renderer)
        return;
    const float width = renderer->getContentSize().width;
    // A node wider than a full row is still placed. That leaves _remainingWidth below 0, which
    // sends the next node to another row.
    if (width > _remainingWidth)
        addNewLine();
    _remainingWidth -= width;
    pushToContainer(renderer);
}

// Placing the rows

void RichText::formatRenderers() {
    if (_ignoreSize)
        placeUnwrappedRows();
    else
        placeWrappedRows();
    // formatText appends to _rows, so rows left here would be placed again at the next layout.
    _rows.clear();
    updateContentSizeWithTextureSize(Size(_contentSize));
}

void RichText::placeUnwrappedRows() {
    std::vector<float> widths;
    Size size;
    for (const Row& row : _rows) {
        widths.push_back(placeRow(row, -size.height));
        size = size + Size(widths.back(), tallest(row.renderers));
    }
    setContentSize(size);
    // This takes a second pass because the padding comes from _contentSize, which covers all rows
    // only now.
    for (std::size_t i = 0; i < _rows.size(); ++i)
        doHorizontalAlignment(_rows[i], widths[i]);
}

void RichText::placeWrappedRows() {
    const float space = _defaults.at(KEY_VERTICAL_SPACE).asFloat();
    const auto heightOf = [this](const Row& row) {
        return !row.renderers.empty() ? tallest(row.renderers)
               : row.emptyHeight != 0 ? row.emptyHeight
                                      : getFontSize();
    };
    float y = 0;
    for (const Row& row : _rows)
        y += heightOf(row) + space;
    // Rows of 20 and 30 with a space of 5 add up to 60; the space after the last row is taken off,
    // so the height is 55. The loop below then puts the rows at 35 and 0, from the top down.
    _customSize.height = y - space;
    setContentSize(Size(_customSize));
    for (const Row& row : _rows) {
        y -= heightOf(row) + space;
        doHorizontalAlignment(row, placeRow(row, y));
    }
}

float RichText::placeRow(const Row& row, float y) {
    float x = 0;
    for (Node* renderer : row.renderers) {
        // With the anchor in the bottom left corner, y is the bottom of the row, and renderers of
        // different heights stand on the same line.
        renderer->setAnchorPoint(Vec2::ZERO);
        renderer->setPosition(Vec2(x, y));
        addProtectedChild(renderer, RENDERER_Z_ORDER);
        x += renderer->getContentSize().width;
    }
    return x;
}

void RichText::doHorizontalAlignment(const Row& row, float rowWidth) {
    const HorizontalAlignment alignment = getHorizontalAlignment();
    if (alignment == HorizontalAlignment::LEFT)
        return;
    // The row was measured with its trailing spaces, and the strip returns a negative change when
    // they go, so subtracting it adds to the leftover. In a width of 100, a row of 60 and a change
    // of -5 leave 45, and centring shifts by 22.5.
    const float padding =
        getPaddingAmount(alignment, _contentSize.width - rowWidth - stripTrailingWhitespace(row));
    for (Node* renderer : row.renderers)
        renderer->setPositionX(renderer->getPositionX() + padding);
}

float RichText::stripTrailingWhitespace(const Row& row) {
    // Only a label at the end of the row is trimmed; spaces in front of a closing picture stay.
    auto* label = row.renderers.empty() ? nullptr : dynamic_cast<Label*>(row.renderers.back());
    if (!label)
        return 0;
    const float width = label->getContentSize().width;
    label->setString(rtrim(label->getString()));
    return label->getContentSize().width - width;
}

} // namespace engine::ui
