/*
 * Builds the main spectrum menu and carries out the choice of band and display mode. The bands on
 * offer are filtered from one table by the accessory's abilities each time they are needed, so
 * picker rows are valid only for the accessory present at that moment. A band picked by the user
 * is checked again, stored and followed by a restart of the stream. A new display mode is stored
 * first, and then either a scan is started or the access point table is taken down.
 */
#include "analyser/menus/spectrum/SpectrumMenu.h"

#include "analyser/Program.h"
#include "analyser/menus/rows/ChoiceList.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/scene/MainScene.h"
#include "engine/base/Log.h"

using namespace engine;
using Settings = SpectrumSettings;

namespace {

struct BandChoice {
    // Compares band and region together, which is how the current band is found in the list.
    bool operator==(const BandChoice&) const = default;

    Settings::DisplayFrequencyBand band;
    Settings::DisplaySub1GHzBand region = Settings::REGION_USA; // counts below 1 GHz only
};

const ChoiceList<BandChoice> BANDS{
    {{Settings::BAND_2P4GHZ}, "SPECTRUM_MENU_BAND_2_4GHZ"},
    {{Settings::BAND_5GHZ}, "SPECTRUM_MENU_BAND_5GHZ"},
    {{Settings::BAND_6GHZ}, "SPECTRUM_MENU_BAND_6E"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_USA}, "SPECTRUM_MENU_BAND_900MHZ_US"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_CHINA}, "SPECTRUM_MENU_BAND_900MHZ_CHINA"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_EUROPE}, "SPECTRUM_MENU_BAND_900MHZ_EUROPE"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_JAPAN}, "SPECTRUM_MENU_BAND_900MHZ_JAPAN"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_KOREA}, "SPECTRUM_MENU_BAND_900MHZ_KOREA"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_SINGAPORE}, "SPECTRUM_MENU_BAND_900MHZ_SINGAPORE"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_315MHZ}, "SPECTRUM_MENU_BAND_315MHZ"},
    {{Settings::BAND_SUB1GHZ, Settings::REGION_433MHZ}, "SPECTRUM_MENU_BAND_433MHZ"}};

ChoiceList<BandChoice> getOfferedBands() {
    const AccessoryInfo accessory = AppState::sharedInstance()->getAccessoryInfo();
    return BANDS.where([&](BandChoice entry) { return accessory.supportsBand(entry.band, entry.region); });
}

BandChoice getCurrentBand() {
    const Settings::DisplayFrequencyBand band = SpectrumMenu::getFrequencyBand();
    // The stored region is dropped for other bands. With 5 GHz set and Japan left over as region,
    // keeping it would give a pair that no entry of BANDS equals.
    return band == Settings::BAND_SUB1GHZ ? BandChoice{band, SpectrumMenu::getSub1GHzBand()}
                                          : BandChoice{band};
}

/// The region of a sub-GHz demo is that of its signal, and a replay has the band that was recorded.
bool canChooseBand() {
    const AppState& state = *AppState::sharedInstance();
    const DemoState::Hardware demo = state.demoState.hardware;
    const bool isSub1GHzDemo =
        demo == DemoState::DEMO_HDWR_SKARVO_900MHZ || demo == DemoState::DEMO_HDWR_SKARVO_433MHZ;
    // Playback rules out a choice in any case. A sub-GHz demo does so only while no accessory is
    // connected.
    return !state.misc.isPlaybackMode && (state.misc.isAccessoryConnected || !isSub1GHzDemo);
}

void setBand(BandChoice entry) {
    SpectrumMenu::setFrequencyBand(entry.band);
    // For other bands the stored region is left as it was.
    if (entry.band == Settings::BAND_SUB1GHZ)
        SpectrumMenu::setSub1GHzBand(entry.region);
}

/// The accessory may have changed, or a replay begun, since the picker was opened.
void chooseBand(BandChoice entry) {
    // Has to be read before setBand overwrites the settings, or the comparison below would find no
    // change.
    const BandChoice before = getCurrentBand();
    if (!canChooseBand() || !getOfferedBands().contains(entry))
        return;
    setBand(entry);
    // Picking the band that is already set skips this step, but the stream is still restarted and
    // its data cleared.
    if (entry != before)
        AppState::sharedInstance()->beginLiveDisplay();
    program::restartStream({.fromSettings = true, .clearData = true, .keepAccessPoints = true});
}

} // namespace

SpectrumMenu* SpectrumMenu::create() {
    auto* menu = new SpectrumMenu;
    return finishCreate(menu, menu->init());
}

bool SpectrumMenu::init() {
    if (!MenuLayer::init())
        return false;
    addBandRow();
    addRow()
        .title("SPECTRUM_MENU_MODE_TITLE")
        .choice(getDisplayMode, std::bind_front(&SpectrumMenu::chooseDisplayMode, this),
                {{"SPECTRUM_MENU_MODE_REAL_BUTTON", Settings::MODE_SPECTRUM},
                 {"SPECTRUM_MENU_MODE_WATERFALL_BUTTON", Settings::MODE_WATERFALL},
                 {"SPECTRUM_MENU_MODE_BOTH_BUTTON", Settings::MODE_BOTH}});
    if (isSSIDSupported())
        addAccessPointRows();
    addTraceRows();
    addRow()
        .title("SPECTRUM_MENU_SCALE_WAVE_TITLE")
        .offOn(getEnableRssiScaling, switchLevelScaling, isSpectrumShown);
    addAttenuationRows();
    return true;
}

float SpectrumMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.85f, 0.6f, 0.45f, 384);
}

void SpectrumMenu::sliderEventChanged(Ref* sender, ui::Slider::EventType type) {
    using EventType = ui::Slider::EventType;
    if (!dynamic_cast<ui::Slider*>(sender))
        return;
    // Only movement reaches the rows. Pressing, releasing and cancelling are merely logged.
    if (type == EventType::PERCENT_CHANGED)
        RowMenu::sliderEventChanged(sender, type);
    else
        log("Slider ball %s", type == EventType::BALL_PRESSED    ? "Down"
                              : type == EventType::BALL_RELEASED ? "Up"
                                                                 : "cancelled");
}

// Band

void SpectrumMenu::addBandRow() {
    addRow()
        .title("SPECTRUM_MENU_BAND_TITLE")
        .button({[] { return getStringFromBandPickerViewIndex(getPickerViewIndexOfCurrentBand()); },
                 opens([] { return getOfferedBands().makePicker(getCurrentBand(), chooseBand); })})
        .enabledWhen(canChooseBand);
}

unsigned SpectrumMenu::getNumberOfAvailableBands() {
    return getOfferedBands().size();
}

unsigned SpectrumMenu::getPickerViewIndexOfCurrentBand() {
    // If the set band is not on offer, the result is one past the last row; with three bands
    // offered that is 3, for which the lookup of the name gives an empty text.
    return getOfferedBands().find(getCurrentBand());
}

std::string SpectrumMenu::getStringFromBandPickerViewIndex(unsigned row) {
    const ChoiceList<BandChoice> bands = getOfferedBands();
    return row < bands.size() ? bands.getName(bands.getValue(row)) : "";
}

void SpectrumMenu::setBandFromPickerViewIndex(unsigned row) {
    const ChoiceList<BandChoice> bands = getOfferedBands();
    // Stores the band and no more: unlike chooseBand it neither asks canChooseBand nor restarts
    // the stream. Rows out of range are ignored.
    if (row < bands.size())
        setBand(bands.getValue(row));
}

// Display mode

void SpectrumMenu::chooseDisplayMode(DisplayMode mode) {
    // Both settings are written before isSpectrumShown is asked, as it reads the display mode just
    // set.
    setSpectrumMode(true);
    setDisplayMode(mode);
    if (isSpectrumShown()) {
        // No scan was made while the waterfall showed alone.
        if (isRefreshSSIDSupported())
            program::restartStream({.scanFirst = true});
    } else if (MainScene* scene = program::getMainScene(); scene && scene->getSSIDTableShown()) {
        // The table cannot stay with the waterfall alone, so it is removed and the user told why.
        // Without a scene or an open table nothing happens.
        scene->removeSSIDTable();
        showSSIDUnableInWaterfallAlertView();
    }
}
