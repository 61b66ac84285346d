#pragma once

#include "analyser/menus/files/FileWheelMenu.h"
#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/popovers/LabelInputMenuDelegate.h"

/// Deletes and renames the user's files: data logs, recordings, screenshots and reports. Each button acts on
/// the file in the middle of the wheel.
class DataLogPickerViewMenu : public FileWheelMenu, public AlertViewDelegate, public LabelInputMenuDelegate {
public:
    static DataLogPickerViewMenu* create();
    bool init() override;

    // What the buttons do. Nothing is deleted or renamed before the user has said yes
    void deleteSelectedFile();
    void emailSelectedFile();
    void renameSelectedFile();

    void labelInputMenuWillExit(LabelInputMenu* input) override;
    void alertViewLayerDidDismiss(AlertViewLayer* alert, int index) override;

private:
    /// What the open question is about.
    enum class PendingAction { None, Delete, Rename, TypeAgain };

    DataLogPickerViewMenu() = default;

    bool isListed(const std::string&) const override { return true; }
    MiddleEllipsis getEllipsis() const override;

    std::string getCenteredFileName() const { return getFileName(getCurrentlyCenteredRows()); }
    void finishDeleting();
    void showNameInput(const std::string& text);
    /// The notice says why the new name is refused.
    void typeAgainAfter(const char* titleKey, const char* messageKey);
    void finishRenaming();

    PendingAction _pendingAction = PendingAction::None;
    std::string _oldName;
    std::string _newName;
};
