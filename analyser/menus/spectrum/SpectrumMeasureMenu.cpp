/*
 * Builds the rows for peaks, channel guides and access points, and converts between stored
 * settings and what the rows show. The peak rows are not tied to a fixed setting: getPeakSetting
 * works out, at each call, which count a row stands for under the present display mode and traces.
 * Guide rows are tied to one setting each and get the part of the guide list that suits their
 * band. Which guide and access point rows exist is settled in init from the accessory and the
 * settings at that moment.
 */
#include "analyser/menus/spectrum/SpectrumMeasureMenu.h"

#include "analyser/menus/rows/SliderScale.h"
#include "analyser/menus/spectrum/WaveTypes.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/report/AccountMenu.h"

#include <algorithm>

using Settings = SpectrumSettings;

namespace {

// Used in both directions, by getPercentFromPeakCount and getPeakCountFromPercent, so that slider
// position and count stay in step.
constexpr SliderScale PEAK_SCALE{0.0f, 5.0f, 0.05f, 20.0f};
// Given as the widest title to the peak sliders and to the rows of addTitledRow alike, so that
// they reserve the same space.
constexpr const char* WIDEST_TITLE = "CHANNEL \n(ON TOP): ";

const ChoiceList<Settings::DisplayWaveType> PEAK_TITLES{
    {Settings::WAVE_RAW, "SPECTRUM_MEASURE_PEAKS_RAW_TITLE"},
    {Settings::WAVE_DECAY, "SPECTRUM_MEASURE_PEAKS_DECAY_TITLE"},
    {Settings::WAVE_AVERAGE, "SPECTRUM_MEASURE_PEAKS_AVERAGE_TITLE"},
    {Settings::WAVE_MAX_HOLD, "SPECTRUM_MEASURE_PEAKS_MAX_HOLD_TITLE"},
    {Settings::WAVE_MIN_HOLD, "SPECTRUM_MEASURE_PEAKS_MIN_HOLD_TITLE"}};

/// What one of the three peak rows stands for.
struct PeakSetting {
    // A row with nothing to set reads as 0, which spares the callers a null check.
    unsigned char getCount() const { return count ? count->get() : 0; }

    std::string title;
    // Points into the shared settings and is not owned.
    Shared<std::uint8_t>* count = nullptr; // null: the row has nothing to set
};

/// The waterfall's two directions, else the three traces; a kind that is shown twice counts once.
PeakSetting getPeakSetting(unsigned row) {
    const auto localize = AppState::getLocalizedString;
    Settings& settings = AppState::sharedInstance()->spectrumSettings;
    const auto& types = settings.displayWaveTypes;
    // The row indexes the displayed traces directly, so it must be below their number, even in
    // waterfall mode where the type goes unused.
    const Settings::DisplayWaveType type = types[row];
    if (settings.displayMode == Settings::MODE_WATERFALL) {
        if (row == 0)
            return {localize("SPECTRUM_MEASURE_PEAKS_HORZ_TITLE"), &settings.horizontalCursorPeakCount};
        if (row == 1)
            return {localize("SPECTRUM_MEASURE_PEAKS_VERT_TITLE"), &settings.verticalCursorPeakCount};
    } else if (Settings::isLine(type) && std::count(types.begin(), types.begin() + row, type) == 0) {
        // Only the first row of a kind gets its count, so two sliders never drive the same one.
        // With traces raw, raw and decay, row 1 finds one raw before it and falls through to the
        // title for none.
        return {PEAK_TITLES.getName(type), &settings.peakCounts[Settings::getKind(type)]};
    }
    // Reached by the third row in waterfall mode, by traces that are not lines and by repeated
    // kinds. The count stays null, which disables the row.
    return {localize("SPECTRUM_MEASURE_PEAKS_NONE_TITLE")};
}

void openReportInput() {
    MenuController::getInstance()->addMenu(AccountMenu::create(), engine::Rect::ZERO);
}

} // namespace

const SpectrumMeasureMenu::Guides SpectrumMeasureMenu::GUIDES{
    {Settings::GUIDE_NONE, "SPECTRUM_MEASURE_GUIDE_NONE"},
    {Settings::GUIDE_B, "SPECTRUM_MEASURE_GUIDE_B"},
    {Settings::GUIDE_G, "SPECTRUM_MEASURE_GUIDE_G"},
    {Settings::GUIDE_2P4GHZ_20MHZ, "SPECTRUM_MEASURE_GUIDE_2_4GHZ_20MHZ"},
    {Settings::GUIDE_2P4GHZ_40MHZ_BELOW, "SPECTRUM_MEASURE_GUIDE_2_4GHZ_40MHZ_BELOW"},
    {Settings::GUIDE_2P4GHZ_40MHZ_ABOVE, "SPECTRUM_MEASURE_GUIDE_2_4GHZ_40MHZ_ABOVE"},
    {Settings::GUIDE_ZIGBEE, "SPECTRUM_MEASURE_GUIDE_ZIGBEE"},
    {Settings::GUIDE_CUSTOM, "SPECTRUM_MEASURE_GUIDE_SES_CUSTOM"},
    {Settings::GUIDE_5GHZ_20MHZ, "SPECTRUM_MEASURE_GUIDE_5GHZ_20MHZ"},
    {Settings::GUIDE_5GHZ_40MHZ, "SPECTRUM_MEASURE_GUIDE_5GHZ_40MHZ"},
    {Settings::GUIDE_5GHZ_80MHZ, "SPECTRUM_MEASURE_GUIDE_5GHZ_80MHZ"},
    {Settings::GUIDE_5GHZ_160MHZ, "SPECTRUM_MEASURE_GUIDE_5GHZ_160MHZ"},
    {Settings::GUIDE_6E_80MHZ, "SPECTRUM_MEASURE_GUIDE_6E_80MHZ"},
    {Settings::GUIDE_6E_160MHZ, "SPECTRUM_MEASURE_GUIDE_6E_160MHZ"}};
// Derived from GUIDES, which must stay defined above this and the next two lists: static members
// of one source file are initialised in the order of their definitions.
const SpectrumMeasureMenu::Guides SpectrumMeasureMenu::GUIDES_2P4GHZ =
    getGuidesBetween(Settings::GUIDE_B, Settings::GUIDE_CUSTOM);
const SpectrumMeasureMenu::Guides SpectrumMeasureMenu::GUIDES_5GHZ =
    getGuidesBetween(Settings::GUIDE_5GHZ_20MHZ, Settings::GUIDE_5GHZ_160MHZ);
const SpectrumMeasureMenu::Guides SpectrumMeasureMenu::GUIDES_6E =
    getGuidesBetween(Settings::GUIDE_6E_80MHZ, Settings::GUIDE_6E_160MHZ);

/// Every band can do without a guide.
SpectrumMeasureMenu::Guides SpectrumMeasureMenu::getGuidesBetween(ChannelGuide first, ChannelGuide last) {
    // Picks by the enumerators' numeric order, not by place in the list. A new guide must get a
    // value inside its band's range to be offered there.
    return GUIDES.where([=](ChannelGuide guide) {
        return guide == Settings::GUIDE_NONE || (guide >= first && guide <= last);
    });
}

SpectrumMeasureMenu* SpectrumMeasureMenu::create() {
    auto* menu = new SpectrumMeasureMenu;
    return engine::finishCreate(menu, menu->init());
}

bool SpectrumMeasureMenu::init() {
    if (!MenuLayer::init())
        return false;
    addPeaksOnTopRow();
    // The rows are remembered by index so that updatePeakLabelAndValue can reach them later.
    for (unsigned row = 0; row < _peakRows.size(); ++row)
        _peakRows[row] = &addPeakRow(row);

    const AccessoryInfo accessory = state().getAccessoryInfo();
    // A band's guides are offered if the accessory supports the band itself or has the SSID flag
    // for it; either is enough.
    if (accessory.supports2p4GHz || accessory.ssidCapabilityFlags[AccessoryInfo::INDEX_2P4GHZ])
        addGuideRow("SPECTRUM_MEASURE_GUIDE_2_4GHZ_TITLE", GUIDES_2P4GHZ, settings().channelGuide2p4GHz);
    if (accessory.supports5GHz || accessory.ssidCapabilityFlags[AccessoryInfo::INDEX_5GHZ])
        addGuideRow("SPECTRUM_MEASURE_GUIDE_5GHZ_TITLE", GUIDES_5GHZ, settings().channelGuide5GHz);
    if (accessory.supports6E)
        addGuideRow("SPECTRUM_MEASURE_GUIDE_6E_TITLE", GUIDES_6E, settings().channelGuide6E);
    if (settings().enableSSID && accessory.hearsAccessPoints())
        addAccessPointRows();
    return true;
}

float SpectrumMeasureMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.75f, 0.5f, 0.4f, 384);
}

// Rows

MenuRow& SpectrumMeasureMenu::addTitledRow(const char* titleKey) {
    return addRow().centred().title(titleKey, Caption::literal(WIDEST_TITLE));
}

void SpectrumMeasureMenu::addPeaksOnTopRow() {
    const auto makePicker = [] {
        // The heat map is left out, as it has no peaks to bring to the top.
        return WAVE_TYPES.where([](DisplayWaveType type) { return type != Settings::WAVE_HEAT_MAP; })
            .makePicker(getPeakOnTopDisplayWaveType(), setPeakOnTopDisplayWaveType);
    };
    addTitledRow("SPECTRUM_MEASURE_PEAKS_TOP_TITLE")
        .button(
            {[] { return getStringFromDisplayWaveType(getPeakOnTopDisplayWaveType()); }, opens(makePicker)});
}

MenuRow& SpectrumMeasureMenu::addPeakRow(unsigned row) {
    // The setting is looked up again at each movement instead of being captured, since a change of
    // traces or display mode can give the row another count. With no count the movement is
    // ignored.
    const auto setPercent = [row](int percent) {
        if (Shared<std::uint8_t>* count = getPeakSetting(row).count)
            *count = getPeakCountFromPercent(percent);
    };
    return addSliderRow(
               {.title = [row] { return getPeakSetting(row).title; },
                .widestTitle = Caption::literal(WIDEST_TITLE),
                .getPercent = [row] { return getPercentFromPeakCount(getPeakSetting(row).getCount()); },
                .setPercent = setPercent,
                .value = [row] { return std::to_string(getPeakSetting(row).getCount()); },
                .widestValue = Caption::literal("  99"),
                .isCentred = true})
        .enabledWhen([row] { return getPeakSetting(row).count != nullptr; });
}

void SpectrumMeasureMenu::addGuideRow(const char* titleKey, const Guides& guides,
                                      Shared<ChannelGuide>& setting) {
    // Both arguments must outlive the menu, because the button's functions keep referring to them.
    // init passes static guide lists and fields of the shared settings.
    const auto makePicker = [&] {
        return guides.makePicker(setting, [&setting](ChannelGuide guide) { setting = guide; });
    };
    addTitledRow(titleKey).button(
        {[&setting] { return getStringFromChannelGuide(setting); }, opens(makePicker)});
}

void SpectrumMeasureMenu::addAccessPointRows() {
    // init adds these rows only while enableSSID is on. The condition reads it again, so the rows
    // also follow a later change.
    const auto isScanning = [] { return settings().enableSSID.get(); };
    addTitledRow("SPECTRUM_MEASURE_SSID_INFO_BUTTON")
        .offOn(getEnableSsidMeasure, setEnableSsidMeasure, isScanning);
    addRow()
        .centred()
        .title("SPECTRUM_MEASURE_SITE_EVAL_TITLE")
        .button({"SPECTRUM_MEASURE_SITE_EVAL_BUTTON", openReportInput})
        .enabledWhen(isScanning);
}

// Peaks

void SpectrumMeasureMenu::setPeakOnTopDisplayWaveType(DisplayWaveType type) {
    // The heat map is turned into WAVE_NONE here as well, so the rule holds for callers that do
    // not go through the picker.
    settings().peakOnTopWaveType = type == Settings::WAVE_HEAT_MAP ? Settings::WAVE_NONE : type;
}

unsigned char SpectrumMeasureMenu::getPeakCountForDisplayWaveType(DisplayWaveType type) {
    // isLine has to be tested before getKind is used as an index, since other types have no place
    // in peakCounts.
    return Settings::isLine(type) ? settings().peakCounts[Settings::getKind(type)].get() : 0;
}

void SpectrumMeasureMenu::setPeakCountForDisplayWaveType(DisplayWaveType type, unsigned char count) {
    // Types that are not lines are ignored without notice.
    if (Settings::isLine(type))
        settings().peakCounts[Settings::getKind(type)] = count;
}

int SpectrumMeasureMenu::getPercentFromPeakCount(unsigned char count) {
    return PEAK_SCALE.getPercent(count);
}

unsigned char SpectrumMeasureMenu::getPeakCountFromPercent(int percent) {
    // The cast drops any fraction the scale leaves; nothing is rounded here.
    return static_cast<unsigned char>(PEAK_SCALE.getValue(percent));
}

void SpectrumMeasureMenu::updatePeakLabelAndValue(unsigned row) {
    // Rows out of range are ignored. The pointers are null until init has run, so this must not be
    // called earlier.
    if (row < _peakRows.size())
        _peakRows[row]->refreshTexts();
}

std::string SpectrumMeasureMenu::getStringFromDisplayWaveType(DisplayWaveType type) {
    return WAVE_TYPES.getName(type);
}

Settings::DisplayWaveType SpectrumMeasureMenu::getDisplayWaveTypeFromPickerViewIndex(unsigned row) {
    // Rows count in the whole WAVE_TYPES list here, not in the filtered one that addPeaksOnTopRow
    // shows.
    return WAVE_TYPES.getValue(row);
}

unsigned SpectrumMeasureMenu::getPickerViewIndexToDisplayWaveType(DisplayWaveType type) {
    return WAVE_TYPES.getRow(type);
}
