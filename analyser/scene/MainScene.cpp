/*
 * Assembles the plots, readouts, badges and popovers on entering and adapts them when the window
 * changes. onEnter attaches the scene to the menus before the plots are built, and onExit detaches
 * it before the settings are saved. visit looks for a new window size before drawing and leaves
 * the work to followWindowSize, which moves, rebuilds or dismisses what is on show. The connection
 * popover is kept between showings, whereas the acquisition popover is made anew for each.
 */
#include "analyser/scene/MainScene.h"

#include "analyser/Program.h"
#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/report/SiteEvaluationPreview.h"
#include "analyser/scene/AcquirePopover.h"
#include "analyser/scene/ConnectionPopoverLayer.h"
#include "analyser/scene/PlotStack.h"
#include "analyser/scene/ReadoutStrip.h"
#include "analyser/scene/ScalingPopoverLayer.h"
#include "analyser/state/AppState.h"
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/base/Assert.h"
#include "engine/director/Director.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/window/GLView.h"

#include <algorithm>

using engine::Rect;
using engine::Size;
using engine::Vec2;

namespace {

float getBarHeight() {
    return MenuController::getInstance()->getMenuControllerHeight(
        AppState::sharedInstance()->misc.screenType);
}

Vec2 getCentre(const Rect& rect) {
    return {rect.getMidX(), rect.getMidY()};
}

} // namespace

MainScene* MainScene::create() {
    auto* scene = new MainScene;
    return engine::finishCreate(scene, scene->init());
}

MainScene::MainScene() : _plots(std::make_unique<PlotStack>(*this)) {}

// Deleting the PlotStack needs its full type, which is known here.
MainScene::~MainScene() = default;

void MainScene::onEnter() {
    Scene::onEnter();
    s_running = this;
    _sceneStartTime = AppState::getTimestamp();
    _hardwareSeen = AppState::sharedInstance()->hasFirstHardwareConnectRecord();
    MenuController::getInstance()->setMainScene(this);
    scheduleUpdate();
    // On the first entry the readouts and popovers do not exist yet at this point, so building the
    // plots must not depend on them.
    layoutView();

    _scalingPopover = ScalingPopoverLayer::create();
    _readouts = ReadoutStrip::create(getBarHeight());
    _connectionPopover = ConnectionPopoverLayer::create();
    ENGINE_ASSERT(_scalingPopover && _readouts && _connectionPopover,
                  "the program's images or fonts are missing");
    // The scaling popover belongs to the scene from the start and is merely invisible.
    _scalingPopover->setOpacity(0);
    addChild(_scalingPopover, ORDER_SCALING_POPOVER);
    addChild(_readouts, ORDER_READOUTS);
    _demoBadge = addBadge("demo.png");
    _replayBadge = addBadge("replay.png");
    updateBadges();
}

engine::Node* MainScene::addBadge(const std::string& image) {
    constexpr std::uint8_t OPACITY = 65;
    const Rect area = getBoxAboveMenuBar();
    Node* badge = engine::ui::ImageView::create(image);
    badge->setOpacity(OPACITY);
    badge->setPosition(getCentre(area));
    // Badges are only ever shrunk: one 200 high in an area of 100 gets the scale 0.5, a lower one
    // keeps its size.
    if (badge->getContentSize().height > area.size.height)
        badge->setScale(area.size.height / badge->getContentSize().height);
    addChild(badge, ORDER_BADGE);
    return badge;
}

void MainScene::onExit() {
    MenuController::getInstance()->setMainScene(nullptr); // what is chosen in an open popover counts
    program::saveSettings();
    if (_screenShotDone)
        deleteScreenShot();
    Scene::onExit();
    unscheduleUpdate();
    // Cleared last, so that s_running still names the scene while its children leave.
    s_running = nullptr;
}

void MainScene::layoutView() {
    if (!AppState::sharedInstance()->commonSettings.spectrumMode) {
        if (_ssidTable)
            removeSSIDTable();
        removeSSIDUtilizationTable();
    }
    _plots->build(getBoxAboveMenuBar());
}

// The window's size

void MainScene::visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
                      std::uint32_t parentFlags) {
    // followWindowSize takes over the new size, so this holds once per change, and the same frame
    // is already drawn with the new layout.
    if (!_director->getOpenGLView()->getDesignResolutionSize().equals(getContentSize()))
        followWindowSize();
    Scene::visit(renderer, parentTransform, parentFlags);
}

void MainScene::followWindowSize() {
    const engine::GLView* view = _director->getOpenGLView();
    const Rect window = view->getVisibleRect();
    setContentSize(view->getDesignResolutionSize());

    // From here on the popover's position means its middle, as it does for the badges, and not its
    // lower left corner.
    _scalingPopover->setIgnoreAnchorPointForPosition(false);
    _scalingPopover->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    for (Node* node : std::initializer_list<Node*>{_demoBadge, _replayBadge, _scalingPopover})
        node->setPosition(getCentre(window));
    // The far edges are used rather than the width and height, so that the cover reaches from zero
    // across a visible part that starts further in: one from 40 with a width of 800 needs 840.
    _connectionPopover->setContentSize({window.getMaxX(), window.getMaxY()});
    if (_siteEvaluationPreview)
        _siteEvaluationPreview->setNeedsLayout();

    // The loop runs over a copy, because a dismissed alert may leave the list of children
    // meanwhile.
    for (Node* child : engine::Vector<Node*>(getChildren()))
        if (auto* alert = dynamic_cast<AlertViewLayer*>(child))
            alert->dismiss(AlertViewLayer::CANCEL_INDEX);
    rebuildMenuBar();
    if (_ssidTable) {
        removeSSIDTable();
        showSSIDTable();
    }
    if (_ssidUtilizationTable) {
        removeSSIDUtilizationTable();
        showSSIDUtilizationTable();
    }
    if (_acquirePopover) {
        // Read before the old popover goes, so that the countdown continues: with 12 seconds left,
        // the new one starts at 12.
        const float seconds = _acquirePopover->getSecondsLeft();
        hideSSIDAcquirePopover();
        showSSIDAcquirePopover(seconds);
    }
    // The plots come last, once the menu bar that they stand above has been rebuilt.
    _plots->markOutdated();
}

void MainScene::rebuildMenuBar() {
    MenuController* menus = MenuController::getInstance();
    // Read before the menus are detached. Only a bar that is fully out counts as shown; one caught
    // at 60 percent is hidden afterwards.
    const bool wasShown = menus->getMenuBar()->getPercentShown() == 100;
    menus->setMainScene(nullptr);
    menus->setMainScene(this);
    if (!wasShown)
        menus->getMenuBar()->hide(false);
}

// Readouts

void MainScene::updateLabelContent() {
    _readouts->updateTexts();
}

void MainScene::positionlabels(float hidden) {
    _readouts->layOut(hidden, MenuController::getInstance()->getMenuBar()->getFlyInOutButtonWidth());
}

// Popovers

void MainScene::showConnectionPopover(bool animated) {
    // The flag tells where the popover is heading, not what is visible. It is false as soon as a
    // fade out begins, so the popover can be called back halfway.
    if (!_connectionPopover || _connectionPopoverShown)
        return;
    // A popover called back during its fade out still has its parent and must not be added twice.
    if (!_connectionPopover->getParent())
        addChild(_connectionPopover, ORDER_CONNECTION_POPOVER);
    _connectionPopover->setOpacity(0);
    fadeConnectionPopover(true, animated);
}

void MainScene::hideConnectionPopover(bool animated) {
    if (_connectionPopoverShown)
        fadeConnectionPopover(false, animated);
}

void MainScene::fadeConnectionPopover(bool in, bool animated) {
    constexpr float SECONDS = 0.5f;
    _connectionPopoverShown = in;
    _connectionPopoverFading = true;
    // Once faded out, the popover must leave the scene, or it would go on swallowing touches
    // unseen.
    const auto finish = [this, in] {
        _connectionPopoverFading = false;
        if (!in)
            _connectionPopover->removeFromParent();
    };
    // This also drops the finish of an earlier fade. Otherwise a fade out that was overtaken could
    // still remove the popover after it had been shown again.
    _connectionPopover->stopAllActions();
    // Without animation the fade lasts 0 seconds but takes the same route, so finish runs in
    // either case.
    _connectionPopover->runAction(
        engine::Sequence::create(engine::FadeTo::create(animated ? SECONDS : 0, in ? 255 : 0),
                                 engine::CallFunc::create(finish), nullptr));
}

void MainScene::showSSIDAcquirePopover(float seconds) {
    // A popover on show keeps its own countdown, and the seconds of a second call are ignored.
    if (_acquirePopover)
        return;
    _acquirePopover = AcquirePopover::create(seconds);
    if (_acquirePopover)
        addChild(_acquirePopover, ORDER_ACQUIRE_POPOVER);
}

void MainScene::hideSSIDAcquirePopover() {
    // The member is emptied before the popover leaves, so whatever runs during the removal already
    // finds none.
    if (_acquirePopover)
        std::exchange(_acquirePopover, nullptr)->removeFromParent();
}
