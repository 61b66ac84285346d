/*
 * Switches the display between live data and a replay, and saves a stretch of either under a typed
 * name. Opening goes from the file picker through pickerViewWillExit to openFileForPlayback.
 * Saving goes from askForName, which notes the source and the range in _saveRequest, through the
 * text input to save. After a refused name or a failed write the input can come back with the
 * typed text, while the request stays as it was.
 */
#include "analyser/menus/files/HistoryMenu.h"

#include "analyser/Program.h"
#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/menus/files/FilePickerViewMenu.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/state/UserFiles.h"
#include "engine/director/Director.h"

#include <algorithm>

using namespace engine;

namespace {

/// No accessory is to connect into a replay.
void allowAccessories(bool allowed) {
    // A name that was typed is still saved under, and opened, when the program ends.
    if (AccessoryCommunication* link = program::getLink())
        link->setDisableDeviceConnect(!allowed);
}

} // namespace

HistoryMenu* HistoryMenu::create() {
    auto* menu = new HistoryMenu;
    return finishCreate(menu, menu->init());
}

bool HistoryMenu::init() {
    if (!MenuLayer::init())
        return false;
    // Opens the picker only. The mode changes once a file has been opened, so a cancelled choice
    // leaves the display live. During a replay the press does nothing, and another recording is
    // reached with the button of the next row.
    const auto replay = [this] {
        if (!getIsPlayBackMode())
            showUIForOpeningPlayback();
    };
    const auto goLive = [] {
        if (getIsPlayBackMode())
            changeToLiveMode();
    };
    // A trimmed recording is opened for replay once it is saved; the whole range is saved without
    // changing what is shown.
    const auto saveTrimmed = [this] {
        askForName(state().misc.trimStartTime, state().misc.trimEndTime, true);
    };
    const auto saveAll = [this] { askForName(state().misc.dataStartTime, state().misc.dataEndTime, false); };

    addRow()
        .segment({.title = "CAPTURE_MENU_REPLAY_BUTTON", .action = replay, .isSelected = getIsPlayBackMode})
        .segment({.title = "CAPTURE_MENU_LIVE_BUTTON",
                  .action = goLive,
                  .isSelected = std::not_fn(getIsPlayBackMode)});
    addRow().button({"CAPTURE_MENU_OPEN_BUTTON", [this] { showUIForOpeningPlayback(); }});
    addRow()
        .button({.title = "CAPTURE_MENU_TRIM_GUIDE_BUTTON",
                 .action = [] { setShowTrimGuides(!getShowTrimGuides()); },
                 .isSelected = getShowTrimGuides})
        .button({.title = "CAPTURE_MENU_TRIM_SAVE_BUTTON",
                 .action = saveTrimmed,
                 .isEnabled = getShowTrimGuides});
    addRow().button({"CAPTURE_MENU_SAVE_LABEL_BUTTON", saveAll});
    return true;
}

// Replay

void HistoryMenu::showUIForOpeningPlayback() {
    FilePickerViewMenu* picker = FilePickerViewMenu::create();
    if (!picker)
        return;
    picker->setIgnoreAnchorPointForPosition(false);
    picker->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    picker->setDelegate(this);
    const Director* director = Director::getInstance();
    const Size visible = director->getVisibleSize();
    MenuController::getInstance()->addMenuAtPoint(picker, director->getVisibleOrigin() +
                                                              Vec2(visible.width / 2, visible.height / 2));
}

void HistoryMenu::pickerViewWillExit(PickerViewMenu* picker) {
    const auto* files = dynamic_cast<FilePickerViewMenu*>(picker);
    // A cancelled picker, or one that left without a button, changes nothing.
    if (files && files->getButtonOption() == FilePickerViewMenu::OPTION_SELECT)
        openFileForPlayback(files->getSelectedFile());
}

void HistoryMenu::openFileForPlayback(std::string path) {
    setNeedContentUpdate();
    DatabaseController& recording = *state().playbackDatabase;
    // The playback database is one shared object, so the recording that was open is given up
    // before the new one is tried. After a failure there is nothing left to replay, which is why a
    // running replay then changes to live.
    recording.closeDatabase();
    if (!recording.openDatabase(path)) {
        AlertViewLayer::showNotice("CAPTURE_MENU_OPEN_FAILED_ALERT_TITLE",
                                   "CAPTURE_MENU_OPEN_FAILED_ALERT_MSG");
        if (getIsPlayBackMode())
            changeToLiveMode();
        return;
    }

    // Either is negative when it is not known.
    const std::int64_t earliest = recording.getMinTimestamp();
    // Keeps the end from lying before the beginning. With an earliest time of 500 and an unknown
    // last one, the replay runs from 500 to 500; with an unknown earliest time and a last one of
    // 900, from 900 to 900; with neither known, from 0 to 0.
    const std::int64_t last = std::max({earliest, recording.getMaxTimestamp(), std::int64_t{0}});
    state().beginReplay(earliest < 0 ? last : earliest, last);
    allowAccessories(false);
}

void HistoryMenu::changeToLiveMode() {
    state().beginLiveDisplay();
    allowAccessories(true);
}

// Saving

void HistoryMenu::askForName(std::int64_t from, std::int64_t to, bool opensAfterwards) {
    // Source and range are fixed at the press. Neither data that arrive during the typing nor a
    // change of mode alters what gets saved.
    _saveRequest = {getIsPlayBackMode(), opensAfterwards, from, to};
    showNameInput("");
}

void HistoryMenu::showNameInput(const std::string& text) {
    LabelInputMenu::showFromTop(this, text, "CAPTURE_MENU_SAVE_LABEL_TITLE",
                                "CAPTURE_MENU_SAVE_LABEL_PLACEHOLDER");
}

void HistoryMenu::alertViewLayerDidDismiss(AlertViewLayer*, int index) {
    if (index != AlertViewLayer::CANCEL_INDEX)
        showNameInput(_typedName);
}

void HistoryMenu::labelInputMenuWillExit(LabelInputMenu* input) {
    // The text is kept as typed, apart from the name made of it, so that after a refusal the user
    // goes on from their own words. The checks below work on the made name, as that is what the
    // file will be called.
    _typedName = input->getString();
    const std::string name = makeRecordingName(_typedName);
    if (name.empty()) // which is also the way not to save
        AlertViewLayer::showNotice("CAPTURE_MENU_EMPTY_FILENAME_ALERT_TITLE",
                                   "CAPTURE_MENU_EMPTY_FILENAME_ALERT_MSG");
    else if (hasPathSeparator(name))
        AlertViewLayer::showRefusal(this, "CAPTURE_MENU_INVALID_FILENAME_ALERT_TITLE",
                                    "CAPTURE_MENU_INVALID_FILENAME_ALERT_MSG");
    else if (isNameTaken(name))
        AlertViewLayer::showRefusal(this, "CAPTURE_MENU_FILE_EXISTS_ALERT_TITLE",
                                    "CAPTURE_MENU_FILE_EXISTS_ALERT_MSG", {name});
    else
        save(AppState::getWritablePath() + name);
}

void HistoryMenu::save(const std::string& path) {
    DatabaseController& source =
        *(_saveRequest.isFromPlayback ? state().playbackDatabase : state().liveDatabase);
    // Stops only a range that lies wholly before the data: with a range up to 8000, an earliest
    // time of 9000 ends the save, while one of 7000 goes on.
    if (source.getMinTimestamp() > _saveRequest.to) { // another recording has begun while the user typed
        // A plain notice, unlike the refusal below: no other name would bring the range back, so
        // the input is not offered again.
        AlertViewLayer::showNotice("CAPTURE_MENU_SAVE_FAILED_ALERT_TITLE",
                                   "CAPTURE_MENU_SAVE_ENDED_ALERT_MSG");
        return;
    }
    if (!source.saveToDatabase(path, _saveRequest.from, _saveRequest.to)) {
        AlertViewLayer::showRefusal(this, "CAPTURE_MENU_SAVE_FAILED_ALERT_TITLE",
                                    "CAPTURE_MENU_SAVE_FAILED_ALERT_MSG");
        return;
    }
    AlertViewLayer::showNotice("CAPTURE_MENU_SAVE_SUCCESS_ALERT_TITLE",
                               "CAPTURE_MENU_SAVE_SUCCESS_ALERT_MSG");
    // Lowered before the file is opened, so one request opens its recording once at most. After a
    // failed write the flag still stands for the next try. The opening has to follow the save, as
    // it closes the playback database, which may have been the source.
    if (std::exchange(_saveRequest.opensAfterwards, false))
        openFileForPlayback(path);
}
