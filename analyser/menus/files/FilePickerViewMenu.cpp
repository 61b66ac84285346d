/*
 * Lets the user pick a recording from the wheel and keeps the answer in the menu itself. A button
 * sets _buttonOption and hides the menu, and the delegate then reads the option and the path from
 * it. Names that isRecordingName turns down do not reach the wheel.
 */
#include "analyser/menus/files/FilePickerViewMenu.h"

#include "analyser/popovers/MenuController.h"
#include "analyser/state/UserFiles.h"

FilePickerViewMenu* FilePickerViewMenu::create() {
    auto* menu = new FilePickerViewMenu;
    return engine::finishCreate(menu, menu->init());
}

bool FilePickerViewMenu::init() {
    if (!FileWheelMenu::init())
        return false;
    getButtonRow()
        .button({"FILE_PICKER_SELECT_BUTTON", [this] { close(OPTION_SELECT); }})
        .button({"FILE_PICKER_CANCEL_BUTTON", [this] { close(OPTION_CANCEL); }});
    return true;
}

std::string FilePickerViewMenu::getSelectedFile() const {
    const std::string name = getFileName(getSelectedRows());
    // An empty name stays empty, or the folder alone would pass for the path of a file.
    return name.empty() ? "" : AppState::getWritablePath() + name;
}

bool FilePickerViewMenu::isListed(const std::string& name) const {
    return isRecordingName(name);
}

MiddleEllipsis FilePickerViewMenu::getEllipsis() const {
    const bool isSmall = AppState::sharedInstance()->misc.screenType == ScreenType::SCREEN_0;
    return isSmall ? MiddleEllipsis{37, 17, 17} : MiddleEllipsis{42, 19, 20};
}

void FilePickerViewMenu::close(ButtonOption option) {
    stopWheel();
    // Set before the menu is hidden, because the delegate asks for it as the menu leaves.
    _buttonOption = option;
    MenuController::getInstance()->hideTopMenu(true); // which also keeps further presses away
}
