#pragma once

#include "analyser/views/plot/ClippedLayer.h"
#include "analyser/views/plot/ScalingPopoverTimer.h"
#include "engine/base/Vector.h"
#include "engine/events/EventKeyboard.h"

#include <array>
#include <string>
#include <vector>

struct PowerChannel;
class GroundLabel;
class LevelHandle;
class MeasurementPanel;
class TriggerDelayMarker;

/// What lies over the power traces: the markers of trigger level and delay, a ground label for each channel
/// and the measurements. Markers and labels can be dragged, and a pinch steps the scales. As a mouse
/// cannot pinch, the up and down arrows step the time scale too.
class PowerUIAndTouchLayer : public ClippedLayer {
public:
    static PowerUIAndTouchLayer* create();
    bool init() override;

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;
    using ClippedLayer::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    // Channels: 0 is the live trace, 1 the reference
    static constexpr int getTotalChannels() { return 2; }
    static bool getIsActiveFromChannelIndex(int index);
    static float getPositionFromChannelIndex(int index);
    static void setPositionForIndex(int index, float position);
    static engine::Color3B getColorFromIndex(int index);
    static std::string getTextFromIndex(int index);
    static GroundLabel* createGroundLabelSprite();

    // Triggers: each places the marker that rests, or the one that is dragged
    /// level is as displayed, that is with the attenuation.
    void drawTriggerLevel(float level, const engine::Color3B& color, bool dragging, float alpha = 1);
    void drawTriggerPosition(float delay, const engine::Color3B& color, bool dragging, float alpha = 1);

    // Measurements: an entry for each slot in use
    static std::vector<std::string> getMeasureNames();
    static std::vector<std::string> getMeasureValues();

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchMoved(engine::Touch* touch, engine::Event* event);
    void touchEnded(engine::Touch* touch, engine::Event* event);
    void touchCancelled(engine::Touch* touch, engine::Event* event);
    void keyPressed(engine::EventKeyboard::KeyCode key, engine::Event* event);

private:
    enum class TouchMode { NONE, PINCH, CHANNEL, TRIGGER_LEVEL, TRIGGER_DELAY };

    PowerUIAndTouchLayer() = default;

    static PowerChannel* findChannel(int index);
    static bool hasTriggerLevel();
    static float getTimeSpan(); // seconds across the plot

    void showTriggers();
    void showMeasurements();
    void showGroundLabels();

    TouchMode pickTouchMode(const engine::Touch& touch);
    bool pickGroundLabel(const engine::Vec2& point);
    bool isNearCursor(const engine::Touch& touch) const;
    void setTouchMode(TouchMode mode);
    bool shouldFreeze() const;
    /// Keeps its ground within the plot.
    void moveChannel(int channel, float distance);
    void drag(const engine::Vec2& delta);
    void pinch();

    engine::Vector<engine::Touch*> _touches;
    TouchMode _touchMode = TouchMode::NONE;
    engine::Vec2 _pinchAccumulator;
    ScalingPopoverTimer _popoverTimer;
    float _dragTriggerLevel = 0; // dBm
    float _dragTriggerDelay = 0; // seconds
    float _levelDragFade = 0;    // opacities, 0 to 1
    float _positionDragFade = 0;
    float _delayLabelFade = 0;

    // Children
    std::array<GroundLabel*, 2> _groundLabels{};
    TriggerDelayMarker* _triggerDelay = nullptr;
    LevelHandle* _draggedLevel = nullptr;
    LevelHandle* _triggerLevel = nullptr;
    MeasurementPanel* _measurements = nullptr;
};
