#pragma once

#include <string>

/// Gives a picker its wheels and their rows. It is asked anew at every layout of the picker.
class PickerViewDataSource {
public:
    virtual unsigned int getNumberOfColumns() = 0;
    virtual unsigned int getNumberOfRowsPerColumn(unsigned int column) = 0;
    virtual std::string getStringForElement(unsigned int column, unsigned int row) = 0;
    /// As 0xRRGGBB.
    virtual unsigned int getRGBTextColorForElement(unsigned int /*column*/, unsigned int /*row*/) {
        return 0xFFFFFF;
    }

protected:
    ~PickerViewDataSource() = default;
};
