#pragma once

#include "analyser/state/MiscellaneousSettingsAndInfo.h"
#include "engine/scene/Layer.h"
#include "engine/ui/layout/Margin.h"

#include <string>

namespace engine::ui {
class Button;
class EditBox;
class ImageView;
class Layout;
class ScrollView;
class Slider;
class Text;
class Widget;
} // namespace engine::ui

/// The base of every popover: rows of widgets on a panel, which scroll when they do not fit. Changes only
/// raise a flag; the menu refreshes its content and then its layout once, when it is next drawn or measured.
/// It is also where all menus get their widgets, so that they look alike.
class MenuLayer : public engine::Layer {
public:
    using ScreenType = MiscellaneousSettingsAndInfo::ScreenType;
    /// The place of a button in a segmented control.
    enum SegmentPosition { START, MIDDLE, END, SINGLE };

    bool init() override;
    void setContentSize(const engine::Size& contentSize) override;
    using Layer::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    /// Overrides answer with widthForScreenType() of ScreenMetrics.h.
    virtual float getRecommendedWidth(ScreenType screenType);
    /// Spaces the components of one row and gives them the menu's font. An override then sets their widths.
    virtual void updateLayoutChildren(engine::ui::Layout* row);
    virtual void updateLayout();
    /// Brings titles and looks in step with the application state.
    virtual void updateContent() {}

    void setNeedLayoutUpdate() { _needLayoutUpdate = true; }
    bool getNeedLayoutUpdate() const { return _needLayoutUpdate; }
    void setNeedContentUpdate() { _needContentUpdate = true; }

    /// The height that shows all rows; runs a refresh that is due.
    float getActualContentHeight();
    /// What the children of a linear layout take up, whatever size the layout has been given.
    static engine::Size getActualContentSizeOfLayout(engine::ui::Layout* layout);
    /// The width of a row: the menu's, less its margins.
    float getAvailableWidth() const;

    float getFontSize() const { return _fontSize; }
    void setFontSize(float fontSize);
    engine::ui::Margin getContentMargin() const { return _contentMargin; }
    void setContentMargin(engine::ui::Margin margin);
    float getComponentSpacing() const { return _componentSpacing; }
    void setComponentSpacing(float spacing);
    float getRowSpacing() const { return _rowSpacing; }
    void setRowSpacing(float spacing);

    /// Appends a row below the others.
    void addLayout(engine::ui::Layout* row);
    void removeAllLayouts();
    engine::Vector<engine::Node*> getLayouts() const;
    /// Holds until the next layout, which decides by the heights.
    void enableScrolling(bool enabled);
    void updateNodeWithCurrentFontSize(engine::Node* node, bool adjustSize);

    // The widgets of all menus (MenuLayerWidgets.cpp)
    static engine::ui::Layout* createLinearLayout();
    static engine::ui::Button* createButton(const std::string& title, float fontSize);
    static engine::ui::Button* createSegmentControlButton(const std::string& title, SegmentPosition position,
                                                          float fontSize);
    static void changeSegmentControlButtonPosition(engine::ui::Button* button, SegmentPosition position);
    static engine::ui::Text* createUIText(const std::string& text, float fontSize);
    static engine::ui::EditBox* createUIEditBox(const std::string& text, const std::string& placeholder,
                                                float fontSize);
    static engine::ui::Slider* createUISlider();

    static void setUIWidth(engine::ui::Widget* widget, float width);
    /// Sizes the button around its title; padded, it is as high as a row.
    static void updateButtonTitleFontSize(engine::ui::Button* button, float fontSize, bool padded);
    static void updateSegmentControlButtonTitleFontSize(engine::ui::Button* button, float fontSize,
                                                        bool padded);

    /// Selected or not, the button is enabled afterwards.
    static void setButtonSelected(engine::ui::Button* button, bool selected);
    static void setButtonDisabled(engine::ui::Button* button);
    static void setSegmentControlButtonSelected(engine::ui::Button* button, bool selected);
    static void setSegmentControlButtonDisabled(engine::ui::Button* button);
    static void setUISliderDisabled(engine::ui::Slider* slider, bool disabled);

protected:
    MenuLayer() = default;

    void refreshIfDue();

private:
    void changeMetric(float& metric, float value);

    float _fontSize = 10;
    engine::ui::Margin _contentMargin;
    float _componentSpacing = 5;
    float _rowSpacing = 5;
    engine::ui::ImageView* _backgroundImage = nullptr;
    engine::ui::ScrollView* _scrollView = nullptr;
    engine::ui::Layout* _contentLayout = nullptr;
    bool _needLayoutUpdate = true;
    bool _needContentUpdate = true;
};
