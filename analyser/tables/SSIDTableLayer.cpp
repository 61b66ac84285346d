/*
 * Shows the access points of 2.4 and 5 GHz in two sections, with one line per access point or, on
 * the compact screen type, two. init() adds the frame, then the info label and then the table,
 * whose first load already writes to that label. At each reload the base class calls loadRows()
 * for the sections and updateHeaderAndInfo() for the counts, and it calls fillCell() and
 * layOutCell() whenever the table view needs a cell. The columns and the cell layout both depend
 * on the compact flag and have to match.
 */
#include "analyser/tables/SSIDTableLayer.h"

#include "analyser/Program.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"
#include "analyser/tables/ColumnTexts.h"
#include "analyser/tables/SSIDTableViewCell.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

AppState& state() {
    return *AppState::sharedInstance();
}

void clearAccessPoints() {
    // Called from the button without any lock held by this class. The panel shows its own copy, so
    // its rows stay until the next reload.
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    state().clearSpectrumSSIDData();
}

} // namespace

// The compact entry has rows twice as high as the others, for the two lines of layOutInTwoLines().
const std::array<AccessPointPanel::Metrics, 4> SSIDTableLayer::METRICS{{
    {16, 13, 52, 16, 5, 26, true},
    {14, 10, 25, 16, 5, 24, false},
    {16, 13, 26, 18, 3, 28, false},
    {16, 13, 26, 18, 3, 28, false},
}};

// The base class keeps references to these settings, so a tap on a header changes the program's
// own sorting, which outlasts the table.
SSIDTableLayer::SSIDTableLayer()
    : AccessPointPanel(forScreenType(METRICS),
                       {state().spectrumSettings.ssidSortCriteria, state().spectrumSettings.ssidSortOrder,
                        state().misc.ssidTableReloadRequested}) {}

SSIDTableLayer* SSIDTableLayer::create() {
    auto* table = new SSIDTableLayer;
    return finishCreate(table, table->init());
}

bool SSIDTableLayer::init() {
    if (!Layer::init())
        return false;
    addFrame(AppState::getLocalizedString("SSID_TABLE_CLEAR_BUTTON"), clearAccessPoints, [this] { close(); });

    const Rect clearButton = getCornerButton()->getBoundingBox();
    // Has to exist before addTable(), whose first reload calls updateHeaderAndInfo() and sets its
    // text.
    _infoLabel = Label::createWithTTF("", AppState::FONT_REGULAR, getMetrics().titleFontSize);
    _infoLabel->setAnchorPoint(Vec2::ANCHOR_MIDDLE_LEFT);
    _infoLabel->setPosition(clearButton.getMaxX() + getMetrics().gap, clearButton.getMidY());
    addChild(_infoLabel);

    addTable(getColumns());
    return true;
}

// The order returned is the order on the screen. The compact table has only four columns, and the
// other values go into their lower lines.
std::vector<AccessPointPanel::Column> SSIDTableLayer::getColumns() const {
    // The samples only reserve room, their arrows for the mark of the sorting.
    Column security{"SSID_TABLE_HEADER_SECURITY", Criteria::SORT_SECURITY};
    const Column ssid{"SSID_TABLE_HEADER_SSID", Criteria::SORT_SSID};
    Column rssi{"SSID_TABLE_HEADER_RSSI", Criteria::SORT_RSSI};
    const Column channel{"SSID_TABLE_HEADER_CHANNEL", Criteria::SORT_CHANNEL, measure("  CH.⬆︎  ")};
    if (getMetrics().compact) {
        security.width = measure(" SEC.⬆︎ ");
        // Wide enough for more than its header: the column holds the bar and the level, and below
        // them the mode and the frequency.
        rssi.width = 3 * measure("RSSI⬆︎");
        return {security, ssid, rssi, channel};
    }

    // The factor makes room for the lock, which stands to the left of the text.
    security.width = 1.5f * measure("  SEC.⬆︎  ");
    const bool isNarrow = state().misc.screenType == MiscellaneousSettingsAndInfo::SCREEN_1;
    // What exceeds the level text goes to the bar, so the longer sample means a longer bar.
    rssi.width = measure(isNarrow ? "  ZZZZZZZZZZZZ" : "  ZZZZZZZZZZZZZZZZZZZ ");
    // The wider of the header and an address as fillCell() writes it, in brackets and in the
    // cells' font. An address of 102.6 needs 112.6 with its padding, which is cut to 112 if the
    // header needs less.
    const float bssidWidth =
        std::trunc(std::max(measure("[XX:XX:XX:XX:XX:XX]", getMetrics().cellFontSize) + 2 * CELL_PADDING,
                            measure("  BSSID⬆︎  ")));
    return {security,
            {"SSID_TABLE_HEADER_MODE", Criteria::SORT_MODE, measure("  MODE.⬆︎  ")},
            ssid,
            rssi,
            {"SSID_TABLE_HEADER_BSSID", Criteria::SORT_BSSID, bssidWidth},
            channel,
            {"SSID_TABLE_HEADER_FREQUENCY", Criteria::SORT_FREQUENCY, measure("  FREQ.⬆︎  ")},
            {"SSID_TABLE_HEADER_COUNT", Criteria::SORT_COUNT, measure("  CNT.⬆︎  ")}};
}

void SSIDTableLayer::close() {
    MainScene* scene = program::getMainScene();
    if (!scene)
        return removeFromParent();
    // The panel may be out of the scene after this, so the rest reads only the program's state and
    // none of the panel's members.
    scene->removeSSIDTable();

    // An accessory that cannot do both has done nothing but scan while the table was on show.
    const SpectrumSettings& settings = state().spectrumSettings;
    if (settings.enableSSID && settings.ssidRefreshRate == 0 &&
        !state().getAccessoryInfo().concurrentSSIDAndSpectrum)
        program::sendSettingsAndScan();
}

void SSIDTableLayer::updateHeaderAndInfo() {
    AccessPointPanel::updateHeaderAndInfo();
    // The localized text is a format, so each translation has to take these two values with their
    // types and in this order. The first counts the whole copied list, including access points of
    // a band without a section.
    _infoLabel->setString(AppState::string_format(AppState::getLocalizedString("SSID_TABLE_INFO_LABEL"),
                                                  getAccessPointCount(),
                                                  state().misc.receivedScanCount.get()));
}

void SSIDTableLayer::loadSSIDIndices() {
    std::array sections{std::pair(AccessPointBand::Band2p4GHz, "SSID_TABLE_2_4GHZ_SECTION"),
                        std::pair(AccessPointBand::Band5GHz, "SSID_TABLE_5GHZ_SECTION")};
    // For any other setting 2.4 GHz stays first.
    if (state().spectrumSettings.frequencyBand == SpectrumSettings::BAND_5GHZ)
        std::ranges::reverse(sections);

    // Comes before the sections, as it empties the rows. Nothing is sorted here: within a section
    // the access points keep the order of the state's list. One of another band belongs to neither
    // section and gets no row.
    copyAccessPoints();
    for (const auto& [band, titleKey] : sections)
        addSection(titleKey, "SSID_TABLE_NO_SSID",
                   [band](const AccessPoint& heard) { return heard.band == band; });
}

// Cells

void SSIDTableLayer::fillCell(SSIDTableViewCell& cell, const AccessPoint& accessPoint) const {
    // The lock's visibility is decided here and not by the layouts, which only position it. They
    // don't use place() for it, because that would show it for open networks too.
    setShown(cell.getSecurityImageView(), isLocked(accessPoint));
    cell.getSecurityLabel()->setString(getSecurityText(accessPoint));
    cell.getModeLabel()->setString(getModeText(accessPoint));
    cell.getBSSIDLabel()->setString("[" + getBssidText(accessPoint.bssid) + "]");
    cell.getChannelLabel()->setString(getChannelText(accessPoint));
    cell.getFrequencyLabel()->setString(getFrequencyText(accessPoint));
    cell.getCountLabel()->setString(std::to_string(accessPoint.seenCount));
}

void SSIDTableLayer::layOutCell(SSIDTableViewCell& cell) const {
    if (getMetrics().compact)
        layOutInTwoLines(cell);
    else
        layOutInOneLine(cell);
}

void SSIDTableLayer::layOutInOneLine(SSIDTableViewCell& cell) const {
    using enum Criteria;
    constexpr float LOCK_CLEARANCE = 4;
    const float y = getMetrics().rowHeight / 2;

    ui::ImageView* lock = cell.getSecurityImageView();
    const Size lockSize = lock->getVirtualRendererSize();
    // Only ever made smaller: in a row of 26 there is room for 22, so a lock 44 high gets a scale
    // of 0.5 and one 20 high keeps its size.
    lock->setScale(std::min((getMetrics().rowHeight - LOCK_CLEARANCE) / lockSize.height, 1.0f));
    lock->setAnchorPoint(Vec2::ANCHOR_MIDDLE_LEFT);
    lock->setPosition(Vec2(CELL_PADDING, y));
    place(cell.getSecurityLabel(), SORT_SECURITY, Align::MIDDLE, y);
    // Moves the text from the middle of the column to the middle of what the lock leaves: with a
    // lock of 20 in a column of 80, from 40 to 50. It has to follow place(), which sets the
    // position too. It applies without a lock as well, so the texts of all rows line up.
    cell.getSecurityLabel()->setPositionX((lockSize.width + getColumnWidth(SORT_SECURITY)) / 2);

    place(cell.getModeLabel(), SORT_MODE, Align::MIDDLE, y);
    placeSSID(cell, y);
    placeSignal(cell, y);
    place(cell.getBSSIDLabel(), SORT_BSSID, Align::MIDDLE, y);
    place(cell.getChannelLabel(), SORT_CHANNEL, Align::RIGHT, y);
    place(cell.getFrequencyLabel(), SORT_FREQUENCY, Align::RIGHT, y);
    place(cell.getCountLabel(), SORT_COUNT, Align::RIGHT, y);
}

void SSIDTableLayer::layOutInTwoLines(SSIDTableViewCell& cell) const {
    using enum Criteria;
    // Heights count from the row's lower edge: in a row of 52 the lines have their middles at 39
    // and 13.
    const float upper = 0.75f * getMetrics().rowHeight;
    const float lower = 0.25f * getMetrics().rowHeight;

    cell.getSecurityImageView()->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    cell.getSecurityImageView()->setPosition(Vec2(getColumnWidth(SORT_SECURITY) / 2, upper));
    placeSSID(cell, upper);
    placeSignal(cell, upper);
    place(cell.getChannelLabel(), SORT_CHANNEL, Align::RIGHT, upper);

    place(cell.getSecurityLabel(), SORT_SECURITY, Align::MIDDLE, lower);
    // The compact table has no columns for the address, mode, frequency and count, and place() can
    // only find those it has. So they are placed by the column above them, with mode and frequency
    // at opposite sides of the signal column.
    place(cell.getBSSIDLabel(), SORT_SSID, Align::RIGHT, lower);
    place(cell.getModeLabel(), SORT_RSSI, Align::LEFT, lower);
    place(cell.getFrequencyLabel(), SORT_RSSI, Align::RIGHT, lower);
    place(cell.getCountLabel(), SORT_CHANNEL, Align::RIGHT, lower);
}
