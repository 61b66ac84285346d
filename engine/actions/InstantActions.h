/*
 * Declares actions that make one change to a node and are then finished. What a change needs is
 * stored at creation and applied in update(). No class here records the earlier state of the node,
 * so reverse() is worked out from the stored argument alone: it gives the opposite where there is
 * one, and otherwise the same action again.
 */
#pragma once

#include "engine/actions/ActionInstant.h"
#include "engine/math/Vec2.h"

#include <functional>

namespace engine {

/// Makes the node visible or invisible.
template <bool VISIBLE>
class SetVisibility : public ActionInstant {
public:
    static SetVisibility* create() { return finishCreate(new SetVisibility, true); }
    SetVisibility* clone() const override { return create(); }
    // Reversing Show gives Hide even if the node was visible before Show ran, so the pair does not
    // restore a state.
    ActionInstant* reverse() const override { return SetVisibility<!VISIBLE>::create(); }
    void update(float t) override;
};

using Show = SetVisibility<true>;
using Hide = SetVisibility<false>;

/// Shows a hidden node and hides a visible one.
class ToggleVisibility : public ActionInstant {
public:
    static ToggleVisibility* create() { return finishCreate(new ToggleVisibility, true); }
    ToggleVisibility* clone() const override { return create(); }
    // A toggle undoes itself: two in a row leave the node as it was.
    ToggleVisibility* reverse() const override { return create(); }
    void update(float t) override;
};

/// Takes the node from its parent.
class RemoveSelf : public ActionInstant {
public:
    static RemoveSelf* create(bool withCleanup = true);
    bool init(bool withCleanup);
    RemoveSelf* clone() const override { return create(_withCleanup); }
    // The reverse removes the node too; it does not put it back under its parent.
    RemoveSelf* reverse() const override { return create(_withCleanup); }
    void update(float t) override;

private:
    bool _withCleanup = true;
};

/// Sets whether a sprite is mirrored from left to right.
class FlipX : public ActionInstant {
public:
    static FlipX* create(bool flipX);
    bool initWithFlipX(bool flipX);
    FlipX* clone() const override { return create(_flipX); }
    // The opposite value, whatever the sprite had before: the reverse of FlipX(true) always sets
    // false.
    FlipX* reverse() const override { return create(!_flipX); }
    void update(float t) override;

private:
    bool _flipX = false;
};

/// Sets whether a sprite is mirrored from top to bottom.
class FlipY : public ActionInstant {
public:
    static FlipY* create(bool flipY);
    bool initWithFlipY(bool flipY);
    FlipY* clone() const override { return create(_flipY); }
    FlipY* reverse() const override { return create(!_flipY); }
    void update(float t) override;

private:
    bool _flipY = false;
};

/// Puts the node at a position.
class Place : public ActionInstant {
public:
    static Place* create(const Vec2& position);
    bool initWithPosition(const Vec2& position);
    Place* clone() const override { return create(_position); }
    // Places the node at the same point again, as the earlier position is not known.
    Place* reverse() const override { return clone(); }
    void update(float t) override;

private:
    Vec2 _position;
};

/// Calls a function.
class CallFunc : public ActionInstant {
public:
    static CallFunc* create(const std::function<void()>& function);
    bool initWithFunction(const std::function<void()>& function);
    CallFunc* clone() const override { return create(_function); }
    // clone() is virtual, so a CallFuncN, which inherits this method, yields another CallFuncN
    // with its own function.
    CallFunc* reverse() const override { return clone(); }
    void update(float t) override;
    // The point where subclasses change what is called; update() stays the same for them.
    virtual void execute();

private:
    // A copy of what was given. Anything it captures by reference must live until the action has
    // run.
    std::function<void()> _function;
};

/// Calls a function with the node.
class CallFuncN : public CallFunc {
public:
    static CallFuncN* create(const std::function<void(Node*)>& function);
    bool initWithFunction(const std::function<void(Node*)>& function);
    // Must be overridden, because the clone of the base would copy only the empty _function.
    CallFuncN* clone() const override { return create(_nodeFunction); }
    void execute() override;

private:
    std::function<void(Node*)> _nodeFunction;
};

} // namespace engine
