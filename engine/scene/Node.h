#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Vector.h"
#include "engine/director/TimerTargetSelector.h"
#include "engine/math/Color.h"
#include "engine/math/Mat4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/math/Size.h"
#include "engine/math/Vec2.h"
#include "engine/math/Vec3.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace engine {

class Action;
class ActionManager;
class AffineTransform;
class Component;
class ComponentContainer;
class Director;
class EventDispatcher;
class PhysicsBody;
class Renderer;
class Scene;
class Scheduler;
class Touch;

namespace backend {
class ProgramState;
}

/// Anything that stands in a scene: it has a place in its parent, children of its own, a colour, and it can
/// draw. Lengths are in points, angles in degrees, clockwise. An override of a lifecycle callback (onEnter,
/// onExit, the two between them, cleanup) calls the base version.
class Node : public Ref {
public:
    static constexpr int INVALID_TAG = -1;

    /// What a parent tells its children while they are visited.
    static constexpr std::uint32_t FLAGS_TRANSFORM_DIRTY = 1;
    static constexpr std::uint32_t FLAGS_CONTENT_SIZE_DIRTY = 2;
    static constexpr std::uint32_t FLAGS_RENDER_AS_3D = 8;

    static Node* create();
    virtual bool init();
    ~Node() override;

    /// The number of nodes that are running.
    static int getAttachedNodeCount() { return __attachedNodeCount; }

    virtual std::string getDescription() const;

    /// Siblings are drawn in this order, those below 0 before their parent; equal ones in the order they
    /// came.
    virtual void setLocalZOrder(int localZOrder);
    /// Stores the order and leaves the parent's list as it is.
    virtual void _setLocalZOrder(int localZOrder) { _localZOrder = localZOrder; }
    virtual int getLocalZOrder() const { return _localZOrder; }
    /// Draws this node, without its children, before (below 0) or after (above 0) all that has order 0.
    virtual void setGlobalZOrder(float globalZOrder);
    virtual float getGlobalZOrder() const { return _globalZOrder; }

    virtual void setScaleX(float scaleX);
    virtual float getScaleX() const { return _scaleX; }
    virtual void setScaleY(float scaleY);
    virtual float getScaleY() const { return _scaleY; }
    virtual void setScaleZ(float scaleZ);
    virtual float getScaleZ() const { return _scaleZ; }
    virtual void setScale(float scale);
    virtual float getScale() const;
    virtual void setScale(float scaleX, float scaleY);

    virtual void setPosition(const Vec2& position);
    /// A fraction of the parent's content size, turned into points at the next visit.
    virtual void setPositionNormalized(const Vec2& position);
    virtual void setNormalizedPosition(const Vec2& position);
    virtual const Vec2& getPosition() const { return _position; }
    virtual const Vec2& getPositionNormalized() const { return _normalizedPosition; }
    virtual const Vec2& getNormalizedPosition() const;
    virtual void setPosition(float x, float y);
    virtual void getPosition(float* x, float* y) const;
    virtual void setPositionX(float x);
    virtual float getPositionX() const { return _position.x; }
    virtual void setPositionY(float y);
    virtual float getPositionY() const { return _position.y; }
    virtual void setPosition3D(const Vec3& position);
    virtual Vec3 getPosition3D() const;
    virtual void setPositionZ(float positionZ);
    virtual float getPositionZ() const { return _positionZ; }

    virtual void setSkewX(float skewX);
    virtual float getSkewX() const { return _skewX; }
    virtual void setSkewY(float skewY);
    virtual float getSkewY() const { return _skewY; }

    /// The point of the node that stands on its position and that it turns about, as a fraction of its size.
    virtual void setAnchorPoint(const Vec2& anchorPoint);
    virtual const Vec2& getAnchorPoint() const { return _anchorPoint; }
    virtual const Vec2& getAnchorPointInPoints() const { return _anchorPointInPoints; }

    virtual void setContentSize(const Size& contentSize);
    virtual const Size& getContentSize() const { return _contentSize; }

    virtual void setVisible(bool visible);
    virtual bool isVisible() const { return _visible; }

    virtual void setRotation(float rotation);
    virtual float getRotation() const;
    virtual void setRotation3D(const Vec3& rotation);
    virtual Vec3 getRotation3D() const;
    virtual void setRotationQuat(const Quaternion& quat);
    virtual Quaternion getRotationQuat() const { return _rotationQuat; }
    virtual void setRotationSkewX(float rotationX);
    virtual float getRotationSkewX() const { return _rotationZ_X; }
    virtual void setRotationSkewY(float rotationY);
    virtual float getRotationSkewY() const { return _rotationZ_Y; }

    /// The lower left corner stands on the position; the node still turns about its anchor point.
    virtual void setIgnoreAnchorPointForPosition(bool ignore);
    virtual bool isIgnoreAnchorPointForPosition() const { return _ignoreAnchorPoint; }

    /// The child has no parent yet. What is not given stays as the child has it.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int localZOrder);
    virtual void addChild(Node* child, int localZOrder, int tag);
    virtual void addChild(Node* child, int localZOrder, const std::string& name);

    virtual Node* getChildByTag(int tag) const;
    virtual Node* getChildByName(const std::string& name) const;
    /// Calls back for every node whose path matches, until the callback returns true. A path is made of
    /// regular expressions for whole names, parted by "/"; "//" in front searches every depth; "/.." behind
    /// searches below every child whose name is made of letters and digits.
    virtual void enumerateChildren(const std::string& name, const std::function<bool(Node*)>& callback) const;

    virtual Vector<Node*>& getChildren() { return _children; }
    virtual const Vector<Node*>& getChildren() const { return _children; }
    virtual std::int64_t getChildrenCount() const { return _children.size(); }

    virtual void setParent(Node* parent);
    virtual Node* getParent() { return _parent; }
    virtual const Node* getParent() const { return _parent; }

    /// Cleaning up ends the actions and timers of all that is removed; otherwise they pause.
    virtual void removeFromParent();
    virtual void removeFromParentAndCleanup(bool cleanup);
    virtual void removeChild(Node* child, bool cleanup = true);
    virtual void removeChildByTag(int tag, bool cleanup);
    virtual void removeChildByName(const std::string& name, bool cleanup);
    virtual void removeAllChildren();
    virtual void removeAllChildrenWithCleanup(bool cleanup);

    virtual void reorderChild(Node* child, int localZOrder);
    virtual void sortAllChildren();
    /// Puts the node behind all its siblings of the same local Z order.
    void updateOrderOfArrival() { _orderOfArrival = ++s_globalOrderOfArrival; }
    template <class T>
    static void sortNodes(Vector<T*>& nodes) {
        std::sort(nodes.begin(), nodes.end(),
                  [](const T* a, const T* b) { return a->sortKey() < b->sortKey(); });
    }

    virtual int getTag() const { return _tag; }
    virtual void setTag(int tag) { _tag = tag; }
    virtual const std::string& getName() const { return _name; }
    virtual void setName(const std::string& name);

    virtual void* getUserData() { return _userData; }
    virtual const void* getUserData() const { return _userData; }
    virtual void setUserData(void* userData) { _userData = userData; }
    virtual Ref* getUserObject() { return _userObject; }
    virtual const Ref* getUserObject() const { return _userObject; }
    virtual void setUserObject(Ref* userObject);

    /// True between onEnter and onExit, that is, while the node is part of the running scene.
    virtual bool isRunning() const { return _running; }

    virtual void onEnter();
    virtual void onEnterTransitionDidFinish();
    virtual void onExit();
    virtual void onExitTransitionDidStart();
    /// Ends the actions and timers of the node and of everything below it.
    virtual void cleanup();

    /// Functions that the four callbacks above run before anything else.
    void setOnEnterCallback(std::function<void()> callback);
    void setOnExitCallback(std::function<void()> callback);
    void setOnEnterTransitionDidFinishCallback(std::function<void()> callback);
    void setOnExitTransitionDidStartCallback(std::function<void()> callback);

    /// Queues the node's render commands; they run when the renderer does.
    virtual void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags);
    virtual void draw();
    /// Draws the node and everything below it, in order.
    virtual void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags);
    virtual void visit();

    /// The scene that the node stands in, if there is one. A scene stands in none.
    virtual Scene* getScene() const;
    /// The content rectangle as the parent sees it.
    virtual Rect getBoundingBox() const;

    virtual void setEventDispatcher(EventDispatcher* dispatcher);
    virtual EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }
    virtual void setActionManager(ActionManager* actionManager);
    virtual ActionManager* getActionManager() { return _actionManager; }
    virtual const ActionManager* getActionManager() const { return _actionManager; }

    /// Actions, timers and updates of a node that is not running wait until it enters.
    virtual Action* runAction(Action* action);
    void stopAllActions();
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    void stopAllActionsByTag(int tag);
    void stopActionsByFlags(unsigned int flags);
    Action* getActionByTag(int tag);
    std::int64_t getNumberOfRunningActions() const;
    std::int64_t getNumberOfRunningActionsByTag(int tag) const;

    virtual void setScheduler(Scheduler* scheduler);
    virtual Scheduler* getScheduler() { return _scheduler; }
    virtual const Scheduler* getScheduler() const { return _scheduler; }

    /// Calls update() every frame.
    void scheduleUpdate();
    void scheduleUpdateWithPriority(int priority);
    void unscheduleUpdate();

    /// Calls a member function or a named callback every interval seconds (every frame for 0), repeat times
    /// after the first, beginning after the delay. Without these numbers: every frame, for ever, at once.
    void schedule(TimerSelector selector);
    void schedule(TimerSelector selector, float interval);
    void schedule(TimerSelector selector, float interval, unsigned int repeat, float delay);
    void scheduleOnce(TimerSelector selector, float delay);
    void schedule(const std::function<void(float)>& callback, const std::string& key);
    void schedule(const std::function<void(float)>& callback, float interval, const std::string& key);
    void schedule(const std::function<void(float)>& callback, float interval, unsigned int repeat,
                  float delay, const std::string& key);
    void scheduleOnce(const std::function<void(float)>& callback, float delay, const std::string& key);
    void unschedule(TimerSelector selector);
    void unschedule(const std::string& key);
    void unscheduleAllCallbacks();
    bool isScheduled(TimerSelector selector) const;
    bool isScheduled(const std::string& key) const;

    /// Stops and continues the node's own actions, timers, updates and event listeners.
    virtual void resume();
    virtual void pause();
    virtual void update(float dt);

    /// Lets nodes that keep their vertices in a batch bring them up to date.
    virtual void updateTransform();

    /// Node to parent; to an ancestor; to the world; and back. The results by reference are cached.
    virtual const Mat4& getNodeToParentTransform() const;
    virtual AffineTransform getNodeToParentAffineTransform() const;
    virtual Mat4 getNodeToParentTransform(Node* ancestor) const;
    virtual AffineTransform getNodeToParentAffineTransform(Node* ancestor) const;
    /// Holds until the position, scale or the like changes.
    virtual void setNodeToParentTransform(const Mat4& transform);
    virtual const Mat4& getParentToNodeTransform() const;
    virtual AffineTransform getParentToNodeAffineTransform() const;
    virtual Mat4 getNodeToWorldTransform() const;
    virtual AffineTransform getNodeToWorldAffineTransform() const;
    virtual Mat4 getWorldToNodeTransform() const;
    virtual AffineTransform getWorldToNodeAffineTransform() const;

    /// Applied before the node's own transform, whatever that becomes; null takes it away.
    void setAdditionalTransform(const Mat4* additionalTransform);
    void setAdditionalTransform(const Mat4& additionalTransform);
    void setAdditionalTransform(const AffineTransform& additionalTransform);

    /// AR: measured from the anchor point.
    Vec2 convertToNodeSpace(const Vec2& worldPoint) const;
    Vec2 convertToWorldSpace(const Vec2& nodePoint) const;
    Vec2 convertToNodeSpaceAR(const Vec2& worldPoint) const;
    Vec2 convertToWorldSpaceAR(const Vec2& nodePoint) const;
    /// From the upper left corner of the window, y downwards.
    Vec2 convertToWindowSpace(const Vec2& nodePoint) const;
    Vec2 convertTouchToNodeSpace(Touch* touch) const;
    Vec2 convertTouchToNodeSpaceAR(Touch* touch) const;

    Component* getComponent(const std::string& name) const;
    virtual bool addComponent(Component* component);
    virtual bool removeComponent(const std::string& name);
    virtual bool removeComponent(Component* component);
    virtual void removeAllComponents();

    /// The displayed values are what the node is drawn with: its own, scaled by the parent's where that
    /// cascades.
    virtual std::uint8_t getOpacity() const { return _realOpacity; }
    virtual std::uint8_t getDisplayedOpacity() const { return _displayedOpacity; }
    virtual void setOpacity(std::uint8_t opacity);
    virtual void updateDisplayedOpacity(std::uint8_t parentOpacity);
    virtual bool isCascadeOpacityEnabled() const { return _cascadeOpacityEnabled; }
    virtual void setCascadeOpacityEnabled(bool cascadeOpacityEnabled);

    virtual const Color3B& getColor() const { return _realColor; }
    virtual const Color3B& getDisplayedColor() const { return _displayedColor; }
    virtual void setColor(const Color3B& color);
    virtual void updateDisplayedColor(const Color3B& parentColor);
    virtual bool isCascadeColorEnabled() const { return _cascadeColorEnabled; }
    virtual void setCascadeColorEnabled(bool cascadeColorEnabled);

    /// Whether the colour is multiplied by the opacity; only some drawing nodes know the difference.
    virtual void setOpacityModifyRGB(bool) {}
    virtual bool isOpacityModifyRGB() const { return false; }

    /// Only cameras whose flag is in the mask see the node.
    virtual void setCameraMask(unsigned short mask, bool applyChildren);
    unsigned short getCameraMask() const { return _cameraMask; }
    bool isVisitableByVisitingCamera() const;

    virtual void setProgramState(backend::ProgramState* programState);
    virtual backend::ProgramState* getProgramState() const { return _programState; }

    PhysicsBody* getPhysicsBody() const { return _physicsBody; }

protected:
    Node();

    virtual void updateCascadeOpacity();
    virtual void disableCascadeOpacity();
    virtual void updateCascadeColor();
    virtual void disableCascadeColor();
    /// Drawing nodes bring the colours of their vertices in step with the displayed colour and opacity.
    virtual void updateColor() {}

    /// What all lists of children have in common.
    void checkNewChild(const Node* child) const;
    void childAdded(Node* child);
    void detachChild(Vector<Node*>& children, Node* child, bool cleanup);
    void detachAllChildren(Vector<Node*>& children, bool cleanup);
    /// Calls each child, which may change the list meanwhile.
    void callAll(const Vector<Node*>& children, void (Node::*callback)());
    /// Has the children enter or exit, as this node does.
    void takeAlong(const Vector<Node*>& children) { callAll(children, &Node::follow); }

    /// The part of a visit that draws: the node itself, between the children behind it and those in front.
    virtual void visitContent(Renderer* renderer, std::uint32_t flags);
    /// Brings the model-view matrix up to date and returns the flags for the children.
    std::uint32_t processParentFlags(const Mat4& parentTransform, std::uint32_t parentFlags);
    Mat4 transform(const Mat4& parentTransform) const;
    virtual void markTransformChanged();

    float _rotationX = 0;
    float _rotationY = 0;
    float _rotationZ_X = 0;
    float _rotationZ_Y = 0;
    Quaternion _rotationQuat;
    float _scaleX = 1;
    float _scaleY = 1;
    float _scaleZ = 1;
    Vec2 _position;
    float _positionZ = 0;
    Vec2 _normalizedPosition;
    bool _usingNormalizedPosition = false;
    bool _normalizedPositionDirty = false;
    float _skewX = 0;
    float _skewY = 0;
    Vec2 _anchorPointInPoints;
    Vec2 _anchorPoint;
    Size _contentSize;
    bool _contentSizeDirty = true;

    Mat4 _modelViewTransform;
    mutable Mat4 _transform; // to the parent
    mutable bool _transformDirty = true;
    mutable Mat4 _inverse; // from the parent
    mutable bool _inverseDirty = true;
    struct AdditionalTransform {
        Mat4 additional;
        Mat4 own; // the node's transform without the additional one
    };
    std::unique_ptr<AdditionalTransform> _additionalTransform;
    bool _transformUpdated = true; // since the last visit

    std::uint32_t _orderOfArrival = 0;
    int _localZOrder = 0;
    float _globalZOrder = 0;

    Vector<Node*> _children;
    Node* _parent = nullptr;
    Director* _director;
    int _tag = INVALID_TAG;
    std::string _name;
    std::size_t _nameHash = 0;
    void* _userData = nullptr;
    Ref* _userObject = nullptr;

    Scheduler* _scheduler;
    ActionManager* _actionManager;
    EventDispatcher* _eventDispatcher;

    bool _running = false;
    bool _visible = true;
    bool _ignoreAnchorPoint = false;
    bool _reorderDirty = false;
    bool _transitionFinished = false;
    int _scriptType = 0;
    std::unique_ptr<ComponentContainer> _componentContainer;

    std::uint8_t _displayedOpacity = 255;
    std::uint8_t _realOpacity = 255;
    Color3B _displayedColor = Color3B::WHITE;
    Color3B _realColor = Color3B::WHITE;
    bool _cascadeColorEnabled = false;
    bool _cascadeOpacityEnabled = false;
    unsigned short _cameraMask = 1;

    std::function<void()> _onEnterCallback;
    std::function<void()> _onExitCallback;
    std::function<void()> _onEnterTransitionDidFinishCallback;
    std::function<void()> _onExitTransitionDidStartCallback;

    backend::ProgramState* _programState = nullptr;
    PhysicsBody* _physicsBody = nullptr;

private:
    void cascadeToNewChild(Node* child);

    friend class PhysicsBody; // sets itself as the body of its owner

    void insertChild(Node* child, int localZOrder);
    void dismissChild(Node* child, bool cleanup);
    void follow();

    template <class T>
    bool change(T& field, const T& value);
    void setRotationAngles(float x, float y, float zOfX, float zOfY);
    void updateRotationQuat();
    void updateRotation3D();
    Mat4 composeTransform() const;

    std::int64_t sortKey() const { return std::int64_t{_localZOrder} << 32 | _orderOfArrival; }

    const Node* _host = nullptr; // the running parent under which the node has entered
    bool _entering = false;      // its children are being told to enter
    bool _following = false;     // it is being told to enter or exit
    bool _leaving = false;       // its parent is removing it

    static std::uint32_t s_globalOrderOfArrival;
    static int __attachedNodeCount;
};

/// The value limited to the range between the two bounds, in whichever order they come.
inline float clampf(float value, float min, float max) {
    return min <= max ? std::clamp(value, min, max) : std::clamp(value, max, min);
}

} // namespace engine
