/*
 * Shows the replay bar and keeps it in step with the application state. init only creates the
 * children; the first update lays them out, because _needsLayout starts as true. From then on each
 * update copies the state, maps times to positions through a TimeLine, and places markers, track
 * and labels in that order, since each step reads what the one before has set. During a drag the
 * direction is reversed: the markers stay where the finger put them, and the trim times are read
 * back from their positions.
 */
#include "analyser/menus/bar/PlayMenuBar.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/LocalTime.h"
#include "engine/scene/DrawNode.h"
#include "engine/sprites/Sprite.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Text.h"

#include <algorithm>
#include <functional>

using namespace engine;

namespace {

// Sizes that depend on the screen; forScreenType picks the row from METRICS.
struct Metrics {
    float fontSize;
    float buttonInset; // right of the play button
    float buttonGap;   // left of it
    bool labelsUnderMarkers;
    float positionMarkerScale;
};
constexpr std::array<Metrics, 4> METRICS{{
    {8, 10, 15, false, 1},
    {9, 10, 15, false, 0.9f},
    {12, 15, 20, true, 1},
    {12, 15, 20, true, 1},
}};
// Lifts the labels of the two trim ends above the length label, which stands directly on the
// track.
constexpr float TRIM_LABEL_LIFT = 5;

const Color4F TRACK_COLOR(0.25f, 0.25f, 0.25f, 1);
const Color4F SPAN_COLOR(0.125f, 0.71f, 1, 1);
const Color4F TRIMMED_OFF_COLOR(0.05f, 0.05f, 0.05f, 0.5f);
const Color3B PAUSED_COLOR(112, 100, 25);
const Color3B PAUSED_MARKER_COLOR(209, 188, 49);

// Whole seconds only: 1999 ms counts as 1 second.
std::string formatDuration(std::int64_t milliseconds) {
    return AppState::getTimeDurationString(milliseconds / 1000);
}

// Passes the opacity of the parent on to the child, so that fading the bar fades all its parts.
// Returns the child with its own type, so that creating and storing it fit in one line.
template <class T>
T* addFading(Node* parent, T* child) {
    child->setCascadeOpacityEnabled(true);
    parent->addChild(child);
    return child;
}

void place(Node* node, const Vec2& anchor, float x, float y) {
    node->setAnchorPoint(anchor);
    node->setPosition(Vec2(x, y));
}

// Bounding boxes are in the coordinates of the parent, so both nodes must have the same one.
bool overlap(const Node* one, const Node* other) {
    return one->getBoundingBox().intersectsRect(other->getBoundingBox());
}

} // namespace

PlayMenuBar* PlayMenuBar::create() {
    auto* bar = new PlayMenuBar;
    return finishCreate(bar, bar->init());
}

bool PlayMenuBar::init() {
    if (!Layer::init())
        return false;
    const Metrics& metrics = forScreenType(METRICS);
    setCascadeOpacityEnabled(true);

    _backgroundButton = addFading(this, ui::Button::create("BlankIcon.png"));
    _backgroundButton->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    _backgroundButton->ignoreContentAdaptWithSize(false);
    // The button serves as a stretchable picture only; touches are left to the listener set up
    // below.
    _backgroundButton->setEnabled(false);
    _backgroundButton->setTouchEnabled(false);
    _trackNode = addFading(this, DrawNode::create(2));
    _spanNode = addFading(this, DrawNode::create(2));

    _trimStartMarker = addFading(this, Sprite::create("TimeBarFrom.png"));
    _trimEndMarker = addFading(this, Sprite::create("TimeBarFrom.png"));
    _positionMarker = addFading(this, Sprite::create("TimeBarAt.png"));
    _positionMarker->setScale(metrics.positionMarkerScale);
    _windowStartMarker = addFading(this, Sprite::create("TimeBarDisplay.png"));
    _windowEndMarker = addFading(this, Sprite::create("TimeBarDisplay.png"));

    _playButton = addFading(this, ui::Button::create("TimeBarPlay.png"));
    onRelease(_playButton, [this] {
        // A reference into the shared state, so the assignment below takes effect there: 0 becomes
        // 1, and any other value becomes 0.
        auto& paused = AppState::sharedInstance()->misc.isTimelinePaused;
        paused = paused == 0;
        updatePlayButton();
    });
    for (ui::Text** label : {&_spanLabel, &_endLabel, &_trimStartLabel, &_trimEndLabel, &_trimLengthLabel})
        *label = addFading(this, ui::Text::create("", AppState::FONT_REGULAR, metrics.fontSize));

    auto* listener = swallowTouches(this, std::bind_front(&PlayMenuBar::touchBegan, this));
    listener->onTouchMoved = std::bind_front(&PlayMenuBar::touchMoved, this);
    listener->onTouchEnded = std::bind_front(&PlayMenuBar::touchEnded, this);
    listener->onTouchCancelled = std::bind_front(&PlayMenuBar::touchCancelled, this);
    scheduleUpdate();
    return true;
}

void PlayMenuBar::layout() {
    const Metrics& metrics = forScreenType(METRICS);
    const float middle = _contentSize.height / 2;
    _backgroundButton->setContentSize(_contentSize);

    const float buttonRight = _contentSize.width - metrics.buttonInset;
    place(_playButton, Vec2::ANCHOR_MIDDLE_RIGHT, buttonRight, middle);
    // For a bar 500 wide with an inset of 10, a gap of 15 and a button 30 wide, this is 490 - 30 -
    // 15 - 10 = 435. It never goes below 0, which keeps the right end of the track from falling
    // left of its start. It must be set before getTrackRight is used.
    _timelineWidth =
        std::max(0.0f, buttonRight - _playButton->getContentSize().width - metrics.buttonGap - LEFT_INSET);
    updatePlayButton();

    // What moves along the track gets its x in every update.
    for (Sprite* marker : {_trimStartMarker, _trimEndMarker})
        place(marker, Vec2::ANCHOR_MIDDLE, LEFT_INSET, middle);
    place(_positionMarker, Vec2::ANCHOR_MIDDLE_BOTTOM, LEFT_INSET, getTrackTop());
    for (Sprite* marker : {_windowStartMarker, _windowEndMarker})
        place(marker, Vec2::ANCHOR_MIDDLE_TOP, LEFT_INSET, getTrackBottom());
    for (ui::Text* label : {_trimStartLabel, _trimEndLabel})
        place(label, Vec2::ANCHOR_MIDDLE_BOTTOM, LEFT_INSET, getTrackTop() + TRIM_LABEL_LIFT);
    place(_trimLengthLabel, Vec2::ANCHOR_MIDDLE_BOTTOM, LEFT_INSET, getTrackTop());

    const float labelAnchorY = metrics.labelsUnderMarkers ? 1 : 0;
    // The end marker gives the height because it is never turned, unlike the start marker. It must
    // have been placed by now, or its box would be out of date.
    const float labelY = metrics.labelsUnderMarkers ? _windowEndMarker->getBoundingBox().getMinY() : 0;
    place(_spanLabel, Vec2(0, labelAnchorY), LEFT_INSET, labelY);
    place(_endLabel, Vec2(1, labelAnchorY), getTrackRight(), labelY);
    _needsLayout = false;
}

// The picture shows what a press will do: play while paused, pause while running. The state shown
// is remembered, so that update reloads the picture only when the state has changed elsewhere.
void PlayMenuBar::updatePlayButton() {
    _playButtonShowsPaused = AppState::sharedInstance()->misc.isTimelinePaused != 0;
    _playButton->loadTextureNormal(_playButtonShowsPaused ? "TimeBarPlay.png" : "TimeBarPause.png");
    _playButton->setColor(_playButtonShowsPaused ? PAUSED_COLOR : Color3B::WHITE);
}

void PlayMenuBar::update(float dt) {
    Layer::update(dt);
    // Once fully faded out, the bar is taken out of the picture altogether.
    setVisible(_displayedOpacity > 0);
    if (_needsLayout)
        layout();

    // A copy, so that one frame shows one state while the acquisition writes.
    const MiscellaneousSettingsAndInfo misc = AppState::sharedInstance()->misc;
    const bool paused = misc.isTimelinePaused != 0;
    if (paused != _playButtonShowsPaused)
        updatePlayButton();

    // This line follows the live data even under a drag, so the range labels go on counting while
    // the markers hold still.
    const TimeLine line(misc.dataStartTime, misc.dataEndTime, LEFT_INSET, _timelineWidth);
    showRange(misc, line);
    if (_dragMode == DragMode::NONE) {
        // Smaller steps can't be seen, and would make every frame another picture.
        const TimeLine track = line.inWholePoints();
        placeMarkers(misc, track);
        // The times come straight from the state and the unrounded end; only the positions are
        // rounded.
        showTrimTimes(misc.trimStartTime, misc.trimEndTime, line.end());
        drawTrack(track.x(misc.dataStartTime), paused, misc.showTrimGuides);
    } else {
        // The state keeps the old trim times until the marker is dropped, so the labels have to
        // take theirs from the markers.
        const TimeLine held = getDragTimeLine();
        showTrimTimes(held.t(_trimStartMarker->getPositionX()), held.t(_trimEndMarker->getPositionX()),
                      held.end());
        drawTrack(held.x(_dragDataStartTime), paused, misc.showTrimGuides);
    }
    turnWindowStartMarker();
    placeTrimLabels(misc.showTrimGuides);
}

// Recorded data end at a fixed moment, shown as date and time; live data end now, shown as 0s,
// with the length of the track at its left end. A start at or before 0, as when both data times
// are 0, gives dashes instead of a length.
void PlayMenuBar::showRange(const MiscellaneousSettingsAndInfo& misc, const TimeLine& line) {
    if (misc.isPlaybackMode) {
        _spanLabel->setString("");
        _endLabel->setString(getLocalTime("%m/%d/%Y %H:%M", line.end() / 1000));
    } else {
        _spanLabel->setString(line.start() > 0 ? formatDuration(line.end() - line.start()) : "--:--");
        _endLabel->setString("0s");
    }
}

// The position marker and the end of the display window share one time. The window can start
// before the track, as TimeLine limits times only at its right end.
void PlayMenuBar::placeMarkers(const MiscellaneousSettingsAndInfo& misc, const TimeLine& line) {
    _trimStartMarker->setPositionX(line.x(misc.trimStartTime));
    _trimEndMarker->setPositionX(line.x(misc.trimEndTime));
    _positionMarker->setPositionX(line.x(misc.displayEndTime));
    _windowStartMarker->setPositionX(line.x(misc.displayEndTime - misc.displayTimeRange));
    _windowEndMarker->setPositionX(line.x(misc.displayEndTime));
}

// Where the display window begins before the track, its marker lies on its side and points there.
void PlayMenuBar::turnWindowStartMarker() {
    const bool beforeTrack = _windowStartMarker->getPositionX() < LEFT_INSET;
    if (beforeTrack)
        _windowStartMarker->setPositionX(LEFT_INSET);
    // Turned by -90 degrees, the picture has its top to the left and its right side up. Held by
    // its top right corner, it therefore still hangs below the track and starts at the left end.
    _windowStartMarker->setAnchorPoint(beforeTrack ? Vec2::ANCHOR_TOP_RIGHT : Vec2::ANCHOR_MIDDLE_TOP);
    _windowStartMarker->setRotation(beforeTrack ? -90 : 0);
}

// The trim markers must be in place already, because the darkened parts reach up to them.
void PlayMenuBar::drawTrack(float dataStartX, bool paused, bool showTrim) {
    for (Sprite* marker :
         {_trimStartMarker, _trimEndMarker, _positionMarker, _windowStartMarker, _windowEndMarker})
        marker->setColor(paused ? PAUSED_MARKER_COLOR : Color3B::WHITE);

    const auto fill = [this](DrawNode* node, float left, float right, const Color4F& color) {
        node->drawSolidRect(Vec2(left, getTrackBottom()), Vec2(right, getTrackTop()), color);
    };
    // A DrawNode keeps what was drawn before, so without clearing, the shapes of every frame would
    // pile up.
    _trackNode->clear();
    fill(_trackNode, LEFT_INSET, getTrackRight(), TRACK_COLOR);
    _spanNode->clear();
    // The data may be shorter than the track, so the part before dataStartX keeps the plain track
    // colour.
    fill(_spanNode, dataStartX, getTrackRight(), paused ? Color4F(PAUSED_COLOR, 1) : SPAN_COLOR);
    if (showTrim) {
        // Drawn after the span in the same node, so the darkening lies on top of it.
        fill(_spanNode, LEFT_INSET, _trimStartMarker->getPositionX(), TRIMMED_OFF_COLOR);
        fill(_spanNode, _trimEndMarker->getPositionX(), getTrackRight(), TRIMMED_OFF_COLOR);
    }
}

// Both ends are given as time before the end of the data. With the end at 60000 ms and a trim from
// 15000 to 45000, the labels stand for 45, 15 and 30 seconds.
void PlayMenuBar::showTrimTimes(std::int64_t trimStart, std::int64_t trimEnd, std::int64_t dataEnd) {
    _trimStartLabel->setString(formatDuration(dataEnd - trimStart));
    _trimEndLabel->setString(formatDuration(dataEnd - trimEnd));
    _trimLengthLabel->setString(formatDuration(trimEnd - trimStart));
}

void PlayMenuBar::placeTrimLabels(bool showTrim) {
    const auto placeOver = [this](ui::Text* label, const Sprite* marker) {
        // Half the width keeps the whole text over the track: a label 40 wide, with the track
        // starting at 10, has its middle at 30 or further right. The texts must be set beforehand,
        // as they decide the width.
        const float half = label->getContentSize().width / 2;
        label->setPositionX(clampf(marker->getPositionX(), LEFT_INSET + half, getTrackRight() - half));
    };
    placeOver(_trimStartLabel, _trimStartMarker);
    placeOver(_trimEndLabel, _trimEndMarker);
    _trimLengthLabel->setPositionX((_trimStartMarker->getPositionX() + _trimEndMarker->getPositionX()) / 2);

    // Where labels would collide, the less important one gives way.
    const bool showEnd =
        showTrim && !overlap(_trimEndLabel, _trimStartLabel) && !overlap(_trimEndLabel, _positionMarker);
    // An end label that is itself hidden takes no room, so only a visible one can push the length
    // label out.
    const bool showLength = showTrim && !overlap(_trimLengthLabel, _trimStartLabel) &&
                            !(showEnd && overlap(_trimLengthLabel, _trimEndLabel));
    setShown(_trimStartMarker, showTrim);
    setShown(_trimEndMarker, showTrim);
    setShown(_trimStartLabel, showTrim);
    setShown(_trimEndLabel, showEnd);
    setShown(_trimLengthLabel, showLength);
}
