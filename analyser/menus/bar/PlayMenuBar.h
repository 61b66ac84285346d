#pragma once

#include "analyser/menus/bar/TimeLine.h"
#include "engine/scene/Layer.h"

#include <cstdint>

namespace engine {
class DrawNode;
class Sprite;
} // namespace engine

namespace engine::ui {
class Button;
class Text;
} // namespace engine::ui

struct MiscellaneousSettingsAndInfo;

/// The replay bar: the time line of the data, with markers for the display window and for the range to be
/// saved. It owns no time: it redraws itself from the application state every frame, and writes there when a
/// marker is dropped.
class PlayMenuBar : public engine::Layer {
public:
    static PlayMenuBar* create();
    bool init() override;

    /// After a change of size.
    void setNeedsLayout() { _needsLayout = true; }
    void layout();
    void update(float dt) override;
    void updatePlayButton();
    static long long getTimeScaleGreater(long long ms) { return TimeLine::getTimeScaleGreater(ms); }

    // PlayMenuBarDrag.cpp
    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void touchMoved(engine::Touch* touch, engine::Event* event);
    void touchEnded(engine::Touch* touch, engine::Event* event);
    void touchCancelled(engine::Touch* touch, engine::Event* event);

protected:
    PlayMenuBar() = default;

private:
    enum class DragMode { NONE, TRIM_START, POSITION, TRIM_END, TRIM_BOTH };
    static constexpr int NO_TOUCH = -1;
    static constexpr float LEFT_INSET = 10;
    static constexpr float TRACK_HEIGHT = 8;

    float getTrackRight() const { return LEFT_INSET + _timelineWidth; }
    float getTrackBottom() const { return (_contentSize.height - TRACK_HEIGHT) / 2; }
    float getTrackTop() const { return (_contentSize.height + TRACK_HEIGHT) / 2; }
    TimeLine getDragTimeLine() const;

    void showRange(const MiscellaneousSettingsAndInfo& misc, const TimeLine& line);
    void placeMarkers(const MiscellaneousSettingsAndInfo& misc, const TimeLine& line);
    void turnWindowStartMarker();
    void drawTrack(float dataStartX, bool paused, bool showTrim);
    void showTrimTimes(std::int64_t trimStart, std::int64_t trimEnd, std::int64_t dataEnd);
    void placeTrimLabels(bool showTrim);

    DragMode findDragMode(const engine::Vec2& location) const;
    float moveMarker(engine::Sprite* marker, float distance);
    void moveBothTrimMarkers(float distance);
    void dropMarkers();

    float _timelineWidth = 0;
    bool _needsLayout = true;
    bool _playButtonShowsPaused = false;

    int _touchId = NO_TOUCH;
    DragMode _dragMode = DragMode::NONE;
    float _trimSelectionWidth = 0;        // when the drag began
    std::int64_t _dragDataStartTime = -1; // live data go on growing; the track holds still under a drag
    std::int64_t _dragDataEndTime = -1;

    engine::ui::Button* _backgroundButton = nullptr;
    engine::DrawNode* _trackNode = nullptr;
    engine::DrawNode* _spanNode = nullptr;
    engine::Sprite* _trimStartMarker = nullptr;
    engine::Sprite* _trimEndMarker = nullptr;
    engine::Sprite* _positionMarker = nullptr;
    engine::Sprite* _windowStartMarker = nullptr;
    engine::Sprite* _windowEndMarker = nullptr;
    engine::ui::Button* _playButton = nullptr;
    engine::ui::Text* _spanLabel = nullptr;
    engine::ui::Text* _endLabel = nullptr;
    engine::ui::Text* _trimStartLabel = nullptr;
    engine::ui::Text* _trimEndLabel = nullptr;
    engine::ui::Text* _trimLengthLabel = nullptr;
};
