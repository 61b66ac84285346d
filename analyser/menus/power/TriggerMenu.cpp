/*
 * Rows for the trigger settings are put together here, each bound to a getter that its looks are
 * read from and a setter that its presses go through. Setters are wrapped so that the settings are
 * sent once the value is stored. Init builds the rows that both trigger types share; the others
 * wait for updateContent, which swaps them when the type has changed and then hands over to the
 * base class. The digital inputs have a second, pending value in the menu, which reaches the
 * settings when the name between the arrows is pressed.
 */
#include "analyser/menus/power/TriggerMenu.h"

#include "analyser/Program.h"
#include "analyser/menus/power/TriggerValues.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/state/LevelTexts.h"

#include <cmath>

namespace {

// Inputs are kept as 0 to 3 and shown as D1 to D4.
constexpr int DIGITAL_INPUT_COUNT = 4;

template <class T>
std::function<void(T)> sending(void (*set)(T)) {
    // The value is stored before the send, which is not handed the value and relies on the
    // settings.
    return [set](T value) {
        set(value);
        program::sendSettings();
    };
}

// A press on the choice already in force neither writes nor sends. The pickers use sending
// directly, so they send even an unchanged value.
template <class T>
std::function<void(T)> sendingChanges(T (*get)(), void (*set)(T)) {
    return [get, send = sending(set)](T value) {
        if (get() != value)
            send(value);
    };
}

bool isTriggerInUse() {
    AppState& state = *AppState::sharedInstance();
    return state.misc.isAccessoryConnected && !state.isRollingMode();
}

/// The bottom of the plot as it is displayed, like the level; NaN when the accessory does not tell it.
float getGroundLevel() {
    AppState& state = *AppState::sharedInstance();
    // A NaN minimum stays NaN through the sum. With a minimum of -50 dBm and 20 dB of attenuation
    // the ground is -30 dBm.
    return state.getAccessoryInfo().powerMinLevel + state.getAttenuation();
}

} // namespace

// The rows' lambdas copy this struct, but pendingInput stays a reference to the menu's own member,
// so the arrows and the name between them work on one value.
struct TriggerMenu::DigitalSource {
    const char* name;
    unsigned char& pendingInput;
    unsigned char (*getInput)();
    void (*setInput)(unsigned char);
    bool (*getRising)();
    void (*setRising)(bool);
};

TriggerMenu* TriggerMenu::create() {
    auto* menu = new TriggerMenu;
    return engine::finishCreate(menu, menu->init());
}

bool TriggerMenu::init() {
    if (!MenuLayer::init())
        return false;
    _pendingSourceA = getDigitalSourceA();
    _pendingSourceB = getDigitalSourceB();

    addTriggerRow().choice(getAutoMode, sendingChanges(getAutoMode, setAutoMode),
                           {{"TRIGGER_AUTO_BUTTON", true}, {"TRIGGER_NORMAL_BUTTON", false}});
    addTimeRow("TRIGGER_DELAY_TITLE", getTriggerDelay, setTriggerDelay);
    addTimeRow("TRIGGER_HOLDOFF_TITLE", getTriggerHoldoff, setTriggerHoldoff);
    addTriggerRow()
        .title("TRIGGER_TYPE_TITLE")
        .choice(getIsAnalogTriggerMode, sendingChanges(getIsAnalogTriggerMode, setIsAnalogTriggerMode),
                {{"TRIGGER_TYPE_POWER_BUTTON", true}, {"TRIGGER_TYPE_DIGITAL_BUTTON", false}});
    addRow().separator();
    // The separator is counted too. Rows added after this point are dropped at the next change of
    // type.
    _commonRowCount = getRowCount();
    return true;
}

float TriggerMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.6f, 0.4f, 0.4f, 384);
}

void TriggerMenu::updateContent() {
    // The rows of the current type must exist before the base class updates the content.
    setupAnalogOrDigitalUI(getIsAnalogTriggerMode());
    PickerRowMenu::updateContent();
}

void TriggerMenu::setupAnalogOrDigitalUI(bool analog) {
    // The optional is empty at first and equals neither true nor false, so the first call builds
    // rows for either type. A repeated type leaves them alone.
    if (std::exchange(_hasAnalogRows, analog) == analog)
        return;
    keepFirstRows(_commonRowCount);
    if (analog)
        addAnalogRows();
    else
        addDigitalRows();
}

// Rows

MenuRow& TriggerMenu::addTriggerRow() {
    return addRow().enabledWhen(isTriggerInUse);
}

void TriggerMenu::addTimeRow(const char* titleKey, float (*get)(), void (*set)(float)) {
    addTriggerRow()
        .title(titleKey, "TRIGGER_HOLDOFF_TITLE")
        .button({[get] { return getTimeText(get()); },
                 opens([get, set] { return getTimeWheels().makePicker(get(), sending(set)); })});
}

void TriggerMenu::addAnalogRows() {
    const auto makeLevelPicker = [] {
        return getLevelWheels(state().commonSettings.units)
            .makePicker(getAnalogTriggerLevel(), sending(setAnalogTriggerLevel));
    };
    const auto setLevelToGround = [] {
        if (const float ground = getGroundLevel(); !std::isnan(ground))
            sending(setAnalogTriggerLevel)(ground);
    };
    addTriggerRow()
        .title("TRIGGER_ANALOG_LEVEL_TITLE")
        .button({[] { return getLevelText(getAnalogTriggerLevel(), state().commonSettings.units); },
                 opens(makeLevelPicker)});
    addTriggerRow().choice(
        getAnalogTriggerRising, sendingChanges(getAnalogTriggerRising, setAnalogTriggerRising),
        {{"TRIGGER_ANALOG_SLOPE_FALLING_BUTTON", false}, {"TRIGGER_ANALOG_SLOPE_RISING_BUTTON", true}});
    // An unknown ground is NaN, which equals no level, so the button is not selected then. A new
    // attenuation moves the ground and deselects the button until it is pressed again.
    addTriggerRow().button({.title = "TRIGGER_ANALOG_LEVEL_GROUND_BUTTON",
                            .action = setLevelToGround,
                            .isSelected = [] { return getAnalogTriggerLevel() == getGroundLevel(); }});
}

void TriggerMenu::addDigitalRows() {
    addTriggerRow().choice(getDigitalTriggerType,
                           sendingChanges(getDigitalTriggerType, setDigitalTriggerType),
                           {{Caption::literal("A"), PowerSettings::TRIGGER_A},
                            {Caption::literal("A&B"), PowerSettings::TRIGGER_A_AND_B},
                            {Caption::literal("A | B"), PowerSettings::TRIGGER_A_OR_B},
                            {Caption::literal("A -> B"), PowerSettings::TRIGGER_A_THEN_B}});
    addSourceRow({"A", _pendingSourceA, getDigitalSourceA, setDigitalSourceA, getDigitalSourceASlopeRising,
                  setDigitalSourceASlopeRising});
    // This condition replaces the one from addTriggerRow, so it has to ask isTriggerInUse again.
    addSourceRow({"B", _pendingSourceB, getDigitalSourceB, setDigitalSourceB, getDigitalSourceBSlopeRising,
                  setDigitalSourceBSlopeRising})
        .enabledWhen([] { return isTriggerInUse() && getDigitalTriggerType() != PowerSettings::TRIGGER_A; });
}

MenuRow& TriggerMenu::addSourceRow(const DigitalSource& source) {
    const auto step = [source](int by) {
        // Adding the count first keeps the sum from going negative: from 0, a step of -1 gives 3 %
        // 4 = 3, and from 3, a step of 1 gives 8 % 4 = 0.
        source.pendingInput = (source.pendingInput + DIGITAL_INPUT_COUNT + by) % DIGITAL_INPUT_COUNT;
    };
    // Stepping sends nothing. The name looks selected only while the pending input is the one in
    // force.
    return addTriggerRow()
        .arrows(
            step,
            {.title =
                 [source] { return AppState::string_format("%s:D%d", source.name, source.pendingInput + 1); },
             .action = [source] { sendingChanges(source.getInput, source.setInput)(source.pendingInput); },
             .isSelected = [source] { return source.getInput() == source.pendingInput; }})
        .choice(
            source.getRising, sendingChanges(source.getRising, source.setRising),
            {{"TRIGGER_DIGITAL_SLOPE_FALLING_BUTTON", false}, {"TRIGGER_DIGITAL_SLOPE_RISING_BUTTON", true}});
}

// Pickers

void TriggerMenu::setPickerViewWithTime(PickerViewMenu* picker, float seconds) {
    picker->setSelectedRows(getTimeWheels().toRows(seconds));
}

void TriggerMenu::setPickerViewWithValue(PickerViewMenu* picker, float value, CommonSettings::Units units) {
    picker->setSelectedRows(units == CommonSettings::UNITS_DBM ? NumberWheels::getRows(value)
                                                               : getRowsForWatts(value));
}
