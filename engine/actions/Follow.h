#pragma once

#include "engine/actions/Action.h"
#include "engine/base/Held.h"
#include "engine/math/Rect.h"

namespace engine {

/// Moves a node, usually a whole world, so that another node in it stays at one point of the screen. It ends
/// when that one leaves the running scene.
class Follow : public Action {
public:
    /// Nothing beyond the rectangle comes into view, unless it is Rect::ZERO.
    static Follow* create(Node* followedNode, const Rect& rect = Rect::ZERO);
    /// The offset leads from the middle of the screen to the point at which the node is held.
    static Follow* createWithOffset(Node* followedNode, float xOffset, float yOffset,
                                    const Rect& rect = Rect::ZERO);
    bool initWithTarget(Node* followedNode, const Rect& rect = Rect::ZERO);
    bool initWithTargetAndOffset(Node* followedNode, float xOffset, float yOffset,
                                 const Rect& rect = Rect::ZERO);
    ~Follow() override;
    Follow* clone() const override;
    Follow* reverse() const override { return clone(); }

    bool isDone() const override;
    void step(float dt) override;

private:
    Held<Node> _followedNode;
    bool _hasBoundary = false;
    bool _worldFitsScreen = false;
    Vec2 _holdPosition;
    Vec2 _offset;
    Vec2 _min; // the range of the moved node's position
    Vec2 _max;
    Rect _worldRect;
};

} // namespace engine
