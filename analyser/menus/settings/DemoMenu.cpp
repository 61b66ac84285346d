/*
 * Lets the user choose the demo's model and signal, each with a button that opens a picker. The
 * choice goes into the shared demo state, where the signal is made to fit the model; then the live
 * display begins and the data start again. The signal picker and the conversions between signals
 * and rows use the list filtered for the current model, so they depend on the model that was
 * stored last.
 */
#include "analyser/menus/settings/DemoMenu.h"

#include "analyser/Program.h"
#include "analyser/menus/rows/ChoiceList.h"
#include "analyser/popovers/ScreenMetrics.h"

namespace {

// The order here gives the rows that getHardwareFromPickerViewIndex() and
// getPickerViewIndexToHardware() work with.
const ChoiceList<DemoState::Hardware> MODELS{
    {DemoState::DEMO_HDWR_SKARVO, "DEMO_HDWR_SKARVO"},
    {DemoState::DEMO_HDWR_SKARVO_PRO, "DEMO_HDWR_SKARVO_PRO"},
    {DemoState::DEMO_HDWR_SKARVO_Tarsel, "DEMO_HDWR_SKARVO_Tarsel"},
    {DemoState::DEMO_HDWR_SKARVO_433MHZ, "DEMO_HDWR_SKARVO_433MHZ"},
    {DemoState::DEMO_HDWR_SKARVO_900MHZ, "DEMO_HDWR_SKARVO_900MHZ"},
    {DemoState::DEMO_HDWR_SKARVO_Tarsel_V2, "DEMO_HDWR_SKARVO_Tarsel_V2"},
    {DemoState::DEMO_HDWR_SKARVO_6E, "DEMO_HDWR_SKARVO_6E"}};

// The complete list. Names are looked up here, while rows are counted in the shorter list from
// getOfferedSignals().
const ChoiceList<DemoState::SignalType> SIGNALS{
    {DemoState::SIGNAL_NONE, "DEMO_SIGNAL_TYPE_NONE"},
    {DemoState::SIGNAL_WIFI, "DEMO_SIGNAL_TYPE_WIFI"},
    {DemoState::SIGNAL_DECT, "DEMO_SIGNAL_TYPE_DECT"},
    {DemoState::SIGNAL_DSSS, "DEMO_SIGNAL_TYPE_DSSS"},
    {DemoState::SIGNAL_900MHZ_USA, "DEMO_SIGNAL_TYPE_900MHZ_USA"},
    {DemoState::SIGNAL_900MHZ_CHINA, "DEMO_SIGNAL_TYPE_900MHZ_CHINA"},
    {DemoState::SIGNAL_900MHZ_EUROPE, "DEMO_SIGNAL_TYPE_900MHZ_EUROPE"},
    {DemoState::SIGNAL_900MHZ_JAPAN, "DEMO_SIGNAL_TYPE_900MHZ_JAPAN"},
    {DemoState::SIGNAL_900MHZ_KOREA, "DEMO_SIGNAL_TYPE_900MHZ_KOREA"},
    {DemoState::SIGNAL_900MHZ_SINGAPORE, "DEMO_SIGNAL_TYPE_900MHZ_SINGAPORE"},
    {DemoState::SIGNAL_315MHZ, "DEMO_SIGNAL_TYPE_315MHZ"},
    {DemoState::SIGNAL_433MHZ, "DEMO_SIGNAL_TYPE_433MHZ"}};

/// What the model can hear; the tri-band one is offered with Wi-Fi alone.
ChoiceList<DemoState::SignalType> getOfferedSignals() {
    // The model is read once and copied into the filter, so one list is made for one model.
    return SIGNALS.where([hardware = DemoMenu::getHardware()](DemoState::SignalType signal) {
        if (hardware == DemoState::DEMO_HDWR_SKARVO_6E)
            return signal == DemoState::SIGNAL_WIFI;
        // The pair is tried on a scratch state, because makeSignalTypeValid() can change the
        // signal and must not touch the real one. A signal is offered when the call returns false.
        // A model that is not in MODELS gets no signals at all.
        DemoState demo;
        demo.hardware = hardware;
        demo.signalType = signal;
        return MODELS.contains(hardware) && !demo.makeSignalTypeValid();
    });
}

} // namespace

DemoMenu* DemoMenu::create() {
    auto* menu = new DemoMenu;
    return engine::finishCreate(menu, menu->init());
}

bool DemoMenu::init() {
    if (!MenuLayer::init())
        return false;
    // Both pickers are out of reach while a recording is played back.
    const auto isPlayed = [] { return !state().misc.isPlaybackMode; };
    addRow().title("DEMO_TORNQUIL_HDWR_TITLE");
    // The second title is the widest one to allow for, here that of the signal row.
    addRow()
        .title("DEMO_HDWR_TITLE", "DEMO_SIGNAL_TYPE_TITLE")
        .button({[] { return getStringFromHardware(getHardware()); },
                 opens([] { return MODELS.makePicker(getHardware(), chooseHardware); })})
        .enabledWhen(isPlayed);
    addRow()
        .title("DEMO_SIGNAL_TYPE_TITLE")
        .button({[] { return getStringFromSignalType(getSignalType()); },
                 opens([] { return getOfferedSignals().makePicker(getSignalType(), chooseSignal); })})
        .enabledWhen(isPlayed);
    return true;
}

float DemoMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.8f, 0.55f, 0.45f, 384);
}

void DemoMenu::chooseHardware(Hardware hardware) {
    // Closing the picker on the same model must not restart the demo.
    if (hardware == getHardware())
        return;
    setHardware(hardware);
    // The old signal may not exist on the new model, so it is corrected before the display and the
    // restart use it.
    state().demoState.makeSignalTypeValid();
    state().beginLiveDisplay();
    // A new model has to announce itself, so the demo goes back to discovery and not just to the
    // settings.
    program::restartFromDiscovery();
}

void DemoMenu::chooseSignal(SignalType signal) {
    // As with the model, an unchanged choice leaves the running data alone.
    if (signal == getSignalType())
        return;
    setSignalType(signal);
    state().demoState.makeSignalTypeValid();
    state().beginLiveDisplay();
    // Below 1 GHz the signal decides the region, which is set when the model is recognised.
    const Hardware hardware = getHardware();
    // The two sub-GHz models go through discovery again. For the others the stream restarts from
    // the settings and the data are cleared.
    if (hardware == DemoState::DEMO_HDWR_SKARVO_900MHZ || hardware == DemoState::DEMO_HDWR_SKARVO_433MHZ)
        program::restartFromDiscovery();
    else
        program::restartStream({.fromSettings = true, .clearData = true});
}

std::string DemoMenu::getStringFromHardware(Hardware hardware) {
    // A model that is missing from the table still gets a readable text.
    return MODELS.getName(hardware, "Unknown");
}

DemoState::Hardware DemoMenu::getHardwareFromPickerViewIndex(unsigned row) {
    return MODELS.getValue(row);
}

unsigned DemoMenu::getPickerViewIndexToHardware(Hardware hardware) {
    return MODELS.getRow(hardware);
}

std::string DemoMenu::getStringFromSignalType(SignalType signal) {
    // Searches the full table, so a signal that the current model does not offer still has its
    // name.
    return SIGNALS.getName(signal, "Unknown");
}

DemoState::SignalType DemoMenu::getSignalTypeFromPickerViewIndex(unsigned row) {
    const auto signals = getOfferedSignals();
    // For the other models a row past the end of the list means no signal. The 6E has no such
    // fallback, as its list holds Wi-Fi alone.
    const bool hasRow = row < signals.size() || getHardware() == DemoState::DEMO_HDWR_SKARVO_6E;
    return hasRow ? signals.getValue(row) : DemoState::SIGNAL_NONE;
}

unsigned DemoMenu::getPickerViewIndexToSignalType(SignalType signal) {
    // A row kept across a change of model can stand for another signal.
    return getOfferedSignals().getRow(signal);
}
