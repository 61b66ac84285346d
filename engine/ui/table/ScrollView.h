#pragma once

#include "engine/actions/ActionTween.h"
#include "engine/base/Held.h"
#include "engine/scene/Layer.h"
#include "engine/scene/ScissorClip.h"
#include "engine/ui/table/ScrollViewDelegate.h"

namespace engine {
class EventListenerTouchOneByOne;
}

namespace engine::extension {

/// A window onto a larger container, which one finger drags and flings and which springs back at its edges.
/// Children go into the container, and the content size is the container's. The offset is its position.
class ScrollView : public Layer, public ActionTweenDelegate {
public:
    enum class Direction { NONE = -1, HORIZONTAL, VERTICAL, BOTH };

    static ScrollView* create();
    /// Makes a container when none is given.
    static ScrollView* create(const Size& viewSize, Node* container = nullptr);
    bool init() override;
    bool initWithViewSize(const Size& viewSize, Node* container = nullptr);
    ~ScrollView() override;

    /// @name Geometry
    /// @{
    void setViewSize(const Size& size);
    const Size& getViewSize() const { return _viewSize; }
    /// In the world.
    Rect getViewRect() const;
    /// Removes all that the view holds so far. Null is ignored.
    void setContainer(Node* container);
    Node* getContainer() const { return _container; }
    void setContentSize(const Size& size) override;
    const Size& getContentSize() const override;
    /// Along an axis on which the content is smaller than the view, the minimum exceeds the maximum.
    Vec2 minContainerOffset() const;
    Vec2 maxContainerOffset() const;
    /// Works out how far a fling may overshoot these two.
    void updateInset();
    /// Whether some of a child lies within the view.
    bool isNodeVisible(Node* node) const;
    /// @}

    virtual void setDirection(Direction direction) { _direction = direction; }
    Direction getDirection() const { return _direction; }
    void setBounceable(bool bounceable) { _bounceable = bounceable; }
    void setDelegate(ScrollViewDelegate* delegate) { _delegate = delegate; }

    /// @name Offset and zoom
    /// @{
    void setContentOffset(const Vec2& offset, bool animated = false);
    void setContentOffsetInDuration(const Vec2& offset, float seconds);
    void stopAnimatedContentOffset();
    Vec2 getContentOffset() const { return _container->getPosition(); }

    /// Keeps the middle of the view, or of a pinch, in its place.
    void setZoomScale(float scale);
    void setZoomScale(float scale, bool animated);
    void setZoomScaleInDuration(float scale, float seconds);
    float getZoomScale() const { return _container->getScale(); }
    void updateTweenAction(float value, const std::string& key) override;
    /// @}

    /// @name Touch
    /// @{
    void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _touchListener != nullptr; }
    void setSwallowTouches(bool swallow);
    /// Whether the present touch has become a drag.
    bool isTouchMoved() const { return _touchMoved; }
    bool hasVisibleParents() const;

    /// A delegate may remove the view, so whoever calls these holds it.
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;
    /// @}

    /// Of the container and its children.
    void pause(Ref* sender);
    void resume(Ref* sender);
    using Layer::pause;
    using Layer::resume;

    using Layer::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

    void onExit() override;
    using Layer::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

protected:
    ScrollView();

    std::int64_t getTouchCount() const { return _touches.size(); }

private:
    static constexpr float BOUNCE_SECONDS = 0.15f;

    void notifyScroll();
    void performedAnimatedScroll(float dt);
    void stoppedAnimatedScroll(Node* container);

    bool scrollsHorizontally() const;
    bool scrollsVertically() const;
    void forgetTouch(Touch* touch);
    void forgetAllTouches();
    void drag(const Vec2& point);
    float pinchLength() const;
    void deaccelerateScrolling(float dt);
    void relocateContainer(bool animated);

    ScrollViewDelegate* _delegate = nullptr;
    Held<Node> _container; // null only while the layer is initialised
    Size _viewSize;
    Direction _direction = Direction::BOTH;
    bool _bounceable = true;
    Vec2 _maxInset;
    Vec2 _minInset;
    Held<Action> _animatedScroll;

    Held<EventListenerTouchOneByOne> _touchListener;
    Vector<Touch*> _touches; // in the order they came
    bool _dragging = false;  // one finger is down
    bool _touchMoved = false;
    Vec2 _touchPoint;       // of one finger, or between two; in this node's space
    float _touchLength = 0; // between two fingers when they came down; in the container's space
    Vec2 _scrollDistance;   // the last step of a drag, then the step in each frame of a fling

    ScissorClip _clip;
};

} // namespace engine::extension
