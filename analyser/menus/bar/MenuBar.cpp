/*
 * Builds the menu bar's controls from left to right: handle, left group, middle group, right
 * group, status. Each group is placed against the right edge of the one before it, and the status
 * goes into a button of the right group, so the order of the build steps matters. The groups are
 * filled through addButton and then measured and placed by addGroup. A rebuild throws away every
 * child and replaces the member pointers, and updateMenuBar then fits the new buttons to the
 * application state.
 */
#include "analyser/menus/bar/MenuBar.h"

#include "analyser/menus/bar/ButtonSkin.h"
#include "analyser/menus/bar/PlayMenuBar.h"
#include "analyser/popovers/MenuLayer.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/popovers/SwallowTouches.h"
#include "analyser/state/AppState.h"
#include "engine/director/Director.h"
#include "engine/scene/LayerColor.h"
#include "engine/sprites/Sprite.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/layout/Layout.h"

#include <algorithm>
#include <functional>

using namespace engine;

namespace {

// The left group slides under the handle, and the replay bar under the right group.
constexpr int HANDLE_Z_ORDER = 1;
// The backing lies above the middle group, which keeps the default order, and below the right
// group. It covers the part of the replay bar that reaches under the right group.
constexpr int BACKING_Z_ORDER = 2;
constexpr int RIGHT_GROUP_Z_ORDER = 3;

// The expanded layout needs room for so many buttons and for the status, which is so many icons wide.
constexpr int EXPANDED_BUTTON_COUNT = 8;
// Counted on the scaled width of the connection icon.
constexpr double STATUS_PER_ICON_WIDTH = 1.5;

// Changes the scale and leaves the content size as it was. Whoever needs the width on screen must
// multiply by the scale or take the bounding box.
Sprite* scaleToHeight(Sprite* sprite, float height) {
    sprite->setScale(height / sprite->getContentSize().height);
    return sprite;
}

float getWidth(const Node* node) {
    return node->getContentSize().width;
}

// Adds up content sizes and ignores scales, which fits the buttons because scaleToBar sizes them
// by content.
float getChildrenWidth(const Node* group) {
    float width = 0;
    for (const Node* child : group->getChildren())
        width += getWidth(child);
    return width;
}

} // namespace

MenuBar* MenuBar::createWithScreenType(ScreenType screenType) {
    auto* bar = new MenuBar;
    return finishCreate(bar, bar->init(screenType));
}

bool MenuBar::init(ScreenType screenType) {
    if (!Layer::init())
        return false;
    _screenType = screenType;
    recreateMenuBar();
    return true;
}

MenuBar::~MenuBar() {
    // The endless turning of the wheels would hold them beyond a bar that was never in a scene.
    removeAllChildrenWithCleanup(true);
}

float MenuBar::getFlyInOutButtonWidth() const {
    return _flyInOutButton->getBoundingBox().size.width;
}

// With the shown place at 0 and the hidden one at 800, a bar at 200 gives 100 - 100 * 200 / 800 =
// 75. Without any travel it counts as fully shown, which also avoids a division by zero.
float MenuBar::getPercentShown() const {
    const float travel = getHiddenX() - getShownX();
    return travel > 0 ? 100 - 100 * (getPositionX() - getShownX()) / travel : 100;
}

void MenuBar::recreateMenuBar() {
    removeAllChildrenWithCleanup(true);
    // Made before the groups because buildLeftGroup needs its width to choose the layout. It gets
    // its parent in buildStatus.
    _connectedSprite = scaleToHeight(Sprite::create("connectedIcon.png"), _contentSize.height / 4);

    buildHandle();
    buildLeftGroup();
    buildMiddleGroup();
    buildRightGroup();
    buildStatus();
    updateMenuBar();
}

void MenuBar::buildHandle() {
    _flyInOutButton = ui::Button::create("FlyinUnselected.png");
    // Must be known before the first addButton, since scaleToBar applies it to every button. A bar
    // 60 high and a handle image 120 high give 0.5.
    _imageScale = _contentSize.height / _flyInOutButton->getNormalTextureSize().height;
    scaleToBar(_flyInOutButton);
    _flyInOutButton->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    // The button's own touch handling is off, because the listener below has to follow the whole
    // drag.
    _flyInOutButton->setTouchEnabled(false);
    addChild(_flyInOutButton, HANDLE_Z_ORDER);

    auto* listener =
        swallowTouches(_flyInOutButton, std::bind_front(&MenuBar::flyInOutButtonTouchBegan, this));
    listener->onTouchMoved = std::bind_front(&MenuBar::flyInOutButtonTouchMoved, this);
    listener->onTouchEnded = std::bind_front(&MenuBar::flyInOutButtonTouchEnded, this);
    listener->onTouchCancelled = std::bind_front(&MenuBar::flyInOutButtonTouchCancelled, this);
}

void MenuBar::buildLeftGroup() {
    _leftLayout = MenuLayer::createLinearLayout();
    _modeButton = addButton(_leftLayout, skins::SPECTRUM, &MenuBar::modePressed);
    _cursorsButton = addButton(_leftLayout, skins::CURSORS, &MenuBar::cursorsPressed);
    _measureButton = addButton(_leftLayout, skins::MEASURE, &MenuBar::measurePressed);
    _triggerButton = addButton(_leftLayout, skins::TRIGGER, &MenuBar::triggerPressed);

    // The eight buttons are mode, cursors, measure, trigger, demo, settings, run and switch, each
    // taken to be as wide as the mode button. With a bar of 1000, a handle of 40, buttons of 80
    // and a scaled icon of 40, the spare width is 1000 - (40 + 640 + 60) = 260. Exactly 0 still
    // counts as expanded.
    const double spare = _contentSize.width -
                         (getWidth(_flyInOutButton) + EXPANDED_BUTTON_COUNT * getWidth(_modeButton) +
                          STATUS_PER_ICON_WIDTH * _connectedSprite->getScale() * getWidth(_connectedSprite));
    _isExpandedLayout = spare >= 0;
    if (_isExpandedLayout) {
        // An empty button without action takes up the spare width and so pushes demo and settings
        // to the right.
        MenuLayer::setUIWidth(addButton(_leftLayout, skins::BLANK, nullptr), spare);
        _demoButton = addButton(_leftLayout, skins::DEMO, &MenuBar::demoPressed);
        _settingsButton = addButton(_leftLayout, skins::SETTINGS, &MenuBar::settingsPressed);
    } else {
        // No release action here: the shared button must also see the start of a press to time a
        // long one, so it gets a listener for all touch events.
        _demoButton = addButton(_leftLayout, skins::DEMO, nullptr);
        _demoButton->addTouchEventListener(std::bind_front(&MenuBar::demoSettingButtonPress, this));
        // A rebuild may go from the expanded to the compact layout, and the old pointer would then
        // refer to a removed button.
        _settingsButton = nullptr;
    }
    addGroup(_leftLayout, _flyInOutButton);
}

void MenuBar::buildMiddleGroup() {
    _middleLayout = MenuLayer::createLinearLayout();
    // Without an action, since taps, long presses and drags all arrive through the listener below.
    _runPauseButton = addButton(_middleLayout, skins::PAUSE, nullptr);
    _runPauseButton->setTouchEnabled(false);
    auto* listener =
        swallowTouches(_runPauseButton, std::bind_front(&MenuBar::runPauseButtonTouchBegan, this));
    listener->onTouchMoved = std::bind_front(&MenuBar::runPauseButtonTouchMoved, this);
    listener->onTouchEnded = std::bind_front(&MenuBar::runPauseButtonTouchEnded, this);
    listener->onTouchCancelled = std::bind_front(&MenuBar::runPauseButtonTouchCancelled, this);
    // Called before the replay bar is added, so the group is measured as wide as the run button
    // alone. The right group is placed against that edge.
    addGroup(_middleLayout, _leftLayout);

    // The replay bar hangs out of its group. Slid in, it has exactly the place of the left group.
    PlayMenuBar* playBar = PlayMenuBar::create();
    playBar->setContentSize(_leftLayout->getContentSize());
    playBar->setNeedsLayout();
    _playBarHolder = ui::Widget::create();
    _playBarHolder->ignoreContentAdaptWithSize(false);
    _playBarHolder->setContentSize(_leftLayout->getContentSize());
    // Lets the replay bar fade along when dragPlayBar sets the opacity of its holder.
    _playBarHolder->setCascadeOpacityEnabled(true);
    _playBarHolder->addChild(playBar);
    _middleLayout->addChild(_playBarHolder);
}

void MenuBar::buildRightGroup() {
    _rightLayout = MenuLayer::createLinearLayout();
    _switchButton = addButton(_rightLayout, skins::SWITCH_TO_POWER, &MenuBar::switchPressed);
    _statusButton = addButton(_rightLayout, skins::BLANK, &MenuBar::statusPressed);
    // The status button gets what remains. With a bar of 1000, a middle group that ends at 840 and
    // a switch button of 80, that is 80. In a bar too narrow for the buttons it becomes 0 instead
    // of negative.
    const float rest =
        _contentSize.width - _middleLayout->getBoundingBox().getMaxX() - getWidth(_switchButton);
    MenuLayer::setUIWidth(_statusButton, std::max(0.0f, rest));
    addGroup(_rightLayout, _middleLayout);
    _rightLayout->setLocalZOrder(RIGHT_GROUP_Z_ORDER);

    LayerColor* backing = LayerColor::create(Color4B::BLACK, getWidth(_rightLayout), _contentSize.height);
    backing->setPosition(_rightLayout->getPosition());
    addChild(backing, BACKING_Z_ORDER);
}

// From the top: the live label, the connection icon, the two wheels that turn while data are loaded.
void MenuBar::buildStatus() {
    // Positions are relative to the status button. In a bar 80 high the icon is 20 high and spans
    // 30 to 50, so the label is centred at 65 and the wheels at 15.
    const Size size = _statusButton->getContentSize();
    const float x = size.width / 2;
    _connectedSprite->setPosition(x, size.height / 2);
    _statusButton->addChild(_connectedSprite);
    const Rect iconBox = _connectedSprite->getBoundingBox();

    _liveText = ui::Text::create(AppState::getLocalizedString("MENU_BAR_LIVE_TEXT"), AppState::FONT_BOLD,
                                 getTitleSize());
    _liveText->setTextColor(TITLE_COLOR);
    _liveText->setPosition(Vec2(x, (size.height + iconBox.getMaxY()) / 2));
    // A long translation is shrunk to the button's width; a short one keeps its size.
    if (getWidth(_liveText) > size.width)
        _liveText->setScale(size.width / getWidth(_liveText));
    _statusButton->addChild(_liveText);

    // Both wheels get the same height and centre, so they turn one inside the other.
    const auto addWheel = [&](Sprite* wheel) {
        scaleToHeight(wheel, getTitleSize());
        wheel->setPosition(x, iconBox.getMinY() / 2);
        _statusButton->addChild(wheel);
        return wheel;
    };
    _outerWheelSprite = addWheel(createOuterWheel());
    _innerWheelSprite = addWheel(createInnerWheel());
    hideLoadingAnimation();
}

// Sets the content size rather than a scale, so that the group widths and the neighbours'
// positions come out right.
void MenuBar::scaleToBar(ui::Button* button) const {
    button->ignoreContentAdaptWithSize(false);
    button->setContentSize(button->getNormalTextureSize() * _imageScale);
}

// The images must be loaded before scaleToBar, which reads their size. A null action leaves the
// button without a release handler, for spacers and for buttons that have their own listeners.
ui::Button* MenuBar::addButton(Node* group, const ButtonSkin& skin, void (MenuBar::*action)()) {
    ui::Button* button = ui::Button::create();
    button->setCascadeOpacityEnabled(true);
    loadImages(button, skin);
    scaleToBar(button);
    showTitle(button, skin);
    if (action) {
        onRelease(button, [this, action] {
            if (!MenuController::getInstance()->getTopMenu()) // opened by another finger meanwhile
                (this->*action)();
        });
    }
    group->addChild(button);
    return button;
}

// Call it after the group's buttons are added, because the width is their sum, and after the left
// neighbour has its final place and size.
void MenuBar::addGroup(ui::Layout* group, const Node* leftNeighbour) {
    group->setContentSize(Size(getChildrenWidth(group), _contentSize.height));
    group->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
    group->setPosition(Vec2(leftNeighbour->getBoundingBox().getMaxX(), 0));
    addChild(group);
}
