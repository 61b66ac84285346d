#pragma once

#include "analyser/popovers/DelegatePointer.h"
#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PickerViewDataSource.h"
#include "analyser/popovers/PickerViewDelegate.h"
#include "engine/ui/scrolling/ListView.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class DrawNode;
}

/// A popover of wheels, side by side, under a band that marks the chosen row of each. However the picker
/// leaves the screen, the rows under the band are its result.
class PickerViewMenu : public MenuLayer {
public:
    static PickerViewMenu* create();
    bool init() override;
    ~PickerViewMenu() override;

    /// Either one, if it is an engine object, is held until the picker is closed, and then forgotten.
    void setDataSource(PickerViewDataSource* dataSource) { _dataSource = dataSource; }
    void setDelegate(PickerViewDelegate* delegate) { _delegate = delegate; }

    /// Rebuilds the wheels in the next frame, at their first rows unless setSelectedRows() follows.
    void reloadData();
    /// One row for each column. Before a layout that is due they take effect with it; otherwise the wheels
    /// turn to them.
    void setSelectedRows(const std::vector<unsigned int>& rows);
    /// What was set, or what the picker committed when it left the screen.
    std::vector<unsigned int> getSelectedRows() const { return _selectedRows; }
    /// The rows under the band now; 0 for a column without rows.
    std::vector<unsigned int> getCurrentlyCenteredRows() const;
    void centerSelection(unsigned int column, unsigned int row, bool animated);

    float getPickerViewContentsRowHeight() const;
    float getPickerViewContentsRowSpacing() const;

    float getRecommendedWidth(ScreenType screenType) override;
    /// Rebuilds all wheels when it comes to their row.
    void updateLayoutChildren(engine::ui::Layout* row) override;
    void clearDisplayElements();
    void onExit() override;
    void cleanup() override;

    void columnScrollEvent(engine::Ref* sender, engine::ui::ScrollView::EventType event);
    void columnTouchCallBack(engine::Ref* sender, engine::ui::Widget::TouchEventType event);

protected:
    PickerViewMenu() = default;

    /// The row of the wheels. The picker holds it, so a subclass may take it out with removeAllLayouts() and
    /// add it again below its own.
    engine::ui::Layout* getPickerLayout() const { return _pickerLayout; }

private:
    struct Row {
        std::string text;
        unsigned int rgb;
    };
    struct ColumnScrolling {
        bool isTouching = false;
        bool hasMoved = false;
        std::int64_t touchBeganTime = 0;
        float touchBeganOffset = 0;
    };
    /// Where the wheels lie in the picker.
    struct WheelPlaces {
        float firstX;
        float width;
        float step;
    };

    std::vector<std::vector<Row>> readDataSource();
    float getWheelHeight() const;
    WheelPlaces buildFrame(std::size_t wheelCount);
    void drawSelectionBand();
    void addColumn(const std::vector<Row>& rows, float x, float width);
    void centerTappedRow(engine::ui::ListView* list);

    engine::Held<engine::ui::Layout> _pickerLayout;
    engine::DrawNode* _selectionBandNode = nullptr;
    bool _resetSelectedRows = true;
    engine::Vector<engine::ui::ListView*> _columnListViews;
    std::vector<unsigned int> _selectedRows;
    std::vector<ColumnScrolling> _columnScrolling;
    DelegatePointer<PickerViewDataSource> _dataSource{this};
    DelegatePointer<PickerViewDelegate> _delegate{this};
};
