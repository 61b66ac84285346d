#pragma once

#include "analyser/state/MiscellaneousSettingsAndInfo.h"
#include "engine/base/Held.h"
#include "engine/math/Rect.h"
#include "engine/math/Vec2.h"

#include <list>

namespace engine {
class Event;
class LayerColor;
class Scene;
class Touch;
} // namespace engine

class MenuBar;
class MenuLayer;

/// Puts the menu bar and the popovers on the main scene. Popovers form a stack over a dim background: only
/// the top one is on show, and a tap beside it closes it. Main thread only.
class MenuController {
public:
    /// The menus that the bar opens.
    enum Menu : int {
        SPECTRUM_MENU,
        POWER_MENU,
        SPECTRUM_CURSORS_MENU,
        SPECTRUM_MEASURE_MENU,
        POWER_MEASURE_MENU,
        SPECTRUM_COLOR_MENU,
        RESERVED_MENU,
        TRIGGER_MENU,
        DEMO_MENU,
        SETTINGS_MENU,
        HISTORY_MENU,
        NO_MENU
    };

    /// Made on first use and never deleted.
    static MenuController* getInstance();

    /// Closes all popovers at once, takes the bar off the scene held so far and builds a new one on this
    /// scene, which may be null.
    void setMainScene(engine::Scene* scene);
    engine::Scene* getMainScene() const { return _mainScene; }
    /// Null without a scene.
    MenuBar* getMenuBar() const { return _menuBar; }
    void addMenuBarToScene();
    void removeMenuBarFromScene();
    /// The height of the bar.
    float getMenuControllerHeight(MiscellaneousSettingsAndInfo::ScreenType screenType) const;

    /// Opens a menu over a button of the bar; while one is open, closes everything instead.
    void showMenuOverBox(Menu menu, engine::Rect box);
    /// Pushes a popover that stands on the rectangle; on the last one used, for Rect::ZERO.
    void addMenu(MenuLayer* menu, engine::Rect rect);
    void addMenuAtPoint(MenuLayer* menu, engine::Vec2 point);
    /// Even without animation a popover leaves in the next frame, not within the call.
    void hideTopMenu(bool animated);
    void hideAllMenus(bool animated);
    /// The popover on show, or null.
    MenuLayer* getTopMenu() const;

    /// Around a screenshot.
    void hideMenuAndMenuBarTemporarily();
    void showTemporarilyHiddenMenuAndMenuBar();

    bool backgroundTouchBegan(engine::Touch* touch, engine::Event* event);
    void backgroundTouchEnded(engine::Touch* touch, engine::Event* event);

private:
    struct Popover;

    MenuController();
    ~MenuController();

    void createBackground();
    void sizeMenu(MenuLayer* menu) const;
    void push(MenuLayer* menu, engine::Vec2 position);
    void uncover(Popover& popover, bool animated);
    void _hideTopMenu(MenuLayer* menu, bool animated);
    void _hideAllMenus();

    std::list<Popover> _menuStack; // bottom first
    engine::Held<engine::Scene> _mainScene;
    engine::Held<engine::LayerColor> _backgroundLayer; // while popovers are open
    engine::Held<MenuBar> _menuBar;
    Menu _currentMenu = NO_MENU;
    engine::Rect _anchorRect;
};
