#pragma once

#include "analyser/menus/rows/MenuRow.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "analyser/state/MiddleEllipsis.h"

#include <optional>
#include <string>
#include <vector>

/// A wheel of files from the user's folder, below a row of buttons. Every rebuild reads the folder again.
class FileWheelMenu : public PickerViewMenu, public PickerViewDataSource {
public:
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;
    void updateContent() override;

    unsigned getNumberOfColumns() override;
    unsigned getNumberOfRowsPerColumn(unsigned column) override;
    std::string getStringForElement(unsigned column, unsigned row) override;

protected:
    virtual bool isListed(const std::string& name) const = 0;
    virtual MiddleEllipsis getEllipsis() const = 0;

    MenuRow& getButtonRow() { return *_buttonRow; }
    /// Of the file in the wheel's row; empty when there is none.
    std::string getFileName(const std::vector<unsigned>& rows) const;
    /// A wheel that is still turning must not go on to another file than the one that a button was pressed
    /// for.
    void stopWheel();

private:
    std::optional<MenuRow> _buttonRow;
    std::vector<std::string> _fileNames;
};
