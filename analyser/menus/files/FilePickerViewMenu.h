#pragma once

#include "analyser/menus/files/FileWheelMenu.h"

/// Chooses a saved recording. Its delegate asks, when it leaves, which button closed it and on which file.
class FilePickerViewMenu : public FileWheelMenu {
public:
    enum ButtonOption : int { OPTION_NONE, OPTION_SELECT, OPTION_CANCEL };

    static FilePickerViewMenu* create();
    bool init() override;

    ButtonOption getButtonOption() const { return _buttonOption; }
    /// The full path; empty when the folder holds no recording.
    std::string getSelectedFile() const;

private:
    FilePickerViewMenu() = default;

    bool isListed(const std::string& name) const override;
    MiddleEllipsis getEllipsis() const override;
    void close(ButtonOption option);

    ButtonOption _buttonOption = OPTION_NONE;
};
