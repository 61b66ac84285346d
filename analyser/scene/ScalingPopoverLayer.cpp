/*
 * Draws a magnifier with a horizontal scale below it and a vertical one at its left, each as a row
 * of boxes or as a bar, with a label at an upper corner. Everything is driven from visit(), which
 * moves the fade on by one step a frame and, if the content has changed, calls layOut() before the
 * children are drawn. The two scales share one pool of box sprites, handed out anew in each
 * layout. Their lengths then decide the least size of the background.
 */
#include "analyser/scene/ScalingPopoverLayer.h"

#include "analyser/state/AppState.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/ImageView.h"

#include <algorithm>

using engine::Rect;
using engine::Size;
using engine::Sprite;
using engine::Vec2;
using engine::ui::ImageView;

namespace {

constexpr const char* BOXES = "ScalingPopoverBox.png";
constexpr int CONTENT_ORDER = 10;
constexpr float INNER_MARGIN = 10;
constexpr float BAR_LENGTH = 0.75f; // of the magnifier's side
// From 0 to 255 this takes 7 frames, and the way back 43.
constexpr int FADE_IN_STEP = 40;    // a frame
constexpr int FADE_OUT_STEP = 6;

/// The quarters of the boxes' image, row by row. A bar's track is PREVIOUS, its fill SELECTED.
enum class Quarter { PLAIN, PREVIOUS, SELECTED };

Rect getRect(Quarter quarter, const Size& box) {
    return {quarter == Quarter::PREVIOUS ? box.width : 0, quarter == Quarter::SELECTED ? box.height : 0,
            box.width, box.height};
}

Quarter getQuarter(unsigned step, unsigned selected, unsigned previous) {
    // Must come first, because the range below includes the previous step. Going from 2 to 4, step
    // 2 is PREVIOUS, 3 and 4 are SELECTED and the rest PLAIN. If both are the same step, it is
    // SELECTED.
    if (step == previous && step != selected)
        return Quarter::PREVIOUS;
    const bool passed = step >= std::min(selected, previous) && step <= std::max(selected, previous);
    return passed ? Quarter::SELECTED : Quarter::PLAIN;
}

void place(engine::Node* node, const Vec2& anchor, const Vec2& position, const Size& size) {
    node->setAnchorPoint(anchor);
    node->setPosition(position);
    node->setContentSize(size);
}

} // namespace

ScalingPopoverLayer* ScalingPopoverLayer::create() {
    auto* layer = new ScalingPopoverLayer;
    return engine::finishCreate(layer, layer->init());
}

bool ScalingPopoverLayer::init() {
    // Loaded only to check that the image exists and to measure it.
    const Sprite* boxes = Sprite::create(BOXES);
    if (!Layer::init() || !boxes)
        return false;
    setCascadeOpacityEnabled(true);
    const auto screenType = AppState::sharedInstance()->misc.screenType;
    // The image is two boxes wide and two high. addScale() cuts the bars with this size, so it
    // must be set before.
    _boxSize = boxes->getContentSize() / 2;
    _boxGap = screenType == MiscellaneousSettingsAndInfo::SCREEN_0 ? 0 : 2;
    const float fontSize = screenType <= MiscellaneousSettingsAndInfo::SCREEN_1 ? 14 : 17;

    _magnifier = ImageView::create("magnifying-glass.png");
    _magnifier->setPosition(Vec2(getContentSize().width, getContentSize().height) / 2);
    addChild(_magnifier, CONTENT_ORDER);
    _background = ImageView::create("ScalingPopoverBackground.png");
    _background->setScale9Enabled(true);
    addChild(_background, -1);

    // Read after the magnifier has its position, since the labels are placed at the upper corners
    // of this box.
    const Rect lens = _magnifier->getBoundingBox();
    return addScale(_horizontal, {lens.getMaxX(), lens.getMaxY()}, fontSize) &&
           addScale(_vertical, {lens.getMinX(), lens.getMaxY()}, fontSize);
}

bool ScalingPopoverLayer::addScale(Scale& scale, const Vec2& labelPosition, float fontSize) {
    scale.label = engine::Label::createWithTTF("", AppState::FONT_REGULAR, fontSize);
    if (!scale.label)
        return false;
    scale.label->setAnchorPoint(Vec2::ANCHOR_MIDDLE_BOTTOM);
    scale.label->setPosition(labelPosition);
    addChild(scale.label, CONTENT_ORDER);

    const auto addBar = [this](Quarter quarter) {
        ImageView* bar = ImageView::create(BOXES);
        bar->setTextureRect(getRect(quarter, _boxSize));
        bar->setScale9Enabled(true);
        addChild(bar, CONTENT_ORDER);
        return bar;
    };
    // The track is added before the fill; with equal order, the later child is drawn on top.
    scale.track = addBar(Quarter::PREVIOUS);
    scale.fill = addBar(Quarter::SELECTED);
    return true;
}

// Reuses a box or appends a single new one, so indices must be asked for in sequence without gaps.
Sprite* ScalingPopoverLayer::getBoxSprite(int index) {
    if (index >= 0 && index < std::ssize(_boxes))
        return _boxes[index];
    // Without an order of their own, boxes are drawn above the background at -1 and below the
    // magnifier at CONTENT_ORDER.
    addChild(_boxes.emplace_back(Sprite::create(BOXES, getRect(Quarter::PLAIN, _boxSize))));
    return _boxes.back();
}

void ScalingPopoverLayer::visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
                                std::uint32_t parentFlags) {
    // The sum is formed as an int and clamped, so it neither wraps below 0 nor above 255.
    const int opacity = std::clamp(getOpacity() + (_shown ? FADE_IN_STEP : -FADE_OUT_STEP), 0, 255);
    if (opacity != getOpacity())
        setOpacity(static_cast<std::uint8_t>(opacity));
    // A layout still due waits until the layer can be seen again, so several changes in the
    // meantime cost one layout.
    if (opacity == 0)
        return;
    if (_needsLayout)
        layOut();
    // It may have missed a move of its parent while it was not visited.
    Layer::visit(renderer, parentTransform, parentFlags | FLAGS_TRANSFORM_DIRTY);
}

void ScalingPopoverLayer::layOut() {
    // Comes before the rest because layOutBackground() measures the labels with their new texts.
    for (const Scale* scale : {&_horizontal, &_vertical}) {
        scale->label->setString(scale->text);
        scale->label->setVisible(scale->count > 0);
        scale->track->setVisible(scale->hasBar());
        scale->fill->setVisible(scale->hasBar());
    }

    _boxesPlaced = 0;
    const Rect lens = _magnifier->getBoundingBox();
    const float width = layOutHorizontalScale(lens);
    const float height = layOutVerticalScale(lens);
    layOutBackground(width, height);
    // Boxes beyond those just placed are left from a longer layout. This must wait until both
    // scales have taken theirs.
    for (; std::ssize(_boxes) > _boxesPlaced; _boxes.pop_back())
        _boxes.back()->removeFromParent();
    _needsLayout = false;
}

// The count must not be zero; the two layout methods return before calling this if it is. A
// selection of 3 out of 4 fills 0.75.
float ScalingPopoverLayer::Scale::getFilledPart() const {
    return std::min(static_cast<float>(selected) / static_cast<float>(count), 1.0f);
}

float ScalingPopoverLayer::layOutHorizontalScale(const Rect& lens) {
    if (_horizontal.count == 0)
        return 0;
    if (_horizontal.discrete) {
        const float stride = _boxSize.width + _boxGap;
        // The last box has no gap after it: five boxes of 20 with gaps of 2 make 5 * 22 - 2 = 108.
        const float length = static_cast<float>(_horizontal.count) * stride - _boxGap;
        placeBoxes(_horizontal, Vec2::ANCHOR_TOP_LEFT, {lens.getMidX() - length / 2, lens.getMinY()},
                   {stride, 0});
        return length;
    }
    const float length = BAR_LENGTH * lens.size.width;
    // Track and fill are both held at their right end, so the fill grows to the left.
    const Vec2 end(lens.getMidX() + length / 2, lens.getMinY());
    place(_horizontal.track, Vec2::ANCHOR_TOP_RIGHT, end, {length, _boxSize.height});
    place(_horizontal.fill, Vec2::ANCHOR_TOP_RIGHT, end,
          {_horizontal.getFilledPart() * length, _boxSize.height});
    return length;
}

float ScalingPopoverLayer::layOutVerticalScale(const Rect& lens) {
    if (_vertical.count == 0)
        return 0;
    if (_vertical.discrete) {
        const float stride = _boxSize.height + _boxGap;
        const float length = static_cast<float>(_vertical.count) * stride - _boxGap;
        // The lowest box comes first. The column is centred a sixth of the magnifier's height
        // above its middle, while a bar is centred on the middle itself.
        const Vec2 first(lens.getMinX(), lens.getMidY() + lens.size.height / 6 - length / 2);
        placeBoxes(_vertical, Vec2::ANCHOR_BOTTOM_RIGHT, first, {0, stride});
        return length;
    }
    const float length = BAR_LENGTH * lens.size.height;
    const Vec2 foot(lens.getMinX(), lens.getMidY() - length / 2);
    place(_vertical.track, Vec2::ANCHOR_BOTTOM_RIGHT, foot, {_boxSize.width, length});
    place(_vertical.fill, Vec2::ANCHOR_BOTTOM_RIGHT, foot,
          {_boxSize.width, _vertical.getFilledPart() * length});
    return length;
}

void ScalingPopoverLayer::placeBoxes(const Scale& scale, const Vec2& anchor, const Vec2& first,
                                     const Vec2& stride) {
    for (unsigned step = 0; step < scale.count; ++step) {
        // The counter runs on from one scale to the next, so the second does not take the boxes of
        // the first.
        Sprite* box = getBoxSprite(_boxesPlaced++);
        box->setTextureRect(getRect(getQuarter(step, scale.selected, scale.previous), _boxSize));
        box->setAnchorPoint(anchor);
        box->setPosition(first + stride * static_cast<float>(step));
    }
}

void ScalingPopoverLayer::layOutBackground(float leastWidth, float leastHeight) {
    const Size first = _horizontal.label->getContentSize();
    const Size second = _vertical.label->getContentSize();
    const Size label(std::max(first.width, second.width), std::max(first.height, second.height));
    const float below = _horizontal.count > 0 ? _boxSize.height : 0;
    // The labels are centred on the magnifier's corners and stick out by half their width on each
    // side, which adds up to one label's width.
    const Size content = _magnifier->getContentSize() + label + Size(0, below);
    // The label adds height above and the boxes below, so the centre moves by half the difference:
    // up 5 for a label of 20 and boxes of 10.
    place(_background, Vec2::ANCHOR_MIDDLE, _magnifier->getPosition() + Vec2(0, (label.height - below) / 2),
          {std::max(content.width, leastWidth) + 2 * INNER_MARGIN,
           std::max(content.height, leastHeight) + 2 * INNER_MARGIN});
}
