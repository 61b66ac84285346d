/*
 * Saves, loads and resets whole configurations. Loading and resetting share replaceConfig(), which
 * leaves playback, swaps the settings and clears the data under one lock, and then brings the
 * display and the data stream in line with the new settings. Saving leaves the settings as they
 * are and needs only the lock and the clearing.
 */
#include "analyser/menus/settings/SettingsMenu.h"

#include "analyser/Program.h"
#include "analyser/menus/files/HistoryMenu.h"
#include "analyser/scene/MainScene.h"

void SettingsMenu::addConfigurationRows() {
    addRow().button({"SETTINGS_CONFIG_RESET_BUTTON", resetConfig});
    int slot = 0; // that one is the program's own
    for (const char* title :
         {"SETTINGS_CONFIG_1_TITLE", "SETTINGS_CONFIG_2_TITLE", "SETTINGS_CONFIG_3_TITLE"}) {
        // Raised before the closures copy it, so the three rows get 1, 2 and 3.
        ++slot;
        const auto save = [slot] {
            saveConfig(slot);
            state().analyticsState.configSaveCount++;
        };
        const auto load = [slot] {
            loadConfig(slot);
            state().analyticsState.configLoadCount++;
        };
        addRow()
            .title(title)
            .button({"SETTINGS_CONFIG_SAVE_BUTTON", save})
            .button({"SETTINGS_CONFIG_LOAD_BUTTON", load});
    }
}

bool SettingsMenu::shouldShowConfigUI() {
    // The rows are left out only when spectrum mode and playback come together.
    return !state().commonSettings.spectrumMode || !state().misc.isPlaybackMode;
}

void SettingsMenu::saveConfig(int slot) {
    // Held over both steps, so the data cannot change between saving and clearing.
    AppState::DataLock lock;
    state().saveConfig(slot);
    state().clearAllData(false);
}

void SettingsMenu::resetConfig() {
    replaceConfig([] { state().reset(); });
}

void SettingsMenu::loadConfig(int slot) {
    replaceConfig([slot] { state().loadConfig(slot); });
}

void SettingsMenu::replaceConfig(const std::function<void()>& replace) {
    AppState& app = state();
    // Has to come first, so that the new settings are applied to the live state and not to a
    // recording.
    if (app.misc.isPlaybackMode)
        HistoryMenu::changeToLiveMode();
    // A copy, because replace() may overwrite the original that it is compared with.
    const DemoState demo = app.demoState;
    bool isOtherDemo = false;
    {
        AppState::DataLock lock;
        replace();
        // With an accessory connected the demo is not in use, so a change to its model or signal
        // does not count.
        isOtherDemo = !app.misc.isAccessoryConnected && (app.demoState.hardware != demo.hardware ||
                                                         app.demoState.signalType != demo.signalType);
        // An accessory that measures no power would be waited for without end.
        if (!isOtherDemo && !app.getAccessoryInfo().supportPower)
            app.commonSettings.spectrumMode = true;
        // Still under the lock that covered the swap, so old data are not met with new settings.
        app.clearAllData(false);
        if (app.commonSettings.spectrumMode)
            app.resetRssiLimits();
    }
    // Runs after the block has released the lock.
    app.beginLiveDisplay();
    MainScene* scene = program::getMainScene();
    // The new settings may have switched to the waterfall while the table of the former display is
    // still open.
    if (scene && scene->getSSIDTableShown() &&
        app.spectrumSettings.displayMode == SpectrumSettings::MODE_WATERFALL)
        scene->removeSSIDTable();
    app.misc.menuBarUpdateRequested = true;

    // Another model or signal has to be announced again from discovery.
    if (isOtherDemo)
        program::restartFromDiscovery();
    else
        program::sendSettingsAndScan({.clearData = true});
}
