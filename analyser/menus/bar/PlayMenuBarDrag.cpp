/*
 * Handles dragging on the replay bar. touchBegan freezes the time range of the data and decides
 * what the finger has hold of, touchMoved shifts markers only, and touchEnded turns their
 * positions into times and writes them to the application state. A cancelled touch writes nothing,
 * and the next update puts the markers back from the state. _touchId ties the whole sequence to
 * one finger.
 */
#include "analyser/menus/bar/PlayMenuBar.h"

#include "analyser/Program.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/AppState.h"
#include "engine/events/Touch.h"
#include "engine/sprites/Sprite.h"

#include <algorithm>

using namespace engine;

TimeLine PlayMenuBar::getDragTimeLine() const {
    return TimeLine(_dragDataStartTime, _dragDataEndTime, LEFT_INSET, _timelineWidth);
}

bool PlayMenuBar::touchBegan(Touch* touch, Event*) {
    // No drag starts while the bar itself is running an action, nor while another finger holds it.
    if (getNumberOfRunningActions() > 0 || !isTouchInside(this, touch))
        return false;
    if (_touchId != NO_TOUCH && _touchId != touch->getID())
        return false;

    const MiscellaneousSettingsAndInfo& misc = AppState::sharedInstance()->misc;
    _touchId = touch->getID();
    _dragDataStartTime = misc.dataStartTime;
    _dragDataEndTime = misc.dataEndTime;
    // update places the markers on a rounded time line. They are put on the exact drag line first,
    // since the hit test, the trim width and the final times all rely on their positions.
    placeMarkers(misc, getDragTimeLine());
    _dragMode = findDragMode(convertTouchToNodeSpace(touch));
    _trimSelectionWidth = _trimEndMarker->getPositionX() - _trimStartMarker->getPositionX();
    return true;
}

// The order settles overlaps: the position marker wins over the trim markers, and the start over
// the end. Without trim guides only the position marker can be dragged.
PlayMenuBar::DragMode PlayMenuBar::findDragMode(const Vec2& location) const {
    if (_positionMarker->getBoundingBox().containsPoint(location))
        return DragMode::POSITION;
    if (!AppState::sharedInstance()->misc.showTrimGuides)
        return DragMode::NONE;
    if (_trimStartMarker->getBoundingBox().containsPoint(location))
        return DragMode::TRIM_START;
    if (_trimEndMarker->getBoundingBox().containsPoint(location))
        return DragMode::TRIM_END;
    // Three times the track's height, centred on it: 8 points of room above and below make it
    // easier to hit.
    const Rect aroundTrack(LEFT_INSET, getTrackBottom() - TRACK_HEIGHT, _timelineWidth, 3 * TRACK_HEIGHT);
    return aroundTrack.containsPoint(location) ? DragMode::TRIM_BOTH : DragMode::NONE;
}

void PlayMenuBar::touchMoved(Touch* touch, Event*) {
    if (touch->getID() != _touchId)
        return;
    const float distance = touch->getDelta().x;
    const float fingerX = convertTouchToNodeSpace(touch).x;
    if (_dragMode == DragMode::TRIM_BOTH)
        return moveBothTrimMarkers(distance);
    // The step that leaves the track still counts, or a quick drag would stop short of its end.
    const float previousX = fingerX - distance;
    // On a track from 10 to 445, a step from 430 to 460 still moves the marker to the end; the
    // next one, from 460 to 470, is ignored.
    if (std::max(fingerX, previousX) < LEFT_INSET || std::min(fingerX, previousX) > getTrackRight())
        return;

    // A trim marker pushes the other one along.
    if (_dragMode == DragMode::POSITION) {
        moveMarker(_positionMarker, distance);
    } else if (_dragMode == DragMode::TRIM_START) {
        const float x = moveMarker(_trimStartMarker, distance);
        _trimEndMarker->setPositionX(std::max(x, _trimEndMarker->getPositionX()));
    } else if (_dragMode == DragMode::TRIM_END) {
        const float x = moveMarker(_trimEndMarker, distance);
        _trimStartMarker->setPositionX(std::min(x, _trimStartMarker->getPositionX()));
    }
}

float PlayMenuBar::moveMarker(Sprite* marker, float distance) {
    // clamp needs its lower limit not to exceed the upper one, which holds because layout keeps
    // the timeline width at 0 or more.
    marker->setPositionX(std::clamp(marker->getPositionX() + distance, LEFT_INSET, getTrackRight()));
    return marker->getPositionX();
}

// A pair that was squeezed against an end of the track regains its width before it leaves that end.
void PlayMenuBar::moveBothTrimMarkers(float distance) {
    const float startX = moveMarker(_trimStartMarker, distance);
    const float endX = moveMarker(_trimEndMarker, distance);
    // Take a pair 100 wide, squeezed to 10 and 70 on a track starting at 10. A step of 20 gives 30
    // and 90; as 90 - 100 is less than 10, the start goes back to 10 and only the end has moved.
    if (distance > 0 && endX - _trimSelectionWidth < LEFT_INSET)
        _trimStartMarker->setPositionX(LEFT_INSET);
    else if (distance <= 0 && startX + _trimSelectionWidth > getTrackRight())
        _trimEndMarker->setPositionX(getTrackRight());
}

void PlayMenuBar::touchEnded(Touch* touch, Event* event) {
    // The drop must come before touchCancelled, which resets the drag mode that dropMarkers reads.
    if (touch->getID() == _touchId && _dragMode != DragMode::NONE)
        dropMarkers();
    touchCancelled(touch, event);
}

void PlayMenuBar::touchCancelled(Touch* touch, Event*) {
    if (touch->getID() == _touchId) {
        _dragMode = DragMode::NONE;
        _touchId = NO_TOUCH;
    }
}

void PlayMenuBar::dropMarkers() {
    MiscellaneousSettingsAndInfo& misc = AppState::sharedInstance()->misc;
    const TimeLine line = getDragTimeLine();
    // The track can begin before the data do, and the data may have changed during the drag, so
    // the times are limited to the range as it is now.
    misc.trimStartTime = std::max(line.t(_trimStartMarker->getPositionX()), misc.dataStartTime.get());
    misc.trimEndTime = std::min(line.t(_trimEndMarker->getPositionX()), misc.dataEndTime.get());
    misc.displayEndTime = line.t(_positionMarker->getPositionX());

    // A marker dropped this near an end of the track stays with that end of the data.
    const float reach = 0.01f * _timelineWidth;
    if (_dragMode == DragMode::POSITION) {
        misc.displayFollowsDataEnd = _positionMarker->getPositionX() >= getTrackRight() - reach;
    } else {
        misc.trimStartFollowsDataStart = _trimStartMarker->getPositionX() <= LEFT_INSET + reach;
        misc.trimEndFollowsDataEnd = _trimEndMarker->getPositionX() >= getTrackRight() - reach;
    }
    // Comes last, so that the new times and flags are already in place.
    program::reloadDataProcessing();
}
