/*
 * Keeps a row of like sprites, the dots, and one more, the highlight, that stands in for the dot
 * of the current page. First reset adds or removes dots until their number fits and lays them out,
 * then indicate hides one dot and moves the highlight to its place. The hidden dot is remembered
 * in _coveredDot and has to be shown again before the row changes. Settings of the dots are stored
 * as well as applied, so that dots made later look the same.
 */
#include "engine/ui/scrolling/PageViewIndicator.h"

#include "engine/sprites/EmbeddedSprite.h"
#include "engine/sprites/Sprite.h"

#include <utility>

namespace engine::ui {

namespace {

/// A PNG picture of a white disc, 32 x 32.
constexpr const char* CIRCLE_IMAGE =
    "iVBORw0KGgoAAAANSUhEUgAAACAAAAAgCAQAAADZc7J/AAAAxElEQVR42q2VwQ2GIAxGGcEjrPOfXcMTOxAnYDlWYAgOxM8SQkz+"
    "CIrt42KQvEChrYLqDIMVFjsNS1+mt+5uUsMh4J9As/pZsMAjoUeiv8tI8EPEE5FWdQQbMt6QaeWNYMOBtxyX4tp8xgy5HaSFLmKW"
    "WMNZBR5f8E2gBxc3IpV3UQQOX3FVED4LQhEYcDCKEoXDqijXOFhF6cphFxCwj8AOIvsa2Q9J4Cmzk4mdzgIFhV3SBIqqQFkXaCwC"
    "rU2guU639xOzCOxLusMm1wAAAABJRU5ErkJggg==";

constexpr int HIGHLIGHT_Z_ORDER = 1;

Sprite* createDisc() {
    return utils::createSpriteFromBase64Cached(CIRCLE_IMAGE, "/__circleImage");
}

} // namespace

PageViewIndicator::PageViewIndicator() = default;
PageViewIndicator::~PageViewIndicator() = default;

PageViewIndicator* PageViewIndicator::create() {
    auto* indicator = new PageViewIndicator;
    return finishCreate(indicator, indicator->init());
}

bool PageViewIndicator::init() {
    // The highlight is made once and stays hidden until reset has produced a dot.
    _highlight = createDisc();
    _highlight->setVisible(false);
    addProtectedChild(_highlight, HIGHLIGHT_Z_ORDER);
    return true;
}

// The dots

void PageViewIndicator::reset(std::int64_t numberOfPages) {
    while (_dots.size() < numberOfPages)
        increaseNumberOfPages();
    // A negative number empties the row and stops there. Once the number has changed no dot is
    // covered, and the highlight keeps its old place until indicate is called.
    while (_dots.size() > numberOfPages && !_dots.empty())
        decreaseNumberOfPages();
    rearrange();
    _highlight->setVisible(!_dots.empty());
}

// The new dot has no place of its own until reset calls rearrange at its end.
void PageViewIndicator::increaseNumberOfPages() {
    uncoverDot();
    Sprite* dot = createDisc();
    applyTexture(dot);
    dot->setColor(_dotColor);
    dot->setScale(_dotScale);
    dot->setOpacity(_dotOpacity);
    addProtectedChild(dot);
    _dots.pushBack(dot);
}

void PageViewIndicator::decreaseNumberOfPages() {
    // The first dot may be the covered one. Without this step _coveredDot would go on pointing to
    // a sprite that has left the row.
    uncoverDot();
    removeProtectedChild(_dots.front(), true);
    _dots.erase(_dots.begin());
}

void PageViewIndicator::uncoverDot() {
    if (_coveredDot)
        std::exchange(_coveredDot, nullptr)->setVisible(true);
}

void PageViewIndicator::indicate(std::int64_t index) {
    if (index < 0 || index >= _dots.size() || _dots.at(index) == _coveredDot)
        return;
    // The old dot has to come back before _coveredDot is overwritten, or it would stay hidden.
    uncoverDot();
    _coveredDot = _dots.at(index);
    _coveredDot->setVisible(false);
    _highlight->setPosition(_coveredDot->getPosition());
}

void PageViewIndicator::rearrange() {
    if (_dots.empty())
        return;
    const bool horizontal = _direction == ScrollView::Direction::HORIZONTAL;
    const Size size = _dots.front()->getContentSize();
    const float pitch = (horizontal ? size.width : size.height) + _space;
    // The offsets lie evenly around 0: three dots 32 wide with a space of 23 have a pitch of 55
    // and stand at -55, 0 and 55. In a column the sign is turned, so the first dot is at 55, the
    // top.
    float along = -pitch * static_cast<float>(_dots.size() - 1) / 2;
    for (Sprite* dot : _dots) {
        dot->setPosition(horizontal ? Vec2(along, size.height / 2) : Vec2(size.width / 2, -along));
        along += pitch;
    }
    if (_coveredDot)
        _highlight->setPosition(_coveredDot->getPosition());
}

// Their look

void PageViewIndicator::setDirection(ScrollView::Direction direction) {
    _direction = direction;
    rearrange();
}

void PageViewIndicator::setSpaceBetweenIndexNodes(float space) {
    _space = space;
    rearrange();
}

void PageViewIndicator::setSelectedIndexColor(const Color3B& color) {
    _highlight->setColor(color);
}

const Color3B& PageViewIndicator::getSelectedIndexColor() const {
    return _highlight->getColor();
}

void PageViewIndicator::setSelectedIndexOpacity(std::uint8_t opacity) {
    _highlight->setOpacity(opacity);
}

std::uint8_t PageViewIndicator::getSelectedIndexOpacity() const {
    return _highlight->getOpacity();
}

void PageViewIndicator::setIndexNodesColor(const Color3B& color) {
    _dotColor = color;
    for (Sprite* dot : _dots)
        dot->setColor(color);
}

void PageViewIndicator::setIndexNodesOpacity(std::uint8_t opacity) {
    _dotOpacity = opacity;
    for (Sprite* dot : _dots)
        dot->setOpacity(opacity);
}

// This needs no new layout, as rearrange reckons with the unscaled size.
void PageViewIndicator::setIndexNodesScale(float scale) {
    _dotScale = scale;
    _highlight->setScale(scale);
    for (Sprite* dot : _dots)
        dot->setScale(scale);
}

void PageViewIndicator::setIndexNodesTexture(const std::string& name, Widget::TextureResType type) {
    _textureName = name;
    _textureType = type;
    applyTexture(_highlight);
    for (Sprite* dot : _dots)
        applyTexture(dot);
    // The new picture may have another size, and the pitch depends on it.
    rearrange();
}

void PageViewIndicator::applyTexture(Sprite* dot) const {
    // Without a name the sprite keeps the disc it was made with.
    if (!_textureName)
        return;
    if (_textureType == Widget::TextureResType::IMAGE_FILE)
        dot->setTexture(*_textureName);
    else if (_textureType == Widget::TextureResType::SPRITE_FRAME)
        dot->setSpriteFrame(*_textureName);
}

} // namespace engine::ui
