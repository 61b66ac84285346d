/*
 * Stands between a Picker and the view that shows it. openPicker() stores the picker and makes
 * this menu the view's data source and delegate; the view's questions are then answered from the
 * stored copy, and the rows selected at its exit go to the picker's commit.
 */
#include "analyser/menus/rows/PickerRowMenu.h"

#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/PickerViewMenu.h"

unsigned PickerRowMenu::getNumberOfColumns() {
    return static_cast<unsigned>(_picker.columns.size());
}

unsigned PickerRowMenu::getNumberOfRowsPerColumn(unsigned column) {
    return column < getNumberOfColumns() ? static_cast<unsigned>(_picker.columns[column].size()) : 0;
}

std::string PickerRowMenu::getStringForElement(unsigned column, unsigned row) {
    return getElement(column, row).text;
}

unsigned PickerRowMenu::getRGBTextColorForElement(unsigned column, unsigned row) {
    return getElement(column, row).color;
}

Picker::Element PickerRowMenu::getElement(unsigned column, unsigned row) {
    // A column out of range has 0 rows, so this one test covers both indices. The default element
    // has no text.
    return row < getNumberOfRowsPerColumn(column) ? _picker.columns[column][row] : Picker::Element();
}

void PickerRowMenu::pickerViewWillExit(PickerViewMenu* view) {
    if (!view)
        return;
    const Picker::Rows rows = view->getSelectedRows();
    // A selection that does not have one row for each column is dropped, and the setting stays as
    // it was.
    if (!rows.empty() && rows.size() == _picker.columns.size())
        _picker.commit(rows);
}

void PickerRowMenu::openPicker(Picker picker) {
    PickerViewMenu* view = PickerViewMenu::create();
    if (!view)
        return;
    // Stored before the view gets its data source, because the answers come from _picker.
    _picker = std::move(picker);
    view->setDataSource(this);
    view->setDelegate(this);
    MenuController::getInstance()->addMenu(view, engine::Rect::ZERO);
    view->setSelectedRows(_picker.preset);
}

MenuRow::Action PickerRowMenu::opens(std::function<Picker()> makePicker) {
    // The action holds this menu, so it must not be called after the menu is gone.
    return [this, makePicker = std::move(makePicker)] { openPicker(makePicker()); };
}
