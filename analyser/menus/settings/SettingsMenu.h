/*
 * Declares the settings menu together with static access to the settings behind it, so other code
 * can read or change them without a menu. The static setters only store. Where a button or text
 * shows the value, the matching update method has to be called on the open menu afterwards.
 */
#pragma once

#include "analyser/menus/rows/ChoiceList.h"
#include "analyser/menus/rows/RowMenu.h"

/// What both applications share: the look of the plots, screenshots, the data log, the user's files and the
/// stored configurations.
class SettingsMenu : public RowMenu {
public:
    using DataLoggingStage = MiscellaneousSettingsAndInfo::DataLoggingStage;
    using GraticuleDisplayMask = StoredState::GraticuleDisplayMask;
    using AlertsOptionMask = StoredState::AlertsOptionMask;

    // Runs init(), without which the row pointers below are null.
    static SettingsMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    static bool getShowDots() { return state().commonSettings.showDots; }
    static void setShowDots(bool dots) { state().commonSettings.showDots = dots; }
    static CommonSettings::Units getUnits() { return state().commonSettings.units; }
    static void setUnits(CommonSettings::Units units) { state().commonSettings.units = units; }
    static bool getShowXYLegends() { return state().commonSettings.showXYLegends; }
    static void setShowXYLegends(bool shown) { state().commonSettings.showXYLegends = shown; }
    static DataLoggingStage getDataLoggingStage() { return state().misc.dataLoggingStage; }
    // Writes the stage as given; the rule about when a start or a stop makes sense lies in the
    // enabling of the buttons.
    static void setDataLoggingStage(DataLoggingStage stage) { state().misc.dataLoggingStage = stage; }

    // Two masks, each shown one option at a time: all of its bits, then each alone
    static unsigned getGraticuleDisplaySettings() { return state().graticule; }
    // Replaces the whole mask, while the button changes only the bits of the option it shows.
    static void setGraticuleDisplaySettings(unsigned mask) { state().graticule = mask; }
    static unsigned getNumberOfGraticuleDisplayOptions();
    // Gives 0 for an index past the last option, as does the one for the alerts.
    static GraticuleDisplayMask getGraticuleDisplayForIndex(unsigned index);
    static std::string getStringForGraticuleDisplay(GraticuleDisplayMask option);
    // Needs the row that init() adds.
    void updateGraticuleButton() { _graticuleRow->refresh(); }

    static unsigned getAlertSettings() { return state().alerts; }
    static void setAlertSettings(unsigned mask) { state().alerts = mask; }
    static unsigned getNumberOfAlertOptions();
    static AlertsOptionMask getAlertOptionForIndex(unsigned index);
    static std::string getStringForAlertOption(AlertsOptionMask option);
    // Like the one above, only valid after init().
    void updateAlertButton() { _alertRow->refresh(); }

    static float getPersist() { return state().powerSettings.persistence; }
    // Not limited to the slider's 0.1 to 20 seconds; getPersistFromPercent() keeps to that range.
    static void setPersist(float seconds) { state().powerSettings.persistence = seconds; }
    static float getPersistFromPercent(int percent);
    static int getPercentFromPersistValue(float seconds);
    // Does nothing in a menu that was made in spectrum mode.
    void updatePersistValueText();

    /// Of the next frame, with whatever it shows.
    static void takeScreenShot();

    // Configurations (SettingsMenuConfiguration.cpp). All three clear the data
    static bool shouldShowConfigUI();
    static void resetConfig();
    // The menu's own rows use the slots 1 to 3.
    static void saveConfig(int slot);
    static void loadConfig(int slot);

private:
    SettingsMenu() = default;

    // The row keeps references to all three arguments, so none of them may be a temporary or a
    // local variable.
    MenuRow& addMaskRow(const ChoiceList<unsigned>& options, unsigned& index, std::uint32_t& mask);
    void addPersistenceRow();
    void addDataLogRow();
    void addConfigurationRows();
    static void takeScreenShotWithoutMenus();
    // Calls replace while the data lock is held, after playback has been left.
    static void replaceConfig(const std::function<void()>& replace);

    // Which option the row shows, not whether it is on. It starts at the entry for all bits.
    unsigned _graticuleIndex = 0;
    unsigned _alertIndex = 0;
    // These point into the rows of RowMenu. Adding rows leaves them valid, but removing their row
    // with keepFirstRows() would not.
    MenuRow* _graticuleRow = nullptr;
    MenuRow* _alertRow = nullptr;
    MenuRow* _persistenceRow = nullptr; // in the power application only
};
