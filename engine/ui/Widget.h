#pragma once

#include "engine/base/Held.h"
#include "engine/base/Map.h"
#include "engine/scene/ProtectedNode.h"
#include "engine/ui/LayoutParameterProtocol.h"

namespace engine {
class Camera;
class Event;
class EventListenerTouchOneByOne;
} // namespace engine

namespace engine::ui {

class FocusNavigationController;
class LayoutComponent;

/// The base of all controls: it can be touched, focused, sized after its parent and cloned. What draws it,
/// its renderers, are protected children; they follow a new size at the next visit.
///
/// A callback may remove the widget from the scene. Whoever goes on after calling one holds the widget
/// (Held); the touch handlers, overridden or not, are held by their caller.
class Widget : public ProtectedNode, public LayoutParameterProtocol {
public:
    /// A touch that is released away from the widget counts as cancelled.
    enum class TouchEventType { BEGAN, MOVED, ENDED, CANCELLED };
    enum class BrightStyle { NONE = -1, NORMAL, HIGHLIGHTED };
    enum class SizeType { ABSOLUTE, PERCENT };
    enum class PositionType { ABSOLUTE, PERCENT };
    enum class FocusDirection { LEFT, RIGHT, UP, DOWN };
    enum class TextureResType { IMAGE_FILE, SPRITE_FRAME };

    using TouchCallback = std::function<void(Ref* sender, TouchEventType)>;
    using ClickCallback = std::function<void(Ref* sender)>;
    using GenericEventCallback = std::function<void(Ref* sender, int event)>;

    /// Under this name a node carries its LayoutComponent.
    static constexpr const char* LAYOUT_COMPONENT_NAME = "__ui_layout";

    static Widget* create();
    bool init() override;
    ~Widget() override;

    std::string getDescription() const override { return "Widget"; }
    void onEnter() override;
    void onExit() override;
    using ProtectedNode::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

    /// @name Look
    /// @{
    /// A disabled widget takes no touches, nor do the widgets in it; one that is not bright only looks so.
    virtual void setEnabled(bool enabled);
    bool isEnabled() const { return _enabled; }
    void setBright(bool bright);
    bool isBright() const { return _bright; }
    void setBrightStyle(BrightStyle style);
    void setHighlighted(bool highlighted);
    bool isHighlighted() const { return _highlighted; }
    /// @}

    /// @name Touch
    /// @{
    virtual void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _touchListener != nullptr; }
    /// Only while touch is enabled, which turns it on.
    void setSwallowTouches(bool swallow);
    bool isSwallowTouches() const;
    /// Whether the enclosing widgets are told of the touches too.
    void setPropagateTouchEvents(bool propagate) { _propagateTouchEvents = propagate; }
    bool isPropagateTouchEvents() const { return _propagateTouchEvents; }

    /// Each replaces the callback before.
    void addTouchEventListener(const TouchCallback& callback) { _touchCallback = callback; }
    void addClickEventListener(const ClickCallback& callback) { _clickCallback = callback; }
    virtual void addGenericEventListener(const GenericEventCallback& callback) {
        _genericEventCallback = callback;
    }

    /// In the world.
    const Vec2& getTouchBeganPosition() const { return _touchBeganPosition; }
    const Vec2& getTouchMovePosition() const { return _touchMovePosition; }
    const Vec2& getTouchEndPosition() const { return _touchEndPosition; }

    /// hitPoint, when given, receives the point in the widget's own space, also when it lies outside.
    virtual bool hitTest(const Vec2& point, const Camera* camera, Vec3* hitPoint) const;
    /// False when a layout around the widget clips the point away.
    bool isClippingParentContainsPoint(const Vec2& point);

    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);

    /// Tells of a touch on a widget inside this one, whose hit camera this one has meanwhile. Passes it on
    /// outwards unless overridden.
    virtual void interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch);
    void propagateTouchEvent(TouchEventType event, Widget* sender, Touch* touch);
    /// @}

    /// @name Size
    /// @{
    /// Becomes the custom size, unless it is the content size already.
    void setContentSize(const Size& size) override;
    const Size& getCustomSize() const { return _customSize; }
    /// While the custom size is ignored, the widget is as large as its renderer.
    virtual void ignoreContentAdaptWithSize(bool ignore);
    bool isIgnoreContentAdaptWithSize() const { return _ignoreSize; }
    /// For a renderer that has changed its size.
    void updateContentSizeWithTextureSize(const Size& size);
    virtual Node* getVirtualRenderer() { return this; }
    virtual Size getVirtualRendererSize() const { return _contentSize; }
    virtual const Size& getLayoutSize() { return _contentSize; }

    /// With a unified size, the renderer's never takes the place of the one that is set.
    void setUnifySizeEnabled(bool enabled) { _unifySize = enabled; }
    bool isUnifySizeEnabled() const { return _unifySize; }

    void setSizeType(SizeType type);
    SizeType getSizeType() const { return _sizeType; }
    /// Fractions of the parent's size.
    virtual void setSizePercent(const Vec2& percent);
    const Vec2& getSizePercent();
    /// @}

    /// @name Position
    /// @{
    /// All other ways to set x or y go through this one.
    void setPosition(const Vec2& position) override;
    void setPosition(float x, float y) final { setPosition(Vec2(x, y)); }
    void setPositionType(PositionType type);
    PositionType getPositionType() const { return _positionType; }
    /// Fractions of the parent's size.
    void setPositionPercent(const Vec2& percent);
    const Vec2& getPositionPercent();

    /// Turns percents into points or points into percents, whichever the types ask for.
    void updateSizeAndPosition();
    void updateSizeAndPosition(const Size& parentSize);

    /// Of the anchor point.
    Vec2 getWorldPosition() const { return convertToWorldSpace(_anchorPointInPoints); }
    float getLeftBoundary() const { return getBoundingBox().getMinX(); }
    float getBottomBoundary() const { return getBoundingBox().getMinY(); }
    float getRightBoundary() const { return getBoundingBox().getMaxX(); }
    float getTopBoundary() const { return getBoundingBox().getMaxY(); }
    /// @}

    /// @name Flips and scale
    /// A flip negates the node's scale; the scale that is set and read here does not show it.
    /// @{
    virtual void setFlippedX(bool flippedX);
    virtual bool isFlippedX() const { return _flippedX; }
    virtual void setFlippedY(bool flippedY);
    virtual bool isFlippedY() const { return _flippedY; }
    void setScaleX(float scaleX) override { Node::setScaleX(_flippedX ? -scaleX : scaleX); }
    float getScaleX() const override { return _flippedX ? -_scaleX : _scaleX; }
    void setScaleY(float scaleY) override { Node::setScaleY(_flippedY ? -scaleY : scaleY); }
    float getScaleY() const override { return _flippedY ? -_scaleY : _scaleY; }
    void setScale(float scale) override;
    void setScale(float scaleX, float scaleY) override;
    float getScale() const override;
    /// @}

    /// @name Layout
    /// @{
    /// One of each type is kept; the one set last counts. Null is ignored.
    void setLayoutParameter(LayoutParameter* parameter);
    LayoutParameter* getLayoutParameter() const override {
        return _layoutParameters.at(_layoutParameterType);
    }
    /// Leaves the percents to the layout component.
    void setLayoutComponentEnabled(bool enabled) { _usingLayoutComponent = enabled; }
    bool isLayoutComponentEnabled() const { return _usingLayoutComponent; }
    LayoutComponent* getOrCreateLayoutComponent();
    /// @}

    /// @name Focus
    /// @{
    static Widget* getCurrentFocusedWidget() { return s_focusedWidget; }
    /// Lets the keys of a directional pad move the focus.
    static void enableDpadNavigation(bool enable);

    void setFocused(bool focused);
    bool isFocused() const { return _focused; }
    void setFocusEnabled(bool enabled) { _focusEnabled = enabled; }
    bool isFocusEnabled() const { return _focusEnabled; }
    void requestFocus();
    /// Moves the focus and returns the widget that has it then.
    virtual Widget* findNextFocusedWidget(FocusDirection direction, Widget* current);
    void dispatchFocusEvent(Widget* losing, Widget* gaining);
    void onFocusChange(Widget* losing, Widget* gaining);

    /// Called on both widgets of a change; onFocusChange at first.
    std::function<void(Widget* losing, Widget* gaining)> focusChangedCallback;
    /// Decides where the focus goes from this widget, unless it returns null.
    std::function<Widget*(FocusDirection)> nextFocusedWidgetCallback;
    /// @}

    /// Autoreleased. Of the children, only widgets are cloned with it.
    Widget* clone();

    /// Null when the parent is no widget.
    Widget* getWidgetParent() { return dynamic_cast<Widget*>(_parent); }
    static Widget* getAncestorWidget(Node* node);
    static bool isAncestorsVisible(const Node* node);
    bool isAncestorsEnabled();

    /// @name Kept for whoever uses the widget
    /// @{
    void setActionTag(int tag) { _actionTag = tag; }
    int getActionTag() const { return _actionTag; }
    void setCallbackType(const std::string& type) { _callbackType = type; }
    const std::string& getCallbackType() const { return _callbackType; }
    void setCallbackName(const std::string& name) { _callbackName = name; }
    const std::string& getCallbackName() const { return _callbackName; }
    /// @}

    /// Lets colour and opacity reach renderers that were loaded anew.
    void updateChildrenDisplayedRGBA();

protected:
    Widget();

    /// Makes the renderers; the first thing that init does.
    virtual void initRenderer() {}
    /// Fits the renderers to the widget; called before every visit.
    virtual void adaptRenderers() {}
    virtual void onSizeChanged();
    /// A widget that keeps its own size, but was given none, takes that of its first image.
    void adoptAsCustomSize(const Size& imageSize);

    virtual void onPressStateChangedToNormal() {}
    virtual void onPressStateChangedToPressed() {}
    virtual void onPressStateChangedToDisabled() {}

    /// A touch has ended over the widget; or elsewhere, or was cancelled.
    virtual void releaseUpEvent();
    virtual void cancelUpEvent();
    /// Calls the generic event callback, if there is one.
    void sendGenericEvent(int event);

    virtual Widget* createCloneInstance() { return create(); }
    void copyProperties(Widget* model);
    virtual void copySpecialProperties(Widget* /*model*/) {}
    virtual void copyClonedWidgetChildren(Widget* model);

    bool _usingLayoutComponent = false;
    bool _unifySize = false;
    bool _enabled = true;
    bool _bright = true;
    bool _highlighted = false;
    bool _ignoreSize = false;
    bool _propagateTouchEvents = true;
    BrightStyle _brightStyle = BrightStyle::NONE;
    SizeType _sizeType = SizeType::ABSOLUTE;
    PositionType _positionType = PositionType::ABSOLUTE;
    int _actionTag = 0;
    Size _customSize;
    Vec2 _sizePercent;
    Vec2 _positionPercent;

    bool _hit = false;       // by the touch that began last
    Held<Touch> _touch;      // that touch, until it ends
    Held<Camera> _hitCamera; // that it came through
    EventListenerTouchOneByOne* _touchListener = nullptr;
    Vec2 _touchBeganPosition;
    Vec2 _touchMovePosition;
    Vec2 _touchEndPosition;

    bool _flippedX = false;
    bool _flippedY = false;
    Map<int, LayoutParameter*> _layoutParameters; // by their type
    int _layoutParameterType = 0;
    bool _focused = false;
    bool _focusEnabled = true;

    TouchCallback _touchCallback;
    ClickCallback _clickCallback;
    GenericEventCallback _genericEventCallback;
    std::string _callbackType;
    std::string _callbackName;

private:
    void cleanupWidget();
    void removeTouchListener();
    void loseTouch();
    void forgetFocus();
    void offerToParent(TouchEventType event, Touch* touch);
    void sendTouchEvent(TouchEventType event);
    /// Sets the size, or the renderer's while the custom size is ignored.
    void applySize(Size size);

    static Widget* s_focusedWidget;
    static FocusNavigationController* s_focusNavigationController; // owned
};

} // namespace engine::ui
