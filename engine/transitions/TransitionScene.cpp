#include "engine/transitions/TransitionScene.h"

#include "engine/actions/InstantActions.h"
#include "engine/base/Assert.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/grids/NodeGrid.h"
#include "engine/script/ScriptHook.h"

namespace engine {

namespace {

const auto HAND_OVER = static_cast<TimerSelector>(&TransitionScene::setNewScene);

/// A scene that draws another, which need not run for that.
Scene* stillOf(Scene* shown) {
    NodeGrid* frame = NodeGrid::create();
    frame->setTarget(shown);
    Scene* still = Scene::create();
    still->addChild(frame);
    return still;
}

} // namespace

bool TransitionScene::initWithDuration(float duration, Scene* scene) {
    ENGINE_ASSERT(scene, "Argument scene must be non-nil");
    ENGINE_ASSERT(scene != _director->getRunningScene(),
                  "Incoming scene must be different from the outgoing scene");
    if (!Scene::init())
        return false;
    _duration = duration;
    _inScene = scene;
    _outScene = chooseOutScene();
    sceneOrder();
    return true;
}

Scene* TransitionScene::chooseOutScene() const {
    Scene* running = _director->getRunningScene();
    // Another transition cannot go on within this one, for it would hand over to its own scene.
    if (const auto* other = dynamic_cast<TransitionScene*>(running))
        return stillOf(other->_inScene != _inScene ? other->_inScene : other->_outScene);
    return running ? running : Scene::create();
}

// The animation

void TransitionScene::animate(Node* node, Action* action) {
    RunningAction& animation = _animations.emplace_back();
    animation.node = node;
    animation.action = node->runAction(action);
}

FiniteTimeAction* TransitionScene::finishStep() {
    return CallFunc::create([this] { finish(); });
}

FiniteTimeAction* TransitionScene::hideOutShowInStep() {
    return CallFunc::create([this] { hideOutShowIn(); });
}

void TransitionScene::hideOutShowIn() {
    _inScene->setVisible(true);
    _outScene->setVisible(false);
}

void TransitionScene::resetScenes() {
    // One of them may still have a last step to take, which would move its scene again.
    for (const auto& [node, action] : _animations)
        node->stopAction(action);
    _animations.clear();

    for (Scene* scene : {_inScene.get(), _outScene.get()}) {
        scene->setVisible(true);
        scene->setPosition(0, 0);
        scene->setScale(1);
        scene->setRotation(0);
        scene->setAdditionalTransform(nullptr);
    }
}

void TransitionScene::finish() {
    resetScenes();
    hideOutShowIn();
    schedule(HAND_OVER, 0);
}

void TransitionScene::setNewScene(float) {
    if (_director->getNextScene()) // it would be replaced in the place of this one
        return;
    unschedule(HAND_OVER);
    _director->replaceScene(_inScene);
    resetScenes();
}

void TransitionScene::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    drawScenes(_outScene, renderer, transform, flags);
}

void TransitionScene::drawScenes(Node* outgoing, Renderer* renderer, const Mat4& transform,
                                 std::uint32_t flags) {
    if (_inSceneOnTop)
        outgoing->visit(renderer, transform, flags);
    _inScene->visit(renderer, transform, flags);
    if (!_inSceneOnTop)
        outgoing->visit(renderer, transform, flags);
}

// Life

void TransitionScene::onEnter() {
    if (isTakenByScript(this, _scriptType, NodeEvent::ENTER))
        return;
    Scene::onEnter();
    _eventDispatcher->setEnabled(false);
    _winSizeAtEnter = _director->getWinSize();

    // It is not when it was made for the purpose, or when this transition comes back from under another
    // scene.
    if (!_outScene->isRunning())
        _outScene->onEnter();
    _outScene->onExitTransitionDidStart();
    _inScene->onEnter();
}

bool TransitionScene::isHandingOver() const {
    return _director->getNextScene() == _inScene;
}

void TransitionScene::onExit() {
    if (isTakenByScript(this, _scriptType, NodeEvent::EXIT))
        return;
    Scene::onExit();
    unschedule(HAND_OVER);
    resetScenes();

    _eventDispatcher->setEnabled(true);
    // The cameras have not heard of it.
    if (!_director->getWinSize().equals(_winSizeAtEnter))
        _director->setProjection(_director->getProjection());

    // Each of these calls may change the director's next scene.
    if (_outScene->isRunning())
        _outScene->onExit();
    if (isHandingOver() && _inScene->isRunning())
        _inScene->onEnterTransitionDidFinish();
    if (!isHandingOver() && _inScene->isRunning()) {
        _inScene->onExitTransitionDidStart();
        _inScene->onExit();
    }

    if (ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine())
        script->afterTransitionExit();
}

bool TransitionScene::isStillWanted(Scene* scene) const {
    const auto* next = dynamic_cast<TransitionScene*>(_director->getNextScene());
    return scene->isRunning() || _director->isOnSceneStack(scene) || (next && next->_inScene == scene);
}

void TransitionScene::cleanup() {
    if (isTakenByScript(this, _scriptType, NodeEvent::CLEANUP))
        return;
    Scene::cleanup();
    for (Scene* scene : {_outScene.get(), _inScene.get()})
        if (!isStillWanted(scene))
            scene->cleanup();
}

} // namespace engine
