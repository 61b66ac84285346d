/*
 * Lets the user fill in name, address and access point, and checks whether a report can be made
 * before it starts one. Input menus and alerts answer later through the delegate methods, so
 * _editing and _refusedName keep what the next answer belongs to. The picker and its title work on
 * copies in _accessPoints, which loadSSID renews whenever the picker is made. generateReport
 * refuses, starts the evaluation, or waits for a grade; that wait ends in the flag
 * siteEvaluationRequested.
 */
#include "analyser/report/AccountMenu.h"

#include "analyser/Program.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "analyser/recording/ChannelUtilization.h"
#include "analyser/report/CharacterCuts.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/MiddleEllipsis.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"
#include "engine/director/Director.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

using namespace engine;

namespace {

constexpr MiddleEllipsis ACCOUNT_ELLIPSIS{17, 7, 7};

/// Like MiddleEllipsis, but it counts bytes, which suits a mixture of narrow and wide letters better.
std::string shortenBytes(const std::string& text, std::size_t limit, std::size_t head, std::size_t tail) {
    if (text.size() <= limit)
        return text;
    // The head's end moves back and the tail's start moves on, so a character at either cut is
    // dropped whole. With 25, 11 and 11, a text of 26 plain letters becomes 11 + 3 + 11 = 25
    // bytes. The tail must not exceed the limit, or the subtraction could wrap around.
    return text.substr(0, moveBeforeCharacter(text, head)) + "..." +
           text.substr(moveBehindCharacter(text, text.size() - tail));
}

std::string getAccountTitle(const std::string& text) {
    return text.empty() ? " " : ACCOUNT_ELLIPSIS.shorten(text); // a button is as high as its title
}

std::string getNetworkName(const std::string& ssid) {
    const std::string name = getOneLineText(ssid);
    return name.empty() ? AppState::getLocalizedString("ACCOUNT_MENU_HIDDEN_SSID") : name;
}

std::string getPickerText(const AccessPoint& accessPoint) {
    // The tail keeps far more than the head, because access points of one network share its name
    // and differ in the address at the end.
    return shortenBytes(getNetworkName(accessPoint.getSSID()) + " [" + getBssidText(accessPoint.bssid) + "]",
                        29, 4, 23);
}

void showInput(LabelInputMenuDelegate* delegate, const std::string& text, const char* titleKey,
               const char* placeholderKey) {
    constexpr float DROP = 20;
    const Director* director = Director::getInstance();
    const Rect visible(director->getVisibleOrigin(), director->getVisibleSize());
    LabelInputMenu::showFromTop(delegate, text, titleKey, placeholderKey)
        ->setPosition(visible.getMidX(), visible.getMaxY() - DROP);
}

struct Refusal {
    const char* titleKey;
    const char* messageKey;
};

// The first reason that applies is the one shown, so the order of the tests counts. A result of
// nothing also means that measured holds an access point, which generateReport relies on.
std::optional<Refusal> findRefusal(const AppState& state, const std::optional<AccessPoint>& measured) {
    constexpr Refusal WRONG_BAND{"ACCOUNT_MENU_WRONG_BAND_ALERT_TITLE", "ACCOUNT_MENU_WRONG_BAND_ALERT_MSG"};
    const SpectrumSettings::DisplayFrequencyBand band = state.spectrumSettings.frequencyBand;
    if (!state.misc.isAccessoryConnected && state.demoState.internalSSID)
        return Refusal{"ACCOUNT_MENU_INTERNAL_HDWR_ALERT_TITLE", "ACCOUNT_MENU_INTERNAL_HDWR_ALERT_MSG"};
    if (!state.misc.ssidMeasureState.isSet())
        return Refusal{"ACCOUNT_MENU_NO_SSID_ALERT_TITLE", "ACCOUNT_MENU_NO_SSID_ALERT_MSG"};
    if (band == SpectrumSettings::BAND_SUB1GHZ)
        return WRONG_BAND;
    if (!measured)
        return Refusal{"ACCOUNT_MENU_SSID_ABSENT_ALERT_TITLE", "ACCOUNT_MENU_SSID_ABSENT_ALERT_MSG"};
    if (!state.isInDisplayedBand(*measured)) {
        return Refusal{"ACCOUNT_MENU_SSID_BAND_WRONG_ALERT_TITLE",
                       band == SpectrumSettings::BAND_5GHZ ? "ACCOUNT_MENU_SSID_BAND_WRONG_5GHZ_ALERT_MSG"
                                                           : "ACCOUNT_MENU_SSID_BAND_WRONG_2_4GHZ_ALERT_MSG"};
    }
    if (band == SpectrumSettings::BAND_6GHZ) // no grade would ever come
        return WRONG_BAND;
    return std::nullopt;
}

} // namespace

AccountMenu* AccountMenu::create() {
    auto* menu = new AccountMenu;
    return finishCreate(menu, menu->init());
}

bool AccountMenu::init() {
    if (!PickerRowMenu::init())
        return false;
    const Caption widest = Caption("ACCOUNT_MENU_NAME_TITLE").followedBy(" ");
    addRow()
        .title("ACCOUNT_MENU_NAME_TITLE", widest)
        .button({[] { return getAccountTitle(getAccountName()); }, [this] { editName(getAccountName()); }});
    addRow()
        .title("ACCOUNT_MENU_ADDRESS_TITLE", widest)
        .button({[] { return getAccountTitle(getAccountLocation()); }, [this] { editAddress(); }});
    addRow()
        .title("ACCOUNT_MENU_SSID_TITLE", widest)
        .button({[this] { return shortenBytes(getAccessPointTitle(), 25, 11, 11); },
                 opens([this] { return makeAccessPointPicker(); })});
    addRow().button({"ACCOUNT_MENU_GENERATE_REPORT_BUTTON", [this] { generateReport(); }});
    return true;
}

float AccountMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.75f, 0.5f, 0.4f, 384);
}

// The account

void AccountMenu::editName(const std::string& text) {
    // Set for labelInputMenuWillExit, which learns from it alone whose text it gets. The text is a
    // parameter, so that a refused name can be offered again instead of the stored one.
    _editing = Editing::NAME;
    showInput(this, text, "ACCOUNT_MENU_NAME_LABEL_INPUT_TITLE", "ACCOUNT_MENU_NAME_LABEL_INPUT_PLACEHOLDER");
}

void AccountMenu::editAddress() {
    _editing = Editing::ADDRESS;
    showInput(this, getAccountLocation(), "ACCOUNT_MENU_ADDRESS_LABEL_INPUT_TITLE",
              "ACCOUNT_MENU_ADDRESS_LABEL_INPUT_PLACEHOLDER");
}

void AccountMenu::labelInputMenuWillExit(LabelInputMenu* input) {
    const std::string text = input->getString();
    // Reset at once, so that an exit without an edit under way stores nothing.
    const Editing edited = std::exchange(_editing, Editing::NOTHING);
    if (edited == Editing::ADDRESS) {
        setAccountLocation(text);
    } else if (edited == Editing::NAME) {
        // The name becomes part of the report's file name.
        if (text.find_first_of("/\\\x7F") == std::string::npos) {
            setAccountName(text);
        } else {
            // The account keeps its former name meanwhile. alertViewLayerDidDismiss opens the
            // input again with this text, unless the alert is cancelled.
            _refusedName = text;
            AlertViewLayer::showRefusal(this, "ACCOUNT_MENU_INVALID_CHARACTER_ALERT_TITLE",
                                        "ACCOUNT_MENU_INVALID_CHARACTER_ALERT_MSG");
        }
    }
    setNeedContentUpdate();
}

// The access point

void AccountMenu::loadSSID() {
    // Whole copies are kept instead of the state's pointers, because the picker and the title read
    // them after the lock is released.
    _accessPoints.clear();
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    for (const AccessPoint* accessPoint : state().accessPoints) {
        if (state().isInDisplayedBand(*accessPoint))
            _accessPoints.push_back(*accessPoint);
    }
}

int AccountMenu::getPickerViewIndexUsingBssid(const unsigned char* bssid) const {
    const auto found = std::ranges::find_if(_accessPoints, [bssid](const AccessPoint& accessPoint) {
        // Compares as many bytes as an access point's bssid has, so the pointer must lead to at
        // least that many. Null matches nothing and gives -1.
        return bssid && std::equal(accessPoint.bssid.begin(), accessPoint.bssid.end(), bssid);
    });
    return found == _accessPoints.end() ? -1 : static_cast<int>(found - _accessPoints.begin());
}

Picker AccountMenu::makeAccessPointPicker() {
    // Must come first: the row to preselect and the rows of the picker are all indices into this
    // list.
    loadSSID();
    const int measured = getPickerViewIndexUsingBssid(state().misc.ssidMeasureState.bssid.data());
    const auto choose = [this](unsigned row) {
        // The list may be empty and still report a row; a default AccessPoint is handed on then.
        const AccessPoint chosen = row < _accessPoints.size() ? _accessPoints[row] : AccessPoint();
        state().misc.ssidMeasureState.setAccessPoint(&chosen);
    };
    // An access point that is not in the list has index -1, and the picker then starts at row 0.
    return Picker::makeList(
        static_cast<unsigned>(_accessPoints.size()),
        [this](unsigned row) { return getPickerText(_accessPoints[row]); }, std::max(measured, 0), choose);
}

std::string AccountMenu::getStringForElement(unsigned column, unsigned row) {
    // The picker's text function indexes _accessPoints without a check, so a row beyond the column
    // is answered here.
    return row < getNumberOfRowsPerColumn(column) ? PickerRowMenu::getStringForElement(column, row)
                                                  : "UNKNOWN";
}

std::string AccountMenu::getAccessPointTitle() const {
    const MiscellaneousSettingsAndInfo::SSIDMeasureState& measured = state().misc.ssidMeasureState;
    // While the list is empty or lacks the access point, the name comes from the measure state
    // itself. A choice made in another band thus keeps its title.
    if (const int index = getPickerViewIndexUsingBssid(measured.bssid.data()); index >= 0)
        return getNetworkName(_accessPoints[index].getSSID());
    return measured.isSet() ? getNetworkName(measured.getSSID())
                            : AppState::getLocalizedString("ACCOUNT_MENU_SELECT_ACCESS_POINT");
}

// The report

void AccountMenu::generateReport() {
    // One copy serves both the refusal and the test of the grade, so the two cannot disagree about
    // the access point.
    const std::optional<AccessPoint> measured = state().copyMeasuredAccessPoint();
    if (const std::optional<Refusal> refusal = findRefusal(state(), measured))
        AlertViewLayer::showNotice(refusal->titleKey, refusal->messageKey);
    else if (!measured->isGraded)
        waitForGrade();
    else if (MainScene* scene = program::getMainScene())
        scene->performSiteEvaluationSequence();
}

void AccountMenu::waitForGrade() {
    const float sweepPeriod = state().getAccessoryInfo().sweepPeriod[state().spectrumSettings.getBandIndex()];
    // Three sweeps of 2.5 seconds make 7.5, which the question shows as 8, rounded up so as not to
    // promise too little.
    const float seconds = static_cast<float>(getSweepsUntilGrading(state())) * sweepPeriod;
    // Nothing is left to wait for, so the request is made without asking, just as if the user had
    // agreed to wait.
    if (seconds <= 0) {
        state().misc.siteEvaluationRequested = true;
        return;
    }
    AlertViewLayer::showQuestion(this, "ACCOUNT_MENU_WAIT_FOR_UTILIZATION_ALERT_TITLE",
                                 "ACCOUNT_MENU_WAIT_FOR_UTILIZATION_ALERT_MSG", {"ALERTVIEW_WAIT"},
                                 "ALERTVIEW_CANCEL",
                                 {AppState::getStringFromFloatWithPrecision(std::ceil(seconds), 0)});
}

void AccountMenu::alertViewLayerDidDismiss(AlertViewLayer*, int index) {
    // Taken out before the test for cancelling. A name left behind would make the next answer to
    // the waiting question open the name input.
    const std::string refused = std::exchange(_refusedName, "");
    if (index == AlertViewLayer::CANCEL_INDEX)
        return;
    // Both alerts of this menu end here, and the refused name tells them apart. It cannot be empty
    // after a refusal, since it holds at least one forbidden character.
    if (!refused.empty())
        editName(refused);
    else
        state().misc.siteEvaluationRequested = true;
}
