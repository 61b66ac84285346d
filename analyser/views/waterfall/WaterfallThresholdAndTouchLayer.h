#pragma once

#include "analyser/views/plot/BandSelection.h"
#include "analyser/views/plot/ClippedLayer.h"
#include "analyser/views/plot/ScalingPopoverTimer.h"
#include "analyser/views/waterfall/ThresholdScale.h"
#include "engine/base/Vector.h"
#include "engine/events/Touch.h"

#include <cstdint>

/// The controls of a waterfall: two handles drag its thresholds, and a pinch or the arrow keys step through
/// the time ranges of the display.
class WaterfallThresholdAndTouchLayer : public ClippedLayer, public BandSelection {
public:
    static WaterfallThresholdAndTouchLayer* create();
    bool init() override;

    /// Where the waterfall lies in the layer, which takes touches all over. Rect::ZERO: it fills the layer.
    void setVisibleRect(engine::Rect rect) { _visibleRect = rect; }
    engine::Rect getVisibleRect() const { return _visibleRect; }

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchMoved(engine::Touch* touch, engine::Event* event);
    void touchEnded(engine::Touch* touch, engine::Event* event);
    void touchCancelled(engine::Touch* touch, engine::Event* event);
    void keyPressed(engine::EventKeyboard::KeyCode key, engine::Event* event);
    void keyReleased(engine::EventKeyboard::KeyCode, engine::Event*) {}

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    using Node::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

protected:
    engine::Rect getClipRect() const override;

private:
    enum class Gesture { NONE, PINCH, DRAG_LOW, DRAG_HIGH };
    enum class Step { SHORTER, LONGER };

    WaterfallThresholdAndTouchLayer() : BandSelection(false) {}

    /// Without the attenuation, like the thresholds.
    LevelAxis getAxis() const;
    bool isDragging() const { return _gesture == Gesture::DRAG_LOW || _gesture == Gesture::DRAG_HIGH; }
    /// The other views leave touches alone between these two.
    void beginGesture(Gesture gesture);
    void endGesture();
    void drag(float points);
    void pinch(const engine::Touch& first, const engine::Touch& second);
    void stepTimeRange(Step step);

    ThresholdScale* _scale = nullptr;
    engine::Rect _visibleRect;
    engine::Vector<engine::Touch*> _touches; // in the order of their arrival
    Gesture _gesture = Gesture::NONE;
    float _pinchTravel = 0; // points up and down of both fingers since the last step
    float _detailAlpha = 0;
    ScalingPopoverTimer _popoverTimer;
};
