/*
 * Keeps the open popovers as children of one dim layer on the main scene, above the menu bar.
 * Opening goes from showMenuOverBox() or an add method through sizeMenu() to push(), which makes
 * the background for the first popover and fades out the one that gets covered. Closing starts a
 * fade whose last action calls _hideTopMenu() or _hideAllMenus(), and only these take entries off
 * the stack. Until then a fading popover still counts as open, and its shield catches the touches
 * meant for its buttons. A main scene must be set before anything is pushed.
 */
#include "analyser/popovers/MenuController.h"

#include "analyser/menus/bar/BarMenus.h"
#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/popovers/SwallowTouches.h"
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/director/Director.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <functional>

using namespace engine;

namespace {

// The order puts the background over the bar, so an open menu dims the bar as well, and the
// popovers over both.
constexpr int BAR_Z_ORDER = 70;
constexpr int BACKGROUND_Z_ORDER = 75;
constexpr int POPOVER_Z_ORDER = 80;

constexpr float FADE_SECONDS = 0.5f;
constexpr std::uint8_t BACKGROUND_OPACITY = 217;
const Color4B BACKGROUND_COLOR(25, 25, 25, BACKGROUND_OPACITY);

constexpr float EDGE_GAP = 2; // between a popover and the sides of the window
constexpr float CONTENT_MARGIN = 5;
constexpr float COMPONENT_SPACING = 2.5f;

struct Metrics {
    float barHeight;
    float fontSize;
    float rowSpacing;
};
// One entry for each screen type. The first two share a bar of 49 points, the last two one of 75.
constexpr std::array<Metrics, 4> METRICS{{{49, 16, 5}, {49, 14, 6}, {75, 18, 8}, {75, 16, 8}}};

MiscellaneousSettingsAndInfo::ScreenType getScreenType() {
    return AppState::sharedInstance()->misc.screenType;
}

// Zero seconds still make an action, so closing without animation takes the same path through a
// callback as closing with it.
float getFadeSeconds(bool animated) {
    return animated ? FADE_SECONDS : 0;
}

// Both steps are one sequence: stopping the node's actions during the fade also drops what was to
// follow. uncover() and hideAllMenus() rely on that.
void fadeOutAndThen(Node* node, bool animated, FiniteTimeAction* then) {
    node->runAction(Sequence::create(FadeOut::create(getFadeSeconds(animated)), then, nullptr));
}

/// Also for a covered popover, which has no parent.
void close(MenuLayer* menu) {
    // Cleanup is called apart from the removal, so that it runs exactly once whether or not the
    // popover has a parent.
    menu->removeFromParentAndCleanup(false);
    menu->cleanup();
}

} // namespace

// An entry of the stack. Equality looks at the menu alone, so remove(Popover(menu)) finds the
// entry through a temporary that has no shield.
struct MenuController::Popover {
    explicit Popover(MenuLayer* menu) : menu(menu) {}
    bool operator==(const Popover& other) const { return menu == other.menu; }

    /// Only the first call counts until the popover is uncovered.
    void fadeOut(bool animated, FiniteTimeAction* then) {
        // The shield doubles as the mark of a fade under way. A second call is dropped together
        // with its action, so two quick hideTopMenu() calls close one popover.
        if (shield)
            return;
        raiseShield();
        fadeOutAndThen(menu, animated, then);
    }

    void raiseShield() {
        if (shield)
            return;
        shield = Node::create();
        // Touches beside the menu are not taken here and can still reach the background. The menu
        // is captured as a plain pointer because the shield is its own child.
        swallowTouches(shield,
                       [menu = menu.get()](Touch* touch, Event*) { return isTouchInside(menu, touch); });
        menu->addChild(shield, INT_MAX);
    }

    // Keeps a covered popover alive after RemoveSelf has taken it off the background.
    Held<MenuLayer> menu;
    /// Covers it from when it begins to fade out, for its buttons would act on a stack that has moved on.
    Node* shield = nullptr;
};

MenuController::MenuController() = default;
MenuController::~MenuController() = default;

MenuController* MenuController::getInstance() {
    static auto* const instance = new MenuController;
    return instance;
}

// The scene and its bar

void MenuController::setMainScene(Scene* scene) {
    if (scene == _mainScene)
        return;
    // At once: a scene that is leaving runs no more actions.
    _hideAllMenus();
    // The old bar must go first: addMenuBarToScene() does nothing while there is one. It also does
    // nothing for a null scene, which leaves the controller without a bar.
    removeMenuBarFromScene();
    _mainScene = scene;
    addMenuBarToScene();
}

void MenuController::addMenuBarToScene() {
    if (!_mainScene || _menuBar)
        return;
    const Director* director = Director::getInstance();
    _menuBar = MenuBar::createWithScreenType(getScreenType());
    _menuBar->setContentSize(
        Size(director->getVisibleSize().width, getMenuControllerHeight(getScreenType())));
    _menuBar->setPosition(director->getVisibleOrigin());
    _menuBar->recreateMenuBar();
    _mainScene->addChild(_menuBar, BAR_Z_ORDER);
}

void MenuController::removeMenuBarFromScene() {
    if (!_menuBar)
        return;
    _menuBar->removeFromParentAndCleanup(true);
    _menuBar = nullptr;
}

float MenuController::getMenuControllerHeight(MiscellaneousSettingsAndInfo::ScreenType) const {
    return forScreenType(METRICS).barHeight;
}

// Opening

void MenuController::showMenuOverBox(Menu menu, Rect box) {
    // _currentMenu is reset only in _hideAllMenus(), so a tap on the bar during the closing fade
    // still counts as closing and opens nothing.
    if (_currentMenu != NO_MENU) {
        hideAllMenus(true);
    } else if (MenuLayer* popover = createBarMenu(menu)) {
        _currentMenu = menu;
        addMenu(popover, box);
    }
}

void MenuController::addMenu(MenuLayer* menu, Rect rect) {
    if (!menu)
        return;
    if (!rect.equals(Rect::ZERO))
        _anchorRect = rect;
    // Comes before the placing, which needs the width that is set here.
    sizeMenu(menu);

    const Director* director = Director::getInstance();
    const float width = menu->getContentSize().width;
    const float leftmost = director->getVisibleOrigin().x + EDGE_GAP;
    // With a window 400 wide at origin 0 and a popover of 160, x runs from 2 to 238. A button
    // centred at 380 asks for 300 and gets 238, so the popover ends at 398. One too wide for the
    // window gives a rightmost below leftmost; the outer max then keeps its left side in view.
    const float rightmost = leftmost + director->getVisibleSize().width - 2 * EDGE_GAP - width;
    const float x = std::max(leftmost, std::min(_anchorRect.getMidX() - width / 2, rightmost));
    push(menu, Vec2(std::round(x), _anchorRect.getMaxY())); // half a point would cut the rims at the right
}

// Takes the point as it is, without keeping the popover inside the window, and leaves the anchor
// for later addMenu() calls alone.
void MenuController::addMenuAtPoint(MenuLayer* menu, Vec2 point) {
    if (!menu)
        return;
    sizeMenu(menu);
    push(menu, point);
}

void MenuController::sizeMenu(MenuLayer* menu) const {
    ENGINE_ASSERT(_menuBar != nullptr, "A popover needs the main scene and its bar");
    const Metrics& metrics = forScreenType(METRICS);
    menu->setFontSize(metrics.fontSize);
    menu->setContentMargin(ui::Margin(CONTENT_MARGIN, CONTENT_MARGIN, CONTENT_MARGIN, CONTENT_MARGIN));
    menu->setComponentSpacing(COMPONENT_SPACING);
    menu->setRowSpacing(metrics.rowSpacing);

    // What the bar leaves free limits the height. With 600 visible and a bar of 49, rows of 300
    // keep their height, while rows of 700 get 551 and scroll. The metrics are set above, since
    // the measured height depends on them.
    const float room = Director::getInstance()->getVisibleSize().height - _menuBar->getContentSize().height;
    const float width = menu->getRecommendedWidth(getScreenType());
    menu->setContentSize(Size(width, std::min(menu->getActualContentHeight(), std::max(0.0f, room))));
}

void MenuController::push(MenuLayer* menu, Vec2 position) {
    // The covered popover leaves the background after its fade but stays on the stack, without
    // cleanup, for uncover() to bring back. If it was already being popped, fadeOut() ignores this
    // and its own callback removes it.
    if (_menuStack.empty())
        createBackground();
    else
        _menuStack.back().fadeOut(true, RemoveSelf::create(false));

    menu->setPosition(position);
    _menuStack.emplace_back(menu);
    _backgroundLayer->addChild(menu, POPOVER_Z_ORDER);
    menu->runAction(FadeIn::create(FADE_SECONDS));
}

void MenuController::createBackground() {
    _backgroundLayer = LayerColor::create(BACKGROUND_COLOR);
    _backgroundLayer->setContentSize(_mainScene->getContentSize());
    // Starts clear, although the colour carries the final opacity, so that the FadeTo below has
    // something to raise.
    _backgroundLayer->setOpacity(0);
    // Lets hideAllMenus() fade the background alone and take the popovers along.
    _backgroundLayer->setCascadeOpacityEnabled(true);
    auto* listener =
        swallowTouches(_backgroundLayer, std::bind_front(&MenuController::backgroundTouchBegan, this));
    listener->onTouchEnded = std::bind_front(&MenuController::backgroundTouchEnded, this);
    swallowKeys(_backgroundLayer);
    _mainScene->addChild(_backgroundLayer, BACKGROUND_Z_ORDER);
    _backgroundLayer->runAction(FadeTo::create(FADE_SECONDS, BACKGROUND_OPACITY));
}

MenuLayer* MenuController::getTopMenu() const {
    return _menuStack.empty() ? nullptr : _menuStack.back().menu.get();
}

// Closing

bool MenuController::backgroundTouchBegan(Touch* touch, Event*) {
    // Also while it fades: what lies below must not change under an open menu.
    return _backgroundLayer && isTouchInside(_backgroundLayer, touch);
}

void MenuController::backgroundTouchEnded(Touch*, Event*) {
    // A tap that ends while the background itself is fading closes nothing. The fade of a single
    // popover does not count here.
    if (_backgroundLayer && _backgroundLayer->getNumberOfRunningActions() == 0)
        hideTopMenu(true);
}

void MenuController::hideTopMenu(bool animated) {
    // The last popover takes the background with it.
    if (_menuStack.size() < 2)
        return hideAllMenus(animated);
    // The menu is captured now, because another one may be on top when the fade ends.
    _menuStack.back().fadeOut(
        animated, CallFunc::create([this, menu = getTopMenu(), animated] { _hideTopMenu(menu, animated); }));
}

void MenuController::_hideTopMenu(MenuLayer* menu, bool animated) {
    close(menu);
    // Something may have been pushed meanwhile, by its delegate for one.
    const bool wasTop = menu == getTopMenu();
    // With A below B, suppose C is pushed while B fades out. B is then no longer the top, so it is
    // only removed, and A stays hidden until C goes. Removal comes after close(), since the stack
    // may be the last to hold the menu.
    _menuStack.remove(Popover(menu));
    if (wasTop && !_menuStack.empty())
        uncover(_menuStack.back(), animated);
}

void MenuController::uncover(Popover& popover, bool animated) {
    MenuLayer* menu = popover.menu;
    menu->stopAllActions(); // it may not have finished fading out
    // Clearing the shield frees the buttons and lets fadeOut() work again.
    menu->removeChild(std::exchange(popover.shield, nullptr));
    menu->setNeedContentUpdate(); // what covered it may have changed what it shows
    menu->setOpacity(0);
    // It still has its parent if its fade was stopped above before RemoveSelf ran.
    if (!menu->getParent())
        _backgroundLayer->addChild(menu);
    menu->runAction(FadeIn::create(getFadeSeconds(animated)));
}

void MenuController::hideAllMenus(bool animated) {
    if (_menuStack.empty())
        return;
    Popover& top = _menuStack.back();
    top.menu->stopAllActions(); // a pop under way would bring the next one back
    // Not fadeOut(): the top may already have its shield from a pop, and here the background does
    // the fading.
    top.raiseShield();
    fadeOutAndThen(_backgroundLayer, animated, CallFunc::create([this] { _hideAllMenus(); }));
}

// setMainScene() also calls this directly, perhaps with no popover, background or bar, so each of
// them may be missing.
void MenuController::_hideAllMenus() {
    // Top first: a popover tells the one below it that it is leaving.
    while (MenuLayer* menu = getTopMenu()) {
        close(menu);
        // Found by its menu and not taken from the end, so that an entry added during close() is
        // not dropped in its place.
        _menuStack.remove(Popover(menu));
    }
    if (_backgroundLayer)
        _backgroundLayer->removeFromParentAndCleanup(true);
    _backgroundLayer = nullptr;
    _currentMenu = NO_MENU;
    if (_menuBar)
        _menuBar->unHighlightAllButtons();
}

// Screenshots

void MenuController::hideMenuAndMenuBarTemporarily() {
    // Not by their opacity, which a fade may still be changing.
    if (_backgroundLayer)
        _backgroundLayer->setVisible(false);
    if (_menuBar)
        _menuBar->hide(false);
}

// Whatever was closed since the hiding is null by now and is passed over.
void MenuController::showTemporarilyHiddenMenuAndMenuBar() {
    if (_backgroundLayer)
        _backgroundLayer->setVisible(true);
    if (_menuBar)
        _menuBar->show(false);
}
