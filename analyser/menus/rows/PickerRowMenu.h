#pragma once

#include "analyser/menus/rows/Picker.h"
#include "analyser/menus/rows/RowMenu.h"
#include "analyser/popovers/PickerViewDataSource.h"
#include "analyser/popovers/PickerViewDelegate.h"

/// A menu whose buttons open pickers. It answers for the one that it opened last.
class PickerRowMenu : public RowMenu, public PickerViewDataSource, public PickerViewDelegate {
public:
    unsigned getNumberOfColumns() override;
    unsigned getNumberOfRowsPerColumn(unsigned column) override;
    std::string getStringForElement(unsigned column, unsigned row) override;
    unsigned getRGBTextColorForElement(unsigned column, unsigned row) override;

    void pickerViewWillExit(PickerViewMenu* view) override;

protected:
    void openPicker(Picker picker);
    /// The action of a button that opens the picker, made at the moment of the press.
    MenuRow::Action opens(std::function<Picker()> makePicker);

private:
    Picker::Element getElement(unsigned column, unsigned row);

    Picker _picker;
};
