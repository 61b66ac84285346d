#pragma once

#include "engine/actions/Action.h"
#include "engine/base/Held.h"
#include "engine/scene/Scene.h"

#include <list>

namespace engine {

/// A scene that shows the change from the running scene to another, and then hands the director over to that
/// one. It holds, draws, enters and leaves the two itself; they are not its children. No events are
/// dispatched while it runs. When the director turns to a third scene meanwhile, it puts both back and leaves
/// both.
///
/// A subclass starts its animation in onEnter, after the base version, and ends it with finish.
class TransitionScene : public Scene {
public:
    enum Orientation : std::int32_t { FIRST_SIDE_OVER, SECOND_SIDE_OVER };

    static TransitionScene* create(float duration, Scene* scene) {
        return createWithDuration<TransitionScene>(duration, scene);
    }
    bool initWithDuration(float duration, Scene* scene);

    /// Ends the animation; the incoming scene takes over in the next frame.
    void finish();
    void hideOutShowIn();
    void setNewScene(float dt);

    bool takesOverFrom(const Scene* previous) const override { return previous == _outScene; }
    void onEnter() override;
    void onExit() override;
    void cleanup() override;
    using Scene::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;

protected:
    /// What create() does in every transition.
    template <class T, class... Parameters>
    static T* createWithDuration(float duration, Scene* scene, const Parameters&... parameters) {
        auto* transition = new T;
        return finishCreate(transition, transition->initWithDuration(duration, scene, parameters...));
    }

    /// Settles which scene is drawn over the other.
    virtual void sceneOrder() { _inSceneOnTop = true; }
    /// Draws the incoming scene and the node that shows the outgoing one, in that order or the other.
    void drawScenes(Node* outgoing, Renderer* renderer, const Mat4& transform, std::uint32_t flags);

    /// Runs an action for no longer than the transition lasts.
    void animate(Node* node, Action* action);
    FiniteTimeAction* finishStep();
    FiniteTimeAction* hideOutShowInStep();

    Held<Scene> _inScene;
    Held<Scene> _outScene;
    float _duration = 0;
    bool _inSceneOnTop = false;

private:
    struct RunningAction {
        Held<Node> node;
        Held<Action> action;
    };

    Scene* chooseOutScene() const;
    void resetScenes();
    bool isHandingOver() const;
    bool isStillWanted(Scene* scene) const;

    std::list<RunningAction> _animations;
    Size _winSizeAtEnter;
};

/// One of a family of transitions that differ only in what their constructor is given.
template <class Family, auto... TRAITS>
class TransitionVariant : public Family {
public:
    template <class... Parameters>
    static TransitionVariant* create(float duration, Scene* scene, const Parameters&... parameters) {
        return Family::template createWithDuration<TransitionVariant>(duration, scene, parameters...);
    }
    TransitionVariant() : Family(TRAITS...) {}
};

} // namespace engine
