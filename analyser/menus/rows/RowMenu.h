#pragma once

#include "analyser/menus/rows/MenuRow.h"

#include <cstddef>
#include <deque>
#include <map>

/// A menu that only lists its rows in init(); refreshing them and laying them out is done here.
class RowMenu : public MenuLayer {
public:
    void updateContent() override;
    void updateLayoutChildren(engine::ui::Layout* layout) override;

    /// Stores the setting of the slider that the user has moved, and shows the new value.
    virtual void sliderEventChanged(engine::Ref* sender, engine::ui::Slider::EventType type);

protected:
    struct SliderRow {
        Caption title;
        std::optional<Caption> widestTitle = {};
        std::function<int()> getPercent;
        std::function<void(int)> setPercent;
        Caption value;
        Caption widestValue;
        bool isCentred = false;
    };

    static AppState& state() { return *AppState::sharedInstance(); }

    MenuRow& addRow();
    MenuRow& addSliderRow(SliderRow slider);
    std::size_t getRowCount() const { return _rows.size(); }
    /// Removes those below. Not from within the press of one of them.
    void keepFirstRows(std::size_t count);

private:
    std::deque<MenuRow> _rows;
    std::map<const engine::Node*, std::function<void(int)>> _sliderHandlers; // by the row's layout
};
