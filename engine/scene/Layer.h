#pragma once

#include "engine/events/EventKeyboard.h"
#include "engine/scene/Node.h"

#include <vector>

namespace engine {

class Touch;
struct Acceleration;

/// A node as large as the window, placed by its lower left corner: the base of views, bars and menus. The
/// input handlers are only a place to override; a subclass binds those that it wants to listeners of its own.
class Layer : public Node {
public:
    static Layer* create();
    bool init() override;

    std::string getDescription() const override;

    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch*, Event*) {}
    virtual void onTouchEnded(Touch*, Event*) {}
    virtual void onTouchCancelled(Touch*, Event*) {}
    virtual void onTouchesBegan(const std::vector<Touch*>&, Event*) {}
    virtual void onTouchesMoved(const std::vector<Touch*>&, Event*) {}
    virtual void onTouchesEnded(const std::vector<Touch*>&, Event*) {}
    virtual void onTouchesCancelled(const std::vector<Touch*>&, Event*) {}
    virtual void onAcceleration(Acceleration*, Event*) {}
    virtual void onKeyPressed(EventKeyboard::KeyCode, Event*) {}
    virtual void onKeyReleased(EventKeyboard::KeyCode, Event*) {}

protected:
    Layer();
};

} // namespace engine
