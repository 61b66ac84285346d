#pragma once

#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/LanguageManager.h"
#include "engine/director/Scheduler.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/Layout.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/Touches.h"

#include <gtest/gtest.h>

#include <functional>

/// A menu whose rows hold one button each.
class ButtonMenu : public MenuLayer {
public:
    explicit ButtonMenu(int rows = 1) {
        init();
        autorelease();
        for (int index = 0; index < rows; ++index) {
            buttons.push_back(createButton("Button", getFontSize()));
            onRelease(buttons.back(), [this, index] { pressed(index); });
            engine::ui::Layout* row = createLinearLayout();
            row->addChild(buttons.back());
            addLayout(row);
        }
    }

    std::vector<engine::ui::Button*> buttons;
    std::function<void(int)> pressed = [](int) {};
};

/// A window of 960 x 640 points with the bar, over a plot that counts the touches that reach it.
class PopoverStage : public testing::Test {
protected:
    PopoverStage() {
        LanguageManager::getInstance()->load();
        auto* plot = engine::Layer::create();
        swallowTouches(plot, [this](engine::Touch*, engine::Event*) { return ++plotTouches > 0; });
        window.scene->addChild(plot);
        menus.setMainScene(window.scene);
        window.frame();
    }
    ~PopoverStage() override { menus.setMainScene(nullptr); }

    /// Long enough, by default, for one popover to fade out and another to fade in. Only the first and the
    /// last moment are drawn.
    void pass(float seconds = 1.25f) {
        constexpr float STEP = 1.0f / 60;
        window.frame(STEP);
        for (; seconds > 0; seconds -= STEP)
            engine::Director::getInstance()->getScheduler()->update(STEP);
        window.frame(STEP);
    }

    template <class Menu>
    Menu* open(Menu* menu) {
        menus.addMenu(menu, BOX);
        pass();
        return menu;
    }

    void tapBackground() {
        engine::touches::click(BESIDE);
        pass();
    }

    const engine::Rect BOX{435, 0, 90, 75};
    const engine::Vec2 BESIDE{20, 400};

    PlotWindow window{960, 640};
    MenuController& menus = *MenuController::getInstance();
    int plotTouches = 0;
};
