/*
 * Builds a popover that nearly fills the window around a SelectHistoryMenuOverlay. The overlay
 * sits in a plain widget and the widget in a linear row, and each layout pass gives both the size
 * of the box above the menu bar, less an inset.
 */
#include "analyser/menus/files/SelectHistoryMenu.h"

#include "analyser/menus/files/SelectHistoryMenuOverlay.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "engine/director/Director.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/LinearLayoutParameter.h"

using namespace engine;

namespace {

// What each leaves free of the window, on both sides together
constexpr float POPOVER_INSET = 10.0f;
constexpr float OVERLAY_INSET = 20.0f;

constexpr int OVERLAY_ORDER = 5;

} // namespace

SelectHistoryMenu* SelectHistoryMenu::create(std::int64_t start, std::int64_t end) {
    auto* menu = new SelectHistoryMenu;
    return finishCreate(menu, menu->init(start, end));
}

bool SelectHistoryMenu::init(std::int64_t start, std::int64_t end) {
    _overlay = SelectHistoryMenuOverlay::create();
    if (!_overlay || !MenuLayer::init())
        return false;
    _start = start;
    _end = end;

    auto* parameter = ui::LinearLayoutParameter::create();
    parameter->setGravity(ui::LinearLayoutParameter::LinearGravity::CENTER_VERTICAL);
    _host = ui::Widget::create();
    // Lets a fade of the host reach the overlay, which would otherwise keep its own opacity.
    _host->setCascadeOpacityEnabled(true);
    _host->setLayoutParameter(parameter);
    _host->addChild(_overlay, OVERLAY_ORDER);

    ui::Layout* row = createLinearLayout();
    row->addChild(_host);
    addLayout(row);
    return true;
}

float SelectHistoryMenu::getRecommendedWidth(ScreenType) {
    return Director::getInstance()->getVisibleSize().width - POPOVER_INSET;
}

void SelectHistoryMenu::updateLayoutChildren(ui::Layout* row) {
    MenuLayer::updateLayoutChildren(row);
    // Worked out again on each pass, so that it follows the box: 800 by 600 gives 780 by 580. The
    // host needs the size for its place in the row, and the overlay because it sets out its
    // children by its own.
    const Size size = getBoxAboveMenuBar().size - Size(OVERLAY_INSET, OVERLAY_INSET);
    _host->setContentSize(size);
    _overlay->setContentSize(size);
}
