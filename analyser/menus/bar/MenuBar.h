#pragma once

#include "analyser/popovers/MenuController.h"
#include "analyser/state/MiscellaneousSettingsAndInfo.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Widget.h"

#include <cstdint>
#include <string>

namespace engine {
class FiniteTimeAction;
class Sprite;
} // namespace engine

namespace engine::ui {
class Button;
class Layout;
class Text;
} // namespace engine::ui

struct ButtonSkin;
enum class Gesture;

/// The strip along the bottom of the window. From the left: the handle that slides it away; the buttons that
/// open the menus; the run button, which in the spectrum application pulls the replay bar in over them; the
/// switch between the two applications; the status of the accessory.
class MenuBar : public engine::Layer {
public:
    using ScreenType = MiscellaneousSettingsAndInfo::ScreenType;
    using RunMode = MiscellaneousSettingsAndInfo::RunMode;
    enum BatteryLevel : int { BATTERY_NONE, BATTERY_CRITICAL, BATTERY_LOW, BATTERY_MEDIUM, BATTERY_HIGH };

    // Building (MenuBar.cpp)
    static MenuBar* createWithScreenType(ScreenType screenType);
    using Layer::init;
    bool init(ScreenType screenType);
    ~MenuBar() override;
    /// Builds every control anew for the bar's size; the replay bar is out afterwards.
    void recreateMenuBar();

    ScreenType getScreenType() const { return _screenType; }
    /// Whether the bar is wide enough for a settings button of its own.
    bool getIsExpandedLayout() const { return _isExpandedLayout; }
    float getFlyInOutButtonWidth() const;
    /// 100 at the left edge of the window, 0 when only the handle is left at the right edge.
    float getPercentShown() const;

    // Looks (MenuBarSkin.cpp)
    /// Brings images and titles in step with the application state, which the bar does not watch.
    void updateMenuBar();
    void updateBatteryLevelAndConnectedSpite();
    static void updateTitleLabelInButton(engine::ui::Button* button, const std::string& title,
                                         const std::string& fontFile, float fontSize,
                                         const engine::Color4B& color);
    void setConnectedStatus(bool connected);
    bool getConnectedStatus() const { return _isConnected; }
    void setBatteryLevel(BatteryLevel level);
    void setRunMode(RunMode runMode);
    RunMode getRunMode() const;
    void showLiveText();
    void hideLiveText();
    void showLoadingAnimation();
    void hideLoadingAnimation();
    void unHighlightAllButtons();

    // Slides (MenuBarSlides.cpp)
    void show(bool animated);
    void hide(bool animated);
    void showPlayBar(bool animated);
    void hidePlayBar(bool animated);
    /// The nudges that answer a tap on a handle: they show that it is meant to be dragged.
    void animateBounceFromLeft();
    void animateBounceFromRight();
    void animatePlayBarBounceFromLeft();
    void animatePlayBarBounceFromRight();

    // Touches (MenuBarGestures.cpp)
    bool flyInOutButtonTouchBegan(engine::Touch* touch, engine::Event* event);
    void flyInOutButtonTouchMoved(engine::Touch* touch, engine::Event* event);
    void flyInOutButtonTouchEnded(engine::Touch* touch, engine::Event* event);
    void flyInOutButtonTouchCancelled(engine::Touch* touch, engine::Event* event);
    bool runPauseButtonTouchBegan(engine::Touch* touch, engine::Event* event);
    void runPauseButtonTouchMoved(engine::Touch* touch, engine::Event* event);
    void runPauseButtonTouchEnded(engine::Touch* touch, engine::Event* event);
    void runPauseButtonTouchCancelled(engine::Touch* touch, engine::Event* event);
    void demoSettingButtonPress(engine::Ref* sender, engine::ui::Widget::TouchEventType event);

    void startRunPauseButtonPressedTimer();
    void stopRunPauseButtonPressedTimer();
    void runPauseButtonPressTimeout(float dt);
    void startDemoSettingsButtonPressedTimer();
    void stopDemoSettingsButtonPressedTimer();
    void demoSettingButtonPressTimeout(float dt);

protected:
    MenuBar() = default;

private:
    /// One action for each of the three nodes that move when the replay bar does.
    struct PlayBarMove {
        engine::FiniteTimeAction* left;
        engine::FiniteTimeAction* middle;
        engine::FiniteTimeAction* holder;
    };
    static const engine::Color4B TITLE_COLOR;

    // MenuBar.cpp
    void buildHandle();
    void buildLeftGroup();
    void buildMiddleGroup();
    void buildRightGroup();
    void buildStatus();
    void scaleToBar(engine::ui::Button* button) const;
    engine::ui::Button* addButton(engine::Node* group, const ButtonSkin& skin, void (MenuBar::*action)());
    void addGroup(engine::ui::Layout* group, const engine::Node* leftNeighbour);

    // MenuBarSkin.cpp
    float getTitleSize() const { return _contentSize.height / 5; }
    static void loadImages(engine::ui::Button* button, const ButtonSkin& skin);
    void showTitle(engine::ui::Button* button, const ButtonSkin& skin) const;
    void applySkin(engine::ui::Button* button, const ButtonSkin& skin) const;
    static bool isSpectrumApplication();
    bool isPlayBarShown() const;
    bool demoButtonStandsForSettings() const;
    void _updateMenuBar(float dt);

    // MenuBarActions.cpp
    void openMenuOver(engine::ui::Button* button, MenuController::Menu menu);
    void modePressed();
    void cursorsPressed();
    void measurePressed();
    void triggerPressed();
    void demoPressed();
    void settingsPressed();
    void switchPressed();
    void statusPressed();
    void runPausePressed();

    // MenuBarSlides.cpp. As a number, `shown` runs from 0, the replay bar out, to 1, the replay bar in.
    void updateMenuBarAfter(float seconds);
    float getShownX() const;
    float getHiddenX() const;
    void slideTo(float x, bool animated);
    void bounce(float outFraction, float restX);
    float getRunButtonX(float shown) const;
    void stopPlayBar();
    void placePlayBar(float runButtonX);
    void slidePlayBar(bool shown, bool animated);
    void bouncePlayBar(bool shown);
    PlayBarMove createPlayBarMove(float seconds, float shown) const;
    void runPlayBarMove(const PlayBarMove& move);

    // MenuBarGestures.cpp
    bool beginGesture(const engine::Node* button, const engine::Touch* touch, const char* outsideMessage);
    Gesture endGesture(const engine::Touch* touch) const;
    void dragPlayBar(float distance);
    void releasePlayBar(Gesture gesture);

    ScreenType _screenType = MiscellaneousSettingsAndInfo::SCREEN_3;
    float _imageScale = 1; // makes the handle as high as the bar
    bool _isExpandedLayout = false;
    bool _isConnected = false;
    bool _showSettingsInDemoButton = false;
    bool _runPauseLongPressFired = false;
    std::int64_t _touchBeganTimestamp = 0;
    BatteryLevel _batteryLevel = BATTERY_NONE;

    // All are held by their parents.
    engine::ui::Button* _flyInOutButton = nullptr;
    engine::ui::Layout* _leftLayout = nullptr;
    engine::ui::Layout* _middleLayout = nullptr;
    engine::ui::Layout* _rightLayout = nullptr;
    engine::ui::Button* _modeButton = nullptr;
    engine::ui::Button* _triggerButton = nullptr;
    engine::ui::Button* _cursorsButton = nullptr;
    engine::ui::Button* _measureButton = nullptr;
    engine::ui::Button* _demoButton = nullptr;
    engine::ui::Button* _settingsButton = nullptr; // only in the expanded layout
    engine::ui::Button* _runPauseButton = nullptr;
    engine::ui::Button* _switchButton = nullptr;
    engine::ui::Button* _statusButton = nullptr;
    engine::Sprite* _outerWheelSprite = nullptr;
    engine::Sprite* _innerWheelSprite = nullptr;
    engine::Sprite* _connectedSprite = nullptr;
    engine::ui::Text* _liveText = nullptr;
    engine::ui::Widget* _playBarHolder = nullptr;
};
