/*
 * Shows the displayed band's access points with their grades in two sections, the optimisation
 * list and the rest. A reload copies the access points and the channel statistics out of the
 * shared state, and the sections are chosen from those copies. Edit mode lives in the shared
 * state; while it is on, a tap stores a pending change and opens an alert, whose dismissal applies
 * the change to the shared statistics and reloads. A reload needs ACCESS_POINT_DATA, which
 * toggleEditMode() and applyPendingChange() take around it.
 */
#include "analyser/tables/SSIDUtilizationTableLayer.h"

#include "analyser/Program.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/recording/ChannelUtilization.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"
#include "analyser/tables/ColumnTexts.h"
#include "analyser/tables/SSIDTableViewCell.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"

using namespace engine;

namespace {

/// The texts around a change of the optimisation list.
struct ChangeKeys {
    const char* title;
    const char* question;
    const char* button;
    // Title of the notice that appears when the list does not take the change.
    const char* failure;
};
constexpr ChangeKeys ADD_KEYS{
    "SSID_UTILIZATION_TABLE_ADD_SSID_CONFIRM_TITLE", "SSID_UTILIZATION_TABLE_ADD_SSID_CONFIRM_MSG",
    "SSID_UTILIZATION_TABLE_ADD_ALERT_BUTTON", "SSID_UTILIZATION_TABLE_ADD_SSID_ERROR_ALERT_TITLE"};
constexpr ChangeKeys REMOVE_KEYS{
    "SSID_UTILIZATION_TABLE_REMOVE_SSID_CONFIRM_TITLE", "SSID_UTILIZATION_TABLE_REMOVE_SSID_CONFIRM_MSG",
    "SSID_UTILIZATION_TABLE_REMOVE_ALERT_BUTTON", "SSID_UTILIZATION_TABLE_REMOVE_SSID_ERROR_ALERT_TITLE"};

AppState& state() {
    return *AppState::sharedInstance();
}

const char* getBandTitleKey(SpectrumSettings::DisplayFrequencyBand band) {
    switch (band) {
    case SpectrumSettings::BAND_2P4GHZ:
        return "SSID_UTILIZATION_TABLE_2_4GHZ_SECTION";
    case SpectrumSettings::BAND_5GHZ:
        return "SSID_UTILIZATION_TABLE_5GHZ_SECTION";
    default:
        return "SSID_UTILIZATION_TABLE_SECTION";
    }
}

} // namespace

// forScreenType() picks one of these in the constructor, so their order has to follow that of the
// screen types.
const std::array<AccessPointPanel::Metrics, 4> SSIDUtilizationTableLayer::METRICS{{
    {16, 13, 32.5f, 16, 5, 26, true},
    {14, 10, 18, 16, 5, 24, false},
    {16, 13, 26, 18, 3, 28, false},
    {16, 13, 26, 18, 3, 28, false},
}};

SSIDUtilizationTableLayer::SSIDUtilizationTableLayer()
    : AccessPointPanel(forScreenType(METRICS), {state().spectrumSettings.utilizationSortCriteria,
                                                state().spectrumSettings.utilizationSortOrder,
                                                state().misc.ssidUtilizationTableReloadRequested}) {}

SSIDUtilizationTableLayer* SSIDUtilizationTableLayer::create() {
    auto* table = new SSIDUtilizationTableLayer;
    return finishCreate(table, table->init());
}

// Building

bool SSIDUtilizationTableLayer::init() {
    if (!Layer::init())
        return false;
    // The flag is in the shared state and can outlive a table. A new table starts with a button
    // that offers to edit, so the flag has to be off.
    setEditMode(false);
    addFrame(
        " " + AppState::getLocalizedString("SSID_UTILIZATION_TABLE_EDIT_BUTTON") + " ",
        [this] { toggleEditMode(); }, [this] { close(); });
    // Title and grading indicator line up with the middle of the corner button, so the frame has
    // to be there first.
    const float y = getCornerButton()->getBoundingBox().getMidY();
    addTitle(y);
    addGradingIndicator(y);
    addTable(getColumns());
    return true;
}

void SSIDUtilizationTableLayer::addTitle(float y) {
    const char* key =
        getMetrics().compact ? "SSID_UTILIZATION_TABLE_COMPACT_TITLE" : "SSID_UTILIZATION_TABLE_TITLE";
    Label* title = Label::createWithTTF(AppState::getLocalizedString(key), AppState::FONT_BOLD,
                                        getMetrics().titleFontSize);
    title->setPosition(getContentBox().getMidX(), y);
    addChild(title);
}

// Works from right to left, since the label's width depends on the language. With the box ending
// at 400, a close button of 26 and a label 100 wide, the label spans 269 to 369, and an outer
// wheel 30 wide is centred at 269 - 5 - 15 = 249.
void SSIDUtilizationTableLayer::addGradingIndicator(float y) {
    constexpr int Z_ORDER = 10;
    constexpr float GAP = 5;

    Label* label = Label::createWithTTF(AppState::getLocalizedString("SSID_UTILIZATION_TABLE_GRADING"),
                                        AppState::FONT_REGULAR, getMetrics().fontSize);
    label->setAnchorPoint(Vec2::ANCHOR_MIDDLE_RIGHT);
    label->setPosition(getContentBox().getMaxX() - getMetrics().closeButtonSize - GAP, y);

    Sprite* outerWheel = createOuterWheel();
    outerWheel->setPosition(label->getBoundingBox().getMinX() - GAP - outerWheel->getContentSize().width / 2,
                            y);
    Sprite* innerWheel = createInnerWheel();
    innerWheel->setPosition(outerWheel->getPosition());

    _gradingIndicator = {label, outerWheel, innerWheel};
    for (Node* part : _gradingIndicator)
        addChild(part, Z_ORDER);
}

std::vector<AccessPointPanel::Column> SSIDUtilizationTableLayer::getColumns() const {
    // The samples only reserve room, their arrows for the mark of the sorting.
    const Column ssid{"SSID_TABLE_HEADER_SSID", Criteria::SORT_SSID};
    const float gradeWidth = measure("  GRADE⬆︎  ");
    // Compact rows put percentage and letter into one column, so there is no SORT_GRADE column
    // here, and layOutCell() must not place anything in it.
    if (getMetrics().compact) {
        return {ssid,
                {"SSID_TABLE_HEADER_RSSI", Criteria::SORT_RSSI, 3 * measure("RSSI⬆︎")},
                {"SSID_TABLE_HEADER_CHANNEL", Criteria::SORT_CHANNEL, measure("  CH.⬆︎  ")},
                {"SSID_UTILIZATION_TABLE_HEADER_COMPACT_GRADE_PERCENT", Criteria::SORT_GRADE_PERCENT,
                 gradeWidth}};
    }
    return {ssid,
            {"SSID_TABLE_HEADER_RSSI", Criteria::SORT_RSSI, measure("ZZZZZZZZZZZZZZZZ")},
            {"SSID_UTILIZATION_TABLE_HEADER_CHANNEL", Criteria::SORT_CHANNEL, measure("  CHANNEL⬆︎  ")},
            {"SSID_UTILIZATION_TABLE_HEADER_GRADE_PERCENT", Criteria::SORT_GRADE_PERCENT,
             measure("  GRADE %⬆︎  ")},
            {"SSID_UTILIZATION_TABLE_HEADER_GRADE", Criteria::SORT_GRADE, gradeWidth}};
}

void SSIDUtilizationTableLayer::close() {
    if (MainScene* scene = program::getMainScene())
        scene->removeSSIDUtilizationTable();
    else
        removeFromParent();
}

void SSIDUtilizationTableLayer::onExit() {
    // Left on, it would hold up the access points with nothing on show to say why.
    setEditMode(false);
    AccessPointPanel::onExit();
}

// Rows

void SSIDUtilizationTableLayer::reloadData() {
    AccessPointPanel::reloadData();
    checkAndShowGradingPopover();
}

void SSIDUtilizationTableLayer::checkAndShowGradingPopover() {
    const SpectrumSettings& settings = state().spectrumSettings;
    const SpectrumSettings::DisplayFrequencyBand band = settings.frequencyBand;
    // Outside these two bands the wheels stay hidden, however many sweeps are still to come.
    const bool getsGrades = band == SpectrumSettings::BAND_2P4GHZ || band == SpectrumSettings::BAND_5GHZ;
    for (Node* part : _gradingIndicator)
        setShown(part, settings.enableSSID && getsGrades && getSweepsUntilGrading(state()) > 0);
}

void SSIDUtilizationTableLayer::loadSSIDIndexVectors() {
    const SpectrumSettings::DisplayFrequencyBand band = state().spectrumSettings.frequencyBand;
    // Makes the test for one section. The band part compares two yes-or-no answers: with 2.4 GHz
    // displayed it passes the access points of that band, otherwise those of any other. An access
    // point that passes it lands in exactly one section, as the two tests differ only in the flag.
    // Band and flag are captured by value, since the inner lambda outlives the call that made it.
    const auto whoseOptimizedIs = [this, band](bool optimized) {
        return [this, band, optimized](const AccessPoint& heard) {
            return (heard.band == AccessPointBand::Band2p4GHz) == (band == SpectrumSettings::BAND_2P4GHZ) &&
                   isAccessPointInOptimizedList(&heard) == optimized;
        };
    };
    copyAccessPoints();
    // The selection has to be copied before the sections are made, because their test looks it up
    // in _statistics.
    _statistics = state().wifiChannelStatistics;
    addSection("SSID_UTILIZATION_TABLE_OPTIMIZATION_SECTION",
               getEditMode() ? "SSID_UTILIZATION_TABLE_SELECT" : "SSID_UTILIZATION_TABLE_PRESS_EDIT",
               whoseOptimizedIs(true));
    addSection(getBandTitleKey(band), "SSID_UTILIZATION_TABLE_NO_SSID", whoseOptimizedIs(false));
}

bool SSIDUtilizationTableLayer::isAccessPointInOptimizedList(const AccessPoint* accessPoint) const {
    // Looks in the copy, so between reloads the answer stays in step with the rows on show.
    return accessPoint && _statistics.isSelected(accessPoint->bssid.data());
}

void SSIDUtilizationTableLayer::fillCell(SSIDTableViewCell& cell, const AccessPoint& accessPoint) const {
    cell.getChannelLabel()->setString(isAccessPointInOptimizedList(&accessPoint)
                                          ? getChannelAdviceText(accessPoint)
                                          : getChannelText(accessPoint));
    // The two labels that this table has no other use for.
    const GradeColumns grade = getGradeColumns(accessPoint);
    cell.getFrequencyLabel()->setString(getMetrics().compact ? grade.both : grade.percent);
    cell.getCountLabel()->setString(grade.letter);
}

void SSIDUtilizationTableLayer::layOutCell(SSIDTableViewCell& cell) const {
    using enum Criteria;
    const float y = getMetrics().rowHeight / 2;
    placeSSID(cell, y);
    placeSignal(cell, y);
    place(cell.getChannelLabel(), SORT_CHANNEL, Align::MIDDLE, y);
    place(cell.getFrequencyLabel(), SORT_GRADE_PERCENT, Align::MIDDLE, y);
    if (!getMetrics().compact)
        place(cell.getCountLabel(), SORT_GRADE, Align::MIDDLE, y);
}

Color4B SSIDUtilizationTableLayer::getRowColor() const {
    constexpr Color4B EDIT_COLOR(100, 100, 100, 127);
    return getEditMode() ? EDIT_COLOR : AccessPointPanel::getRowColor();
}

// Editing

void SSIDUtilizationTableLayer::setEditMode(bool editing) {
    state().misc.ssidUtilizationTableEditMode = editing;
}

bool SSIDUtilizationTableLayer::getEditMode() {
    return state().misc.ssidUtilizationTableEditMode;
}

void SSIDUtilizationTableLayer::toggleEditMode() {
    // Flipped first: the button title and the text of the first section both depend on the mode,
    // and the reload below brings the section up to date.
    setEditMode(!getEditMode());
    getCornerButton()->setTitleText(AppState::getLocalizedString(
        getEditMode() ? "SSID_UTILIZATION_TABLE_DONE_BUTTON" : "SSID_UTILIZATION_TABLE_EDIT_BUTTON"));
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    reloadData();
}

void SSIDUtilizationTableLayer::tableCellTouched(extension::TableView* table,
                                                 extension::TableViewCell* cell) {
    AccessPointPanel::tableCellTouched(table, cell);
    // A row without an access point gives null and is ignored, as is a tap outside edit mode; the
    // base class has seen the tap by then.
    const AccessPoint* tapped = getAccessPointInRow(cell->getIdx());
    if (!tapped || !getEditMode())
        return;
    // The BSSID is copied, not the pointer, as a reload may replace the rows while the alert is
    // open. The direction is settled now too, so that the answer applies to the question that was
    // shown.
    _pendingBssid = tapped->bssid;
    _pendingAdd = !isAccessPointInOptimizedList(tapped);

    const ChangeKeys& keys = _pendingAdd ? ADD_KEYS : REMOVE_KEYS;
    AlertViewLayer::showQuestion(this, keys.title, keys.question, {keys.button}, "ALERTVIEW_CANCEL",
                                 {getOneLineText(tapped->getSSID())});
}

void SSIDUtilizationTableLayer::alertViewLayerDidDismiss(AlertViewLayer*, int index) {
    // Index 0 is the one button passed to showQuestion(). Another index ends the test before
    // applyPendingChange() runs, so cancelling neither changes the list nor shows the failure
    // notice.
    if (index == 0 && !applyPendingChange())
        AlertViewLayer::showNotice((_pendingAdd ? ADD_KEYS : REMOVE_KEYS).failure, "");
}

// Changes the shared statistics, not the copy in _statistics; the reload then refreshes the copy
// and moves the row to its other section. When the list refuses the change, no reload is needed.
// The lock ends with this method, so the failure notice opens without it.
bool SSIDUtilizationTableLayer::applyPendingChange() {
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    WifiChannelStatistics& statistics = state().wifiChannelStatistics;
    const bool changed = _pendingAdd ? statistics.addBssidToSelectedList(_pendingBssid.data())
                                     : statistics.removeBssidFromSelectedList(_pendingBssid.data());
    if (changed)
        reloadData();
    return changed;
}
