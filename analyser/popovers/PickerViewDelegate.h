#pragma once

class PickerViewMenu;

/// Is told when a picker leaves the screen. There is no cancelling: its selected rows are the user's choice.
class PickerViewDelegate {
public:
    virtual void pickerViewWillExit(PickerViewMenu* /*picker*/) {}

protected:
    ~PickerViewDelegate() = default;
};
