#pragma once

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"

#include <functional>

/// Has single touches sent to a view's touchBegan, touchEnded and touchCancelled, and to its touchMoved if it
/// has one, while it is in the scene. The views behind it see them too unless the listener is told to
/// swallow.
template <class View>
engine::EventListenerTouchOneByOne* listenToTouches(View& view) {
    auto* listener = engine::EventListenerTouchOneByOne::create();
    listener->onTouchBegan = std::bind_front(&View::touchBegan, &view);
    if constexpr (requires { &View::touchMoved; })
        listener->onTouchMoved = std::bind_front(&View::touchMoved, &view);
    listener->onTouchEnded = std::bind_front(&View::touchEnded, &view);
    listener->onTouchCancelled = std::bind_front(&View::touchCancelled, &view);
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener,
                                                                                                  &view);
    return listener;
}
