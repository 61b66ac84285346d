/*
 * Runs the delete, rename and e-mail buttons above the wheel of user files, and splits each change
 * to a file into a question and a finishing step. Before an alert opens, _pendingAction notes what
 * it is about, and alertViewLayerDidDismiss takes the note back and carries it out. A rename goes
 * from the centred name through the text input, the checks and a confirmation to the file system.
 * A refused name leads back to the input with the name that was refused. The wheel is rebuilt
 * after a deletion and after a successful rename.
 */
#include "analyser/menus/files/DataLogPickerViewMenu.h"

#include "analyser/acquisition/DataLogger.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/state/UserFiles.h"
#include "engine/files/FileUtils.h"
#include "engine/window/Application.h"

using namespace engine;

namespace {

// Both questions list their confirming button first, so 0 is the OK of the deletion as well as the
// Yes of the rename. A new button has to go behind it.
constexpr int YES_INDEX = 0;

} // namespace

DataLogPickerViewMenu* DataLogPickerViewMenu::create() {
    auto* menu = new DataLogPickerViewMenu;
    return finishCreate(menu, menu->init());
}

bool DataLogPickerViewMenu::init() {
    if (!FileWheelMenu::init())
        return false;
    getButtonRow()
        .button({"DATALOG_DELETE_BUTTON", [this] { deleteSelectedFile(); }})
        .button({.title = "DATALOG_EMAIL_BUTTON",
                 .action = [this] { emailSelectedFile(); },
                 .isEnabled = [] { return false; }}) // the desktop has no way to hand a mail over
        .button({"DATALOG_RENAME_BUTTON", [this] { renameSelectedFile(); }});
    return true;
}

MiddleEllipsis DataLogPickerViewMenu::getEllipsis() const {
    const bool isSmall = AppState::sharedInstance()->misc.screenType == ScreenType::SCREEN_0;
    return isSmall ? MiddleEllipsis{37, 8, 26} : MiddleEllipsis{40, 10, 26};
}

// Questions

void DataLogPickerViewMenu::alertViewLayerDidDismiss(AlertViewLayer*, int index) {
    // Cleared before the action runs, because finishRenaming can open another alert and set
    // TypeAgain for it. Clearing it afterwards would wipe that out, and the next dismissal would
    // do nothing.
    const PendingAction action = std::exchange(_pendingAction, PendingAction::None);
    if (index != YES_INDEX)
        return;
    if (action == PendingAction::Delete)
        finishDeleting();
    else if (action == PendingAction::Rename)
        finishRenaming();
    else if (action == PendingAction::TypeAgain)
        showNameInput(_newName);
}

// Delete

void DataLogPickerViewMenu::deleteSelectedFile() {
    // The name is not kept here: finishDeleting reads the centred row afresh after the answer, so
    // the wheel has to rest before the question opens.
    stopWheel();
    _pendingAction = PendingAction::Delete;
    AlertViewLayer::showQuestion(this, "DATALOG_DELETE_ALERT_TITLE", "DATALOG_DELETE_ALERT_MSG",
                                 {"ALERTVIEW_OK"}, "ALERTVIEW_CANCEL");
}

void DataLogPickerViewMenu::finishDeleting() {
    // With no row in the wheel the name is empty, and the path would be the writable folder
    // itself. Only the reload runs then.
    if (const std::string name = getCenteredFileName(); !name.empty()) {
        const std::string path = AppState::getWritablePath() + name;
        // The log that is being written can be deleted too. Logging to it ends before the file is
        // removed; for any other file the logger goes on undisturbed.
        if (DataLogger* logger = DataLogger::sharedInstance(); logger->isLoggingTo(path)) {
            AppState::sharedInstance()->misc.dataLoggingStage =
                MiscellaneousSettingsAndInfo::LOG_STOP_REQUESTED;
            // At once, or a start before the next sweep would go on in the file that is gone.
            logger->stopDataLogging();
        }
        FileUtils::getInstance()->removeFile(path);
    }
    reloadData();
}

// Rename

void DataLogPickerViewMenu::renameSelectedFile() {
    // Kept from here to the end of the rename. Unlike a deletion, the later steps act on this
    // name, whatever row is centred by then.
    _oldName = getCenteredFileName();
    if (!_oldName.empty())
        showNameInput(_oldName);
}

void DataLogPickerViewMenu::showNameInput(const std::string& text) {
    LabelInputMenu::showFromTop(this, text, "DATALOG_RENAME_LABEL_TITLE", "DATALOG_RENAME_LABEL_PLACEHOLDER");
}

void DataLogPickerViewMenu::typeAgainAfter(const char* titleKey, const char* messageKey) {
    // Noted before the alert opens, so that its dismissal with index 0 brings the input back
    // filled with _newName.
    _pendingAction = PendingAction::TypeAgain;
    AlertViewLayer::showRefusal(this, titleKey, messageKey);
}

void DataLogPickerViewMenu::labelInputMenuWillExit(LabelInputMenu* input) {
    // Holds for the empty name, whose notice leads to no further step. The other two branches set
    // an action of their own.
    _pendingAction = PendingAction::None;
    // The result can differ from what was typed, as the old name goes into it too. It is this
    // result that is checked, shown in the question and offered again after a refusal.
    _newName = keepEnding(_oldName, input->getString());
    if (_newName.empty()) {
        AlertViewLayer::showNotice("DATALOG_RENAME_EMPTY_ERROR_ALERT_TITLE",
                                   "DATALOG_RENAME_EMPTY_ERROR_ALERT_MSG");
    } else if (hasPathSeparator(_newName)) {
        typeAgainAfter("DATALOG_RENAME_INVALID_ERROR_ALERT_TITLE", "DATALOG_RENAME_INVALID_ERROR_ALERT_MSG");
    } else {
        _pendingAction = PendingAction::Rename;
        AlertViewLayer::showQuestion(this, "DATALOG_RENAME_CONFIRM_ALERT_TITLE",
                                     "DATALOG_RENAME_CONFIRM_ALERT_MSG", {"ALERTVIEW_YES", "ALERTVIEW_NO"},
                                     "", {_oldName, _newName});
    }
}

void DataLogPickerViewMenu::finishRenaming() {
    // The unchanged name is let through, since the file itself would make it count as taken. The
    // test waits until the user has confirmed, so it also sees a file that came up while the
    // question was open.
    const bool wouldReplace = _newName != _oldName && isNameTaken(_newName);
    if (_oldName.empty()) {
        AlertViewLayer::showNotice("DATALOG_RENAME_MISSING_FILE_ALERT_TITLE",
                                   "DATALOG_RENAME_MISSING_FILE_ALERT_MSG");
    } else if (wouldReplace ||
               !FileUtils::getInstance()->renameFile(AppState::getWritablePath(), _oldName, _newName)) {
        // A taken name and a failed rename end alike. _oldName stays as it is, so the next try is
        // for the same file.
        typeAgainAfter("DATALOG_RENAME_ERROR_ALERT_TITLE", "DATALOG_RENAME_ERROR_ALERT_MSG");
    } else {
        AlertViewLayer::showNotice("DATALOG_RENAME_SUCCESS_ALERT_MSG", "DATALOG_RENAME_SUCCESS_ALERT_MSG");
        reloadData();
    }
}

// E-mail

void DataLogPickerViewMenu::emailSelectedFile() {
    AppState::sharedInstance()->analyticsState.dataLogEmailCount++;
    const std::string name = getCenteredFileName();
    if (name.empty())
        return;
    // Kept in a local until the call is over, because sendEmail gets a bare pointer into it.
    const Data content = FileUtils::getInstance()->getDataFromFile(AppState::getWritablePath() + name);
    if (!Application::getInstance()->sendEmail("", "Skarvo", "", content.getBytes(),
                                               static_cast<std::uint32_t>(content.getSize()), "", name))
        AlertViewLayer::showNotice("EMAIL_FAIL_ALERT_TITLE", "EMAIL_FAIL_ALERT_MSG");
}
