/*
 * Lays out a title and an edit box in one row of a popover and gives the box the width that the
 * title leaves. After creation, showFromTop sets the delegate, hands the menu to the
 * MenuController and only then places it and fills in the texts. The first visit opens the
 * keyboard, and leaving the screen tells the delegate, which can still read the text.
 */
#include "analyser/popovers/LabelInputMenu.h"

#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "engine/director/Director.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/editing/EditBox.h"
#include "engine/ui/layout/Layout.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace {

constexpr int MAX_LENGTH = 100;
constexpr float GAP_AFTER_BOX = 10;
constexpr float BOX_PADDING = 15; // what the box is higher than its font

} // namespace

LabelInputMenu* LabelInputMenu::create() {
    auto* input = new LabelInputMenu;
    return finishCreate(input, input->init());
}

bool LabelInputMenu::init() {
    if (!MenuLayer::init())
        return false;
    // Stands only until setTitleString replaces it, as showFromTop does.
    _titleText = createUIText("LABEL: ", getFontSize());
    _editBox = createUIEditBox("", "", getFontSize());
    _editBox->setMaxLength(MAX_LENGTH);
    _editBox->setDelegate(this);
    _editBox->setInputMode(ui::EditBox::InputMode::SINGLE_LINE);

    _inputLayout = createLinearLayout();
    _inputLayout->addChild(_titleText);
    _inputLayout->addChild(_editBox);
    addLayout(_inputLayout);
    return true;
}

LabelInputMenu* LabelInputMenu::showFromTop(LabelInputMenuDelegate* delegate, const std::string& text,
                                            const std::string& titleKey, const std::string& placeholderKey) {
    LabelInputMenu* input = create();
    input->setDelegate(delegate);
    MenuController::getInstance()->addMenu(input, Rect::ZERO);

    const Size visible = Director::getInstance()->getVisibleSize();
    input->setIgnoreAnchorPointForPosition(false);
    input->setAnchorPoint(Vec2::ANCHOR_MIDDLE_TOP);
    // Set after addMenu, which is given an empty rectangle, so that this position is the one that
    // holds.
    input->setPosition(visible.width / 2, visible.height);

    input->setString(text);
    input->setTitleString(AppState::getLocalizedString(titleKey));
    input->setPlaceHolderString(AppState::getLocalizedString(placeholderKey));
    return input;
}

std::string LabelInputMenu::getString() const {
    return _editBox->getText();
}

void LabelInputMenu::setString(const std::string& text) {
    _editBox->setText(text.c_str());
}

std::string LabelInputMenu::getTitleString() const {
    return _titleText->getString();
}

void LabelInputMenu::setTitleString(const std::string& text) {
    _titleText->setString(text);
    // The width of the box depends on that of the title, so a new title needs a new layout.
    setNeedContentUpdate();
}

std::string LabelInputMenu::getPlaceHolderString() const {
    return _editBox->getPlaceHolder();
}

void LabelInputMenu::setPlaceHolderString(const std::string& text) {
    _editBox->setPlaceHolder(text.c_str());
}

float LabelInputMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.75f, 0.6f, 0.6f, 576);
}

void LabelInputMenu::updateLayoutChildren(ui::Layout* row) {
    MenuLayer::updateLayoutChildren(row);
    if (row != _inputLayout)
        return;
    // With 400 available, a title of 80 and a spacing of 10, the box gets 400 - 100 = 300. A title
    // that takes up everything leaves it 0, never a negative width.
    const float taken = _titleText->getContentSize().width + getComponentSpacing() + GAP_AFTER_BOX;
    _editBox->setContentSize(Size(std::max(0.0f, getAvailableWidth() - taken), getFontSize() + BOX_PADDING));
}

void LabelInputMenu::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    MenuLayer::visit(renderer, parentTransform, parentFlags);
    // Clearing the flag makes this a single request; otherwise the keyboard would be opened again
    // at every frame.
    if (std::exchange(_isToTakeKeys, false))
        _editBox->openKeyboard();
}

void LabelInputMenu::editBoxReturn(ui::EditBox*) {
    // If an ancestor is hidden, the editing was interrupted rather than finished, so the next
    // visit opens the keyboard again. After a plain return the flag stays false.
    _isToTakeKeys = !ui::Widget::isAncestorsVisible(this);
}

void LabelInputMenu::onExit() {
    // The delegate is told before the base class exits. It is kept until cleanup, as a node can
    // leave the stage and enter it again.
    if (_delegate)
        _delegate->labelInputMenuWillExit(this);
    MenuLayer::onExit();
}

void LabelInputMenu::cleanup() {
    MenuLayer::cleanup();
    _delegate = nullptr;
}
