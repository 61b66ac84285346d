/*
 * Builds the settings menu and carries out its simpler actions. init() adds the rows once, and
 * their closures read and write the shared AppState, so a refresh shows what is stored there at
 * that moment. The graticule and the alerts share one kind of row that steps through the options
 * of a bit mask. Logging is only requested here, by setting a stage. A screenshot runs as a timed
 * sequence on the scene, because the menus have to be gone from the picture first.
 */
#include "analyser/menus/settings/SettingsMenu.h"

#include "analyser/menus/files/DataLogPickerViewMenu.h"
#include "analyser/menus/rows/SliderScale.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/LocalTime.h"
#include "analyser/state/UserFiles.h"
#include "engine/actions/DelayTime.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/scene/Capture.h"
#include "engine/scene/Scene.h"

using namespace engine;
using Misc = MiscellaneousSettingsAndInfo;

namespace {

// One percent is (20 - 0.1) / 100 = 0.199 s, and the last number is its inverse. 50 percent gives
// 0.199 * 50 + 0.1 = 10.05 s. A change of the range has to change all four.
constexpr SliderScale PERSISTENCE_SCALE{0.1f, 20.0f, 0.199f, 5.0251255f}; // seconds

const ChoiceList<unsigned> GRATICULE_OPTIONS{
    {StoredState::GRATICULE_ALL, "SETTINGS_GRATICULE_ALL"},
    {StoredState::GRATICULE_CROSS_HAIRS, "SETTINGS_GRATICULE_CROSSHAIRS"},
    {StoredState::GRATICULE_MAJOR_TICS, "SETTINGS_GRATICULE_MAJOR_TICS"},
    {StoredState::GRATICULE_MINOR_TICS, "SETTINGS_GRATICULE_MINOR_TICS"},
    {StoredState::GRATICULE_MAJOR_GRID, "SETTINGS_GRATICULE_MAJOR_GRID"},
    {StoredState::GRATICULE_MINOR_GRID, "SETTINGS_GRATICULE_MINOR_GRID"}};

const ChoiceList<unsigned> ALERT_OPTIONS{{StoredState::ALERT_ALL, "SETTINGS_ALERTS_ALL"},
                                         {StoredState::ALERT_ON_START, "SETTINGS_ALERTS_ON_STARTUP"},
                                         {StoredState::ALERT_ON_DISCONNECT, "SETTINGS_ALERTS_ON_DISCONNECT"}};

unsigned getBits(const ChoiceList<unsigned>& options, unsigned index) {
    // An index past the end gives an empty mask.
    return index < options.size() ? options.getValue(index) : 0;
}

void openFileManager() {
    MenuController::getInstance()->addMenu(DataLogPickerViewMenu::create(), Rect::ZERO);
}

} // namespace

SettingsMenu* SettingsMenu::create() {
    auto* menu = new SettingsMenu;
    return finishCreate(menu, menu->init());
}

bool SettingsMenu::init() {
    if (!MenuLayer::init())
        return false;
    // Units other than dBm count as watts, so one of the two buttons below always matches.
    const auto getShownUnits = [] {
        return getUnits() == CommonSettings::UNITS_DBM ? CommonSettings::UNITS_DBM
                                                       : CommonSettings::UNITS_WATT;
    };
    addRow().choice(getShowDots, setShowDots,
                    {{"SETTINGS_LINES_BUTTON", false}, {"SETTINGS_DOTS_BUTTON", true}});
    // The index and the mask are passed by reference and used at each press, so they must outlive
    // the row: one is a member, the other lies in the shared state.
    _graticuleRow = &addMaskRow(GRATICULE_OPTIONS, _graticuleIndex, state().graticule);
    _alertRow = &addMaskRow(ALERT_OPTIONS, _alertIndex, state().alerts);
    // Decided once, when the menu is made. In spectrum mode _persistenceRow stays null.
    if (!state().commonSettings.spectrumMode)
        addPersistenceRow();
    // The plus turns the lambda into a plain function pointer, the same kind of getter as
    // getShowDots above.
    addRow()
        .title("SETTINGS_UNITS_TITLE")
        .choice(+getShownUnits, setUnits,
                {{Caption::literal("dBm"), CommonSettings::UNITS_DBM},
                 {Caption::literal("mW"), CommonSettings::UNITS_WATT}});
    addRow().title("SETTINGS_AXIS_LEGENDS_TITLE").offOn(getShowXYLegends, setShowXYLegends);
    addRow().button({"SETTINGS_SCREENSHOT_BUTTON", takeScreenShotWithoutMenus});
    addDataLogRow();
    addRow().button({"SETTINGS_MANAGE_FILES_BUTTON", openFileManager});
    if (shouldShowConfigUI())
        addConfigurationRows();
    return true;
}

float SettingsMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.6f, 0.4f, 0.4f, 384);
}

// Graticule and alerts

MenuRow& SettingsMenu::addMaskRow(const ChoiceList<unsigned>& options, unsigned& index, std::uint32_t& mask) {
    // On means that all bits of the option are set. With an option of 7 and a mask of 5 the button
    // is off; a press makes the mask 7, and the next one makes it 0.
    const auto isOn = [&] { return (mask & getBits(options, index)) == getBits(options, index); };
    // Clears or sets just the option's own bits, so the rest of the mask is kept.
    const auto toggle = [&, isOn] {
        mask = isOn() ? mask & ~getBits(options, index) : mask | getBits(options, index);
    };
    // Adding the size first keeps the unsigned sum from falling below zero: with six options,
    // index 0 and step -1 give 5 % 6 = 5, and index 5 with step 1 gives 12 % 6 = 0.
    return addRow().arrows([&](int step) { index = (index + options.size() + step) % options.size(); },
                           {.title = [&] { return options.getName(getBits(options, index)); },
                            .action = toggle,
                            .isSelected = isOn});
}

unsigned SettingsMenu::getNumberOfGraticuleDisplayOptions() {
    return GRATICULE_OPTIONS.size();
}

SettingsMenu::GraticuleDisplayMask SettingsMenu::getGraticuleDisplayForIndex(unsigned index) {
    return static_cast<GraticuleDisplayMask>(getBits(GRATICULE_OPTIONS, index));
}

std::string SettingsMenu::getStringForGraticuleDisplay(GraticuleDisplayMask option) {
    // A mask that matches no option, such as 0 from an index out of range, gets the text for none.
    return GRATICULE_OPTIONS.getName(option, AppState::getLocalizedString("SETTINGS_GRATICULE_NONE"));
}

unsigned SettingsMenu::getNumberOfAlertOptions() {
    return ALERT_OPTIONS.size();
}

SettingsMenu::AlertsOptionMask SettingsMenu::getAlertOptionForIndex(unsigned index) {
    return static_cast<AlertsOptionMask>(getBits(ALERT_OPTIONS, index));
}

std::string SettingsMenu::getStringForAlertOption(AlertsOptionMask option) {
    return ALERT_OPTIONS.getName(option, AppState::getLocalizedString("SETTINGS_ALERTS_NONE"));
}

// Persistence

void SettingsMenu::addPersistenceRow() {
    // The pointer is kept so that updatePersistValueText() can reach the row later.
    _persistenceRow = &addSliderRow(
        {.title = Caption("SETTINGS_PERSISTANCE_TITLE").followedBy("   "),
         .getPercent = [] { return getPercentFromPersistValue(getPersist()); },
         .setPercent = [](int percent) { setPersist(getPersistFromPercent(percent)); },
         .value = [] { return AppState::getStringFromFloatWithPrecision(getPersist(), 1) + "s"; },
         .widestValue = Caption::literal("   30.0s")});
}

float SettingsMenu::getPersistFromPercent(int percent) {
    return PERSISTENCE_SCALE.getValue(percent);
}

int SettingsMenu::getPercentFromPersistValue(float seconds) {
    // Values below 0.1 s give 0 and those above 20 s give 100, so the slider stays within its
    // ends.
    return PERSISTENCE_SCALE.getPercent(seconds);
}

void SettingsMenu::updatePersistValueText() {
    // Without the row there is no text to update.
    if (_persistenceRow)
        _persistenceRow->refreshTexts();
}

// Data log

void SettingsMenu::addDataLogRow() {
    // A requested start already counts as logging. Start is thus disabled at once, before the log
    // runs, and cannot be requested twice.
    const auto isLogging = [] {
        const DataLoggingStage stage = getDataLoggingStage();
        return stage == Misc::LOG_START_REQUESTED || stage == Misc::LOG_RUNNING;
    };
    const auto start = [] {
        setDataLoggingStage(Misc::LOG_START_REQUESTED);
        state().analyticsState.dataLogStartCount++;
    };
    // The two buttons have opposite conditions, so one of them is enabled at a time. Without an
    // accessory the whole row is off.
    addRow()
        .title("SETTINGS_DATA_LOG_TITLE")
        .button({.title = "SETTINGS_DATA_START_BUTTON", .action = start, .isEnabled = std::not_fn(isLogging)})
        .button({.title = "SETTINGS_DATA_STOP_BUTTON",
                 .action = [] { setDataLoggingStage(Misc::LOG_STOP_REQUESTED); },
                 .isEnabled = isLogging})
        .enabledWhen([] { return state().misc.isAccessoryConnected.get(); });
}

// Screenshot

void SettingsMenu::takeScreenShotWithoutMenus() {
    constexpr float PAUSE = 0.25f; // seconds
    constexpr int SCREENSHOT_TAG = 1001;
    // The hidden menu still takes a second click. Its picture would show the menu coming back.
    Scene* scene = Director::getInstance()->getRunningScene();
    // The tag finds a sequence that is still running. The click is then dropped and not counted.
    if (!scene || scene->getActionByTag(SCREENSHOT_TAG))
        return;
    MenuController* menus = MenuController::getInstance();
    // The first pause lets the screen be drawn without the menus. The second keeps them away until
    // the capture, which takes a later frame, is done. All in all they are hidden for about half a
    // second. The nullptr ends the argument list and has to stay last.
    Action* steps = Sequence::create(
        CallFunc::create([menus] { menus->hideMenuAndMenuBarTemporarily(); }), DelayTime::create(PAUSE),
        CallFunc::create(takeScreenShot), DelayTime::create(PAUSE),
        CallFunc::create([menus] { menus->showTemporarilyHiddenMenuAndMenuBar(); }), nullptr);
    // Set before the sequence runs, so that the test above can find it from the start.
    steps->setTag(SCREENSHOT_TAG);
    scene->runAction(steps);
    // Counts the pictures asked for, whether or not their files could be written.
    state().analyticsState.screenshotCount++;
}

void SettingsMenu::takeScreenShot() {
    // Captures nothing, so it can still be called after this method has returned.
    const auto logFailure = [](bool succeeded, const std::string& path) {
        if (!succeeded)
            log("The screenshot %s could not be written", path.c_str());
    };
    // Two can be taken within a second.
    const std::string name = makeFreeName("Skarvo_" + getLocalTime(), ".png");
    // The picture is taken later; the name is settled now.
    utils::captureScreen(logFailure, AppState::getWritablePath() + name);
}
