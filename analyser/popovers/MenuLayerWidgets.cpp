/*
 * Makes the widgets that menus put into their rows and sets their sizes and looks. Each component
 * passes through makeRowComponent(), which gives it the layout parameter that the spacing in
 * MenuLayer needs. Buttons are sized around their titles when made and again by the menu's layout,
 * once the font is known. Plain and segmented buttons share all code for size and state and differ
 * only in their images.
 */
#include "analyser/popovers/MenuLayer.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/editing/EditBox.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/LinearLayoutParameter.h"

using namespace engine;

namespace {

const Color3B UNSELECTED_COLOR(127, 127, 127);
const Color3B DISABLED_COLOR(64, 64, 64);

/// What a widget is higher than its text: when it is made, and for each screen type once it is in a row.
constexpr float NEW_WIDGET_PADDING = 5;
constexpr std::array<float, 4> ROW_PADDING{10, 10, 12, 10};

std::string getImageStem(MenuLayer::SegmentPosition position) {
    // In the order of the values of SegmentPosition, which serve as the index. END gives
    // "SegmentedControlEnd"; a value outside the enum makes at() throw.
    constexpr std::array NAMES{"Start", "Middle", "End", "Single"};
    return std::string("SegmentedControl") + NAMES.at(position);
}

// Without the parameter a widget would get no gap to its neighbour. Cascading opacity lets it fade
// with the menu.
template <class T>
T* makeRowComponent(T* widget) {
    auto* parameter = ui::LinearLayoutParameter::create();
    parameter->setGravity(ui::LinearLayoutParameter::LinearGravity::CENTER_VERTICAL);
    widget->setLayoutParameter(parameter);
    widget->setCascadeOpacityEnabled(true);
    return widget;
}

void sizeAroundTitle(ui::Button* button, float extraWidth, float extraHeight) {
    // A title of 50 by 16 with extras of 16 and 10 gives a button of 66 by 26. The title must have
    // its text and font by now, since its size is read here.
    button->setContentSize(button->getTitleRenderer()->getContentSize() + Size(extraWidth, extraHeight));
}

ui::Button* createRowButton(const std::string& imageStem, const std::string& title, float fontSize) {
    ui::Button* button = createNineSliceButton(imageStem, title, AppState::FONT_BOLD, fontSize);
    button->loadTextureDisabled(imageStem + "Disabled.png");
    button->setTitleColor(UNSELECTED_COLOR);
    sizeAroundTitle(button, fontSize, NEW_WIDGET_PADDING);
    return makeRowComponent(button);
}

// Look and touch change together, so a widget that looks disabled takes no input either.
void setUsable(ui::Widget* widget, bool usable) {
    widget->setBright(usable);
    widget->setEnabled(usable);
}

} // namespace

ui::Layout* MenuLayer::createLinearLayout() {
    auto* row = ui::Layout::create();
    row->setLayoutType(ui::Layout::Type::HORIZONTAL);
    row->setCascadeOpacityEnabled(true);
    return row;
}

ui::Button* MenuLayer::createButton(const std::string& title, float fontSize) {
    return createRowButton("Button", title, fontSize);
}

ui::Button* MenuLayer::createSegmentControlButton(const std::string& title, SegmentPosition position,
                                                  float fontSize) {
    return createRowButton(getImageStem(position), title, fontSize);
}

void MenuLayer::changeSegmentControlButtonPosition(ui::Button* button, SegmentPosition position) {
    // Read before the images change and set again at the end, so the button keeps its place in the
    // row whatever size the new images have. Title and colours are not touched.
    const Size size = button->getContentSize();
    const std::string stem = getImageStem(position);
    button->setScale9Enabled(false);
    button->loadTextures(stem + "Unselected.png", stem + "Selected.png", stem + "Disabled.png");
    button->setScale9Enabled(true);
    button->setContentSize(size);
}

ui::Text* MenuLayer::createUIText(const std::string& text, float fontSize) {
    return makeRowComponent(ui::Text::create(text, AppState::FONT_BOLD, fontSize));
}

ui::EditBox* MenuLayer::createUIEditBox(const std::string& text, const std::string& placeholder,
                                        float fontSize) {
    // The width allows nothing for the text; a menu sets it in updateLayoutChildren().
    const Size padding(fontSize, NEW_WIDGET_PADDING);
    auto* box = ui::EditBox::create(Size(0, fontSize) + padding, "sliderwhite.png",
                                    ui::Widget::TextureResType::IMAGE_FILE);
    box->setText(text.c_str());
    box->setPlaceHolder(placeholder.c_str());
    box->setPlaceholderFont(AppState::FONT_BOLD.c_str(), static_cast<int>(fontSize));
    box->setPlaceholderFontColor(Color3B::GRAY);
    box->setFont(AppState::FONT_BOLD.c_str(), static_cast<int>(fontSize));
    box->setFontColor(Color4B::BLACK);
    box->setContentSize(box->getContentSize() + padding);
    return makeRowComponent(box);
}

ui::Slider* MenuLayer::createUISlider() {
    auto* slider = ui::Slider::create("sliderwhite.png", "balldarkblue.png");
    slider->loadProgressBarTexture("sliderlightblue.png");
    slider->setScale9Enabled(true);
    // Changes the width alone, so the slider keeps the height it has from its images.
    setUIWidth(slider, 100);
    slider->setPercent(50);
    return makeRowComponent(slider);
}

// Sizes

void MenuLayer::setUIWidth(ui::Widget* widget, float width) {
    // Keeps the height, so an override that sets widths does not undo the row height from
    // updateButtonTitleFontSize().
    widget->setContentSize(Size(width, widget->getContentSize().height));
}

void MenuLayer::updateButtonTitleFontSize(ui::Button* button, float fontSize, bool padded) {
    button->setTitleFontSize(fontSize);
    // The font is set first, because the title is measured here. The width is reset to the title's
    // too, so an override of updateLayoutChildren() must call the base before it sets widths of
    // its own. Without padding the button is just as high as its title.
    sizeAroundTitle(button, fontSize, padded ? forScreenType(ROW_PADDING) : 0);
}

void MenuLayer::updateSegmentControlButtonTitleFontSize(ui::Button* button, float fontSize, bool padded) {
    updateButtonTitleFontSize(button, fontSize, padded);
}

// Looks

void MenuLayer::setButtonSelected(ui::Button* button, bool selected) {
    // The button may come from setButtonDisabled(), so it is made usable before it gets its style
    // and colour.
    setUsable(button, true);
    button->setBrightStyle(selected ? ui::Widget::BrightStyle::HIGHLIGHTED : ui::Widget::BrightStyle::NORMAL);
    button->setTitleColor(selected ? Color3B::WHITE : UNSELECTED_COLOR);
}

void MenuLayer::setButtonDisabled(ui::Button* button) {
    // Clears a selection first, so that no highlight is left under the disabled look. The colour
    // comes last, since this call sets the unselected one.
    setButtonSelected(button, false);
    setUsable(button, false);
    button->setTitleColor(DISABLED_COLOR);
}

void MenuLayer::setSegmentControlButtonSelected(ui::Button* button, bool selected) {
    setButtonSelected(button, selected);
}

void MenuLayer::setSegmentControlButtonDisabled(ui::Button* button) {
    setButtonDisabled(button);
}

void MenuLayer::setUISliderDisabled(ui::Slider* slider, bool disabled) {
    setUsable(slider, !disabled);
    // The colour tints the images: white shows them as they are, the dark grey dims them.
    slider->setColor(disabled ? DISABLED_COLOR : Color3B::WHITE);
}
