/*
 * Keeps the rows of a menu and passes refreshes, layout and slider moves on to them. A moved
 * slider is traced to its row by its parent layout, which is the key of the handler map. The rows
 * and the map have to change together.
 */
#include "analyser/menus/rows/RowMenu.h"

#include <algorithm>

using namespace engine;

void RowMenu::updateContent() {
    for (MenuRow& row : _rows)
        row.refresh();
    setNeedLayoutUpdate(); // buttons come and go, and titles change their widths
}

void RowMenu::updateLayoutChildren(ui::Layout* layout) {
    MenuLayer::updateLayoutChildren(layout);
    // Layouts that belong to no row get only the base class's treatment.
    const auto row = std::ranges::find(_rows, layout, &MenuRow::getLayout);
    if (row != _rows.end())
        row->shareWidth();
}

void RowMenu::sliderEventChanged(Ref* sender, ui::Slider::EventType type) {
    auto* slider = dynamic_cast<ui::Slider*>(sender);
    if (!slider || type != ui::Slider::EventType::PERCENT_CHANGED)
        return;
    // A slider without a handler is ignored.
    if (const auto handler = _sliderHandlers.find(slider->getParent()); handler != _sliderHandlers.end())
        handler->second(slider->getPercent());
}

MenuRow& RowMenu::addRow() {
    // A deque does not move its elements when it grows or shrinks at the end, so the references
    // given out here stay valid until their own row is removed.
    return _rows.emplace_back(*this);
}

MenuRow& RowMenu::addSliderRow(SliderRow slider) {
    MenuRow& row = slider.isCentred ? addRow().centred() : addRow();
    // The handler keeps a reference to the row. It stores the setting first, so that the texts
    // show the new value.
    _sliderHandlers[row.getLayout()] = [&row, setPercent = slider.setPercent](int percent) {
        setPercent(percent);
        row.refreshTexts();
    };
    return row.title(slider.title, slider.widestTitle)
        .slider(slider.getPercent, std::bind_front(&RowMenu::sliderEventChanged, this))
        .valueText(slider.value, slider.widestValue);
}

void RowMenu::keepFirstRows(std::size_t count) {
    while (_rows.size() > count) {
        ui::Layout* layout = _rows.back().getLayout();
        // The handler goes before its row, since it refers to the row and is found by the row's
        // layout.
        _sliderHandlers.erase(layout);
        layout->removeFromParentAndCleanup(true);
        _rows.pop_back();
    }
}
