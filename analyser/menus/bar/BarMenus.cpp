/*
 * Looks up the popover class for a menu value in a constant table and creates a new object of it.
 */
#include "analyser/menus/bar/BarMenus.h"

#include "analyser/menus/files/HistoryMenu.h"
#include "analyser/menus/power/PowerMeasureMenu.h"
#include "analyser/menus/power/PowerMenu.h"
#include "analyser/menus/power/TriggerMenu.h"
#include "analyser/menus/settings/DemoMenu.h"
#include "analyser/menus/settings/SettingsMenu.h"
#include "analyser/menus/spectrum/SpectrumColorMenu.h"
#include "analyser/menus/spectrum/SpectrumCursors.h"
#include "analyser/menus/spectrum/SpectrumMeasureMenu.h"
#include "analyser/menus/spectrum/SpectrumMenu.h"

namespace {

// Gives the create functions of the different menu classes one common pointer type, so that they
// fit in one table. The instantiation also converts each result to MenuLayer*.
template <class T>
MenuLayer* create() {
    return T::create();
}

constexpr struct {
    MenuController::Menu menu;
    MenuLayer* (*create)();
} MENUS[] = {
    {MenuController::SPECTRUM_MENU, create<SpectrumMenu>},
    {MenuController::POWER_MENU, create<PowerMenu>},
    {MenuController::SPECTRUM_CURSORS_MENU, create<SpectrumCursors>},
    {MenuController::SPECTRUM_MEASURE_MENU, create<SpectrumMeasureMenu>},
    {MenuController::POWER_MEASURE_MENU, create<PowerMeasureMenu>},
    {MenuController::SPECTRUM_COLOR_MENU, create<SpectrumColorMenu>},
    {MenuController::TRIGGER_MENU, create<TriggerMenu>},
    {MenuController::DEMO_MENU, create<DemoMenu>},
    {MenuController::SETTINGS_MENU, create<SettingsMenu>},
    {MenuController::HISTORY_MENU, create<HistoryMenu>},
};

} // namespace

// Searches from the top and stops at the first match, so a second entry for the same menu would
// never be used. A value without an entry falls through to null, which the caller must expect.
MenuLayer* createBarMenu(MenuController::Menu menu) {
    for (const auto& entry : MENUS) {
        if (entry.menu == menu)
            return entry.create();
    }
    return nullptr;
}
