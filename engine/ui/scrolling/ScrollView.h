#pragma once

#include "engine/ui/layout/Layout.h"
#include "engine/ui/scrolling/ScrollRoom.h"
#include "engine/ui/scrolling/TouchSamples.h"

#include <functional>
#include <optional>
#include <vector>

namespace engine::ui {

class ScrollViewBar;

/// A window onto a larger container, which the user drags and flings and the program scrolls. Children go
/// into that container. A drag that begins on a child is taken from it once it has gone far enough.
class ScrollView : public Layout {
public:
    enum class Direction { NONE, VERTICAL, HORIZONTAL, BOTH };
    enum class MoveDirection { TOP, BOTTOM, LEFT, RIGHT };
    enum class EventType {
        SCROLLED_TO_TOP, // by a drag
        SCROLLED_TO_BOTTOM,
        SCROLLED_TO_LEFT,
        SCROLLED_TO_RIGHT,
        SCROLLING, // a step of a drag
        BOUNCING_AT_TOP,
        BOUNCING_AT_BOTTOM,
        BOUNCING_AT_LEFT,
        BOUNCING_AT_RIGHT,
        CONTAINER_MOVED,
        SCROLLING_BEGAN,
        SCROLLING_ENDED,   // the drag has; the container may still be moving
        AUTO_SCROLL_ENDED, // sent before its last move
    };
    using EventCallback = std::function<void(Ref*, EventType)>;

    static ScrollView* create();
    static Ref* createInstance();
    bool init() override;

    std::string getDescription() const override;

    /// Replaces the listener.
    virtual void addEventListener(const EventCallback& callback) { _eventCallback = callback; }

    using Layout::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    Vector<Node*>& getChildren() override { return _innerContainer->getChildren(); }
    const Vector<Node*>& getChildren() const override { return _innerContainer->getChildren(); }
    std::int64_t getChildrenCount() const override { return _innerContainer->getChildrenCount(); }
    Node* getChildByTag(int tag) const override { return _innerContainer->getChildByTag(tag); }
    Node* getChildByName(const std::string& name) const override;
    void setLayoutType(Type type) override { _innerContainer->setLayoutType(type); }
    Type getLayoutType() const override { return _innerContainer->getLayoutType(); }
    void doLayout() override { _layoutDirty = false; }

    Layout* getInnerContainer() const { return _innerContainer; }
    /// The container is never smaller than the view. Its upper left corner comes into view.
    void setInnerContainerSize(const Size& size);
    const Size& getInnerContainerSize() const { return _innerContainer->getContentSize(); }
    void setInnerContainerPosition(const Vec2& position);
    const Vec2& getInnerContainerPosition() const { return _innerContainer->getPosition(); }

    /// The scroll bars are made anew, with their first settings.
    virtual void setDirection(Direction direction);
    Direction getDirection() const { return _direction; }
    /// Whether the container can be pulled past its edges, to spring back.
    void setBounceEnabled(bool enabled) { _bounceEnabled = enabled; }
    bool isBounceEnabled() const { return _bounceEnabled; }
    void setInertiaScrollEnabled(bool enabled) { _inertiaScrollEnabled = enabled; }
    bool isInertiaScrollEnabled() const { return _inertiaScrollEnabled; }
    /// A touch whose last moves took this many seconds or more is no fling.
    void setTouchTotalTimeThreshold(float seconds) { _touchTotalTimeThreshold = seconds; }
    float getTouchTotalTimeThreshold() const { return _touchTotalTimeThreshold; }

    /// Attenuated scrolling slows down towards its end. Corners and percent pairs need the direction BOTH.
    /// Percents run from 0 at the top or left to 100 at the bottom or right.
    virtual void scrollToBottom(float seconds, bool attenuated);
    virtual void scrollToTop(float seconds, bool attenuated);
    virtual void scrollToLeft(float seconds, bool attenuated);
    virtual void scrollToRight(float seconds, bool attenuated);
    virtual void scrollToTopLeft(float seconds, bool attenuated);
    virtual void scrollToTopRight(float seconds, bool attenuated);
    virtual void scrollToBottomLeft(float seconds, bool attenuated);
    virtual void scrollToBottomRight(float seconds, bool attenuated);
    virtual void scrollToPercentVertical(float percent, float seconds, bool attenuated);
    virtual void scrollToPercentHorizontal(float percent, float seconds, bool attenuated);
    virtual void scrollToPercentBothDirection(const Vec2& percent, float seconds, bool attenuated);

    virtual void jumpToBottom();
    virtual void jumpToTop();
    virtual void jumpToLeft();
    virtual void jumpToRight();
    virtual void jumpToTopLeft();
    virtual void jumpToTopRight();
    virtual void jumpToBottomLeft();
    virtual void jumpToBottomRight();
    virtual void jumpToPercentVertical(float percent);
    virtual void jumpToPercentHorizontal(float percent);
    virtual void jumpToPercentBothDirection(const Vec2& percent);

    /// 0 where there is nothing to scroll.
    float getScrolledPercentVertical() const;
    float getScrolledPercentHorizontal() const;
    Vec2 getScrolledPercentBothDirection() const;

    /// End a drag; an animated scroll; both.
    virtual void stopScroll();
    virtual void stopAutoScroll();
    virtual void stopOverallScroll();

    /// The other operations on the bars require them to be enabled.
    void setScrollBarEnabled(bool enabled);
    bool isScrollBarEnabled() const { return _scrollBarEnabled; }
    void setScrollBarPositionFromCorner(const Vec2& position);
    void setScrollBarPositionFromCornerForVertical(const Vec2& position);
    Vec2 getScrollBarPositionFromCornerForVertical() const;
    void setScrollBarPositionFromCornerForHorizontal(const Vec2& position);
    Vec2 getScrollBarPositionFromCornerForHorizontal() const;
    void setScrollBarWidth(float width);
    float getScrollBarWidth() const;
    void setScrollBarColor(const Color3B& color);
    const Color3B& getScrollBarColor() const;
    void setScrollBarOpacity(std::uint8_t opacity);
    std::uint8_t getScrollBarOpacity() const;
    void setScrollBarAutoHideEnabled(bool enabled);
    bool isScrollBarAutoHideEnabled() const;
    void setScrollBarAutoHideTime(float seconds);
    float getScrollBarAutoHideTime() const;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;
    void interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch) override;

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

protected:
    ScrollView() = default;

    void initRenderer() override;
    virtual Layout* createInnerContainer() { return Layout::create(); }
    void onSizeChanged() override;
    Widget* createCloneInstance() override;
    void copySpecialProperties(Widget* model) override;
    Widget* answerFocusQuestion(FocusDirection direction, Widget* current) override;

    virtual void initScrollBar();
    virtual void removeScrollBar();
    void updateScrollBar(const Vec2& outOfBoundary);

    /// The part of the view that the container has to cover.
    virtual Rect getBoundaries() const { return {Vec2::ZERO, _contentSize}; }
    /// The move that would bring the container back within its bounds, after it has moved by the addition.
    virtual Vec2 getHowMuchOutOfBoundary(const Vec2& addition = Vec2::ZERO);
    bool isOutOfBoundary(MoveDirection edge);
    bool isOutOfBoundary();
    Vec2 flattenVectorByDirection(const Vec2& vector) const;
    virtual void moveInnerContainer(const Vec2& delta, bool canStartBounceBack);
    /// A list places its items first.
    virtual void prepareJump() {}
    void jumpToDestination(const Vec2& destination);

    virtual void handlePressLogic(Touch* touch);
    virtual void handleMoveLogic(Touch* touch);
    virtual void handleReleaseLogic(Touch* touch);
    virtual void scrollChildren(const Vec2& delta);
    Vec2 calculateTouchMoveVelocity() const { return _touchSamples.getVelocity(_touchTotalTimeThreshold); }

    void startAutoScroll(const Vec2& delta, float seconds, bool attenuated);
    void startAutoScrollToDestination(const Vec2& destination, float seconds, bool attenuated);
    virtual void startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity);
    virtual float getAutoScrollStopEpsilon() const;
    bool isAutoScrolling() const { return _autoScroll.running; }

    void processScrollEvent(MoveDirection edge, bool bounce);
    void dispatchEvent(EventType event);

    Layout* _innerContainer = nullptr;
    Direction _direction = Direction::VERTICAL;

private:
    struct AutoScroll {
        bool running = false;
        bool attenuated = true;
        Vec2 start;
        Vec2 delta;
        float totalTime = 0;
        float elapsedTime = 0;
        bool outOfBoundary = false;
        std::optional<Vec2> brakingStart;
    };

    /// Where to scroll, in percent; an axis without a value stays.
    struct Target {
        std::optional<float> x;
        std::optional<float> y;
    };

    ScrollRoom getRoom() const;

    Vec2 findDestination(const Target& target) const;
    void scrollTo(const Target& target, float seconds, bool attenuated);
    void jumpTo(const Target& target);
    bool checkCornerIsReachable() const;

    std::optional<Vec2> calculateTouchDelta(Touch* touch) const;
    bool isTouchOfChild(const Touch* touch) const;
    void finishOwnTouch(Touch* touch);
    void processScrollingEvent();
    void processScrollingEndedEvent();

    bool startBounceBackIfNeeded();
    void startInertiaScroll(const Vec2& velocity);
    bool isNecessaryAutoScrollBrake();
    void processAutoScrolling(float dt);

    std::vector<ScrollViewBar*> getScrollBars() const;
    std::vector<ScrollViewBar*> requireScrollBars() const;
    ScrollViewBar* requireVerticalScrollBar() const;
    ScrollViewBar* requireHorizontalScrollBar() const;
    void releaseScrollBars();
    void copyScrollBars(const ScrollView& model);

    bool _pressed = false;
    unsigned int _childTouchId = 0; // object id of the last touch that a child told of
    bool _takenFromChild = false;   // that touch has become a drag
    bool _scrolling = false;        // SCROLLING_BEGAN was sent, SCROLLING_ENDED is due
    TouchSamples _touchSamples;
    float _touchTotalTimeThreshold = 0.5f;
    AutoScroll _autoScroll;
    bool _inertiaScrollEnabled = true;
    bool _bounceEnabled = false;

    bool _scrollBarEnabled = true;
    ScrollViewBar* _verticalScrollBar = nullptr;
    ScrollViewBar* _horizontalScrollBar = nullptr;

    EventCallback _eventCallback;
};

} // namespace engine::ui
