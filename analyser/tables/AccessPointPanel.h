#pragma once

#include "analyser/state/AccessPoint.h"
#include "analyser/state/Settings.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Widget.h"
#include "engine/ui/table/TableViewDataSource.h"
#include "engine/ui/table/TableViewDelegate.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class SSIDTableViewCell;

namespace engine::ui {
class Button;
}

/// What the two access-point tables have in common: a panel over the plots with a button in each upper
/// corner, headers that sort, and rows in titled sections. It is laid out once, for the window's size at that
/// moment.
///
/// The rows show a copy of the access points, taken at each reload, so scrolling and taps need no lock.
class AccessPointPanel : public engine::Layer,
                         public engine::extension::TableViewDataSource,
                         public engine::extension::TableViewDelegate {
public:
    using Criteria = SpectrumSettings::SSIDSortCriteria;

    /// Shows the access points as they are now, scrolled as far as before. The caller holds
    /// ACCESS_POINT_DATA.
    virtual void reloadData();
    virtual void updateHeaderAndInfo();
    /// Writes the access point at that place of the list into the cell; nothing for a place outside it.
    void updateTableViewCellContent(SSIDTableViewCell* cell, int position);
    /// Only asks for the sorting: the main scene does it in its next frame.
    void headerButtonTouchCallback(engine::Ref* sender, engine::ui::Widget::TouchEventType event,
                                   Criteria criteria);

    static float getDividerHeight();
    static float getDividerWidth();

    engine::Size cellSizeForTable(engine::extension::TableView* table) override;
    std::int64_t numberOfCellsInTableView(engine::extension::TableView* table) override;
    engine::extension::TableViewCell* tableCellAtIndex(engine::extension::TableView* table,
                                                       std::int64_t index) override;
    void tableCellTouched(engine::extension::TableView* table,
                          engine::extension::TableViewCell* cell) override;

protected:
    struct Metrics {
        float fontSize; // of the headers and the corner button
        float cellFontSize;
        float rowHeight;
        float titleFontSize;
        float gap;
        float closeButtonSize;
        bool compact;
    };

    struct Column {
        const char* headerKey;
        Criteria criteria;
        float width = 0; // none for the SSID, which takes what the others leave
    };

    /// Where a table's order is kept in the program's state.
    struct Sorting {
        Shared<Criteria>& criteria;
        Shared<SpectrumSettings::SSIDSortOrder>& order;
        Shared<bool>& reloadRequested;
    };

    AccessPointPanel(const Metrics& metrics, const Sorting& sorting) : _metrics(metrics), _sorting(sorting) {}

    // Building, in this order
    void addFrame(const std::string& cornerTitle, std::function<void()> pressCorner,
                  std::function<void()> close);
    /// Takes ACCESS_POINT_DATA for the first rows.
    void addTable(std::vector<Column> columns);

    const Metrics& getMetrics() const { return _metrics; }
    /// The panel within its margins.
    const engine::Rect& getContentBox() const { return _contentBox; }
    engine::ui::Button* getCornerButton() const { return _cornerButton; }
    /// The width of a line of text in the headers' size, or in another.
    float measure(const std::string& text) const { return measure(text, _metrics.fontSize); }
    static float measure(const std::string& text, float fontSize);

    // Rows
    /// Makes the rows with copyAccessPoints() and addSection(). The caller holds ACCESS_POINT_DATA.
    virtual void loadRows() = 0;
    /// Also forgets the rows.
    void copyAccessPoints();
    /// A title, and below it the access points that belong there, or the hint while none does.
    void addSection(const char* titleKey, const char* hintKey,
                    const std::function<bool(const AccessPoint&)>& belongs);
    std::size_t getAccessPointCount() const { return _accessPoints.size(); }
    /// Null for titles and hints.
    const AccessPoint* getAccessPointInRow(std::int64_t index) const;

    // Cells. Their elements are hidden until they are placed
    /// All texts but the SSID and the level.
    virtual void fillCell(SSIDTableViewCell& cell, const AccessPoint& accessPoint) const = 0;
    virtual void layOutCell(SSIDTableViewCell& cell) const = 0;
    /// Of all rows but the titles.
    virtual engine::Color4B getRowColor() const { return {0, 0, 0, 0}; }

    static constexpr float CELL_PADDING = 5; // between a text and the lines beside its column
    enum class Align { LEFT, MIDDLE, RIGHT };
    /// Shows an element within a column, with its middle at that height.
    void place(engine::Node* element, Criteria column, Align align, float y) const;
    void placeSSID(SSIDTableViewCell& cell, float y) const;
    void placeSignal(SSIDTableViewCell& cell, float y) const;
    float getColumnWidth(Criteria column) const { return _columnWidths[getIndex(column)]; }

private:
    struct Row {
        enum Kind { TITLE, HINT, ACCESS_POINT };

        Kind kind;
        const char* textKey = nullptr; // of a title or a hint
        int position = 0;              // of an access point in the list
    };

    /// Of a column that the table has.
    std::size_t getIndex(Criteria column) const;
    void shareWidth();
    /// Returns their lower edge.
    float addHeaders();
    void showText(SSIDTableViewCell& cell, const char* key, const engine::Color4B& color) const;

    const Metrics _metrics;
    const Sorting _sorting;
    engine::Rect _contentBox;
    std::vector<Column> _columns;
    std::vector<float> _columnWidths;
    float _levelTextWidth = 0;

    std::vector<AccessPoint> _accessPoints;
    std::vector<Row> _rows;

    // Children
    engine::ui::Button* _cornerButton = nullptr;
    std::vector<engine::ui::Button*> _headerButtons;
    engine::extension::TableView* _tableView = nullptr;
};
