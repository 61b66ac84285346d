/*
 * Runs the main scene with a simulated accessory or the built-in demo and checks what the user
 * gets to see and do. Tests change the shared state, plug or unplug the accessory on the bus, or
 * press buttons and keys; a frame or pass then lets the scene react before its children, labels
 * and state are read. Whatever depends on the accessory's threads is polled with waitUntil, so the
 * order is change, let the scene run, then check.
 */
#include "analyser/scene/MainScene.h"

#include "analyser/menus/bar/MenuBar.h"
#include "analyser/menus/settings/SettingsMenu.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/scene/AcquirePopover.h"
#include "analyser/scene/ChannelGuideLayer.h"
#include "analyser/scene/ConnectionPopoverLayer.h"
#include "analyser/scene/ReadoutStrip.h"
#include "analyser/scene/ScalingPopoverLayer.h"
#include "analyser/views/accesspoints/SSIDLayer.h"
#include "analyser/views/accesspoints/SpectrumMeasureLayer.h"
#include "analyser/views/plot/CursorsLayer.h"
#include "analyser/views/plot/GridLayer.h"
#include "analyser/views/plot/OverlayLayer.h"
#include "analyser/views/power/PowerLayer.h"
#include "analyser/views/power/PowerUIAndTouchLayer.h"
#include "analyser/views/spectrum/RssiLayer.h"
#include "analyser/views/waterfall/WaterfallLayer.h"
#include "analyser/views/waterfall/WaterfallThresholdAndTouchLayer.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/ImageView.h"
#include "tests/support/PressKey.h"
#include "tests/support/RunningProgram.h"

#include <gtest/gtest.h>

#include <map>
#include <typeindex>

namespace {

using enum SpectrumSettings::DisplayFrequencyBand;
using enum SpectrumSettings::DisplayMode;
namespace touches = engine::touches;

constexpr std::uint8_t DUAL_BAND = 7;
// The demo that takes over after unplugging also reports this product id, so the tests use it to
// tell that the lost accessory has been replaced.
constexpr std::uint8_t TRI_BAND = 12;

struct MainSceneTest : testing::Test, RunningProgram {
    // Draws a frame so that the scene can rebuild its views, then names its direct children in
    // their order. Types outside the table are skipped, and a view that is there twice is named
    // twice, as the two grids of MODE_BOTH are.
    std::string describeViews() {
        static const std::map<std::type_index, const char*> NAMES = {
            {typeid(GridLayer), "grid"},         {typeid(RssiLayer), "traces"},
            {typeid(SSIDLayer), "networks"},     {typeid(SpectrumMeasureLayer), "measured"},
            {typeid(CursorsLayer), "cursors"},   {typeid(OverlayLayer), "legends"},
            {typeid(WaterfallLayer), "fall"},    {typeid(WaterfallThresholdAndTouchLayer), "thresholds"},
            {typeid(PowerLayer), "power"},       {typeid(PowerUIAndTouchLayer), "trigger"},
            {typeid(ChannelGuideLayer), "guide"}};
        frame();
        std::string views;
        for (const engine::Node* child : scene().getChildren())
            if (const auto name = NAMES.find(typeid(*child)); name != NAMES.end())
                views += (views.empty() ? "" : " ") + std::string(name->second);
        return views;
    }

    // Compares whole label texts, not parts of them. Plain texts such as "(2:06s)" are passed as
    // well as keys, which relies on a text without a translation coming back unchanged.
    bool shows(const std::string& key, engine::Node* root = nullptr) {
        return std::ranges::any_of(findAll<engine::Label>(root), [&](const engine::Label* label) {
            return label->getString() == AppState::getLocalizedString(key);
        });
    }

    MenuBar& bar() { return *MenuController::getInstance()->getMenuBar(); }

    SpectrumSettings& spectrum = state.spectrumSettings;
};

TEST_F(MainSceneTest, StacksTheViewsOfEachMode) {
    ASSERT_TRUE(waitUntilStreaming());
    const struct {
        SpectrumSettings::DisplayMode mode;
        SpectrumSettings::DisplayFrequencyBand band;
        bool accessPoints;
        const char* views;
    } cases[] = {
        {MODE_SPECTRUM, BAND_2P4GHZ, true, "grid traces networks cursors legends guide measured"},
        {MODE_SPECTRUM, BAND_5GHZ, false, "grid traces cursors legends guide"},
        {MODE_WATERFALL, BAND_5GHZ, true, "grid fall cursors thresholds legends guide"},
        {MODE_BOTH, BAND_6GHZ, true,
         "grid grid fall traces cursors cursors thresholds legends legends guide measured"},
    };
    // The cases run on one scene, so each one also checks that the views of the case before are
    // gone.
    for (const auto& [mode, band, accessPoints, views] : cases) {
        spectrum.displayMode = mode;
        spectrum.frequencyBand = band;
        spectrum.enableSSID = accessPoints;
        EXPECT_EQ(describeViews(), views);
    }

    // The table belongs to the spectrum, so switching to the power view must close it and end its
    // editing, in the scene and in the state alike.
    scene().showSSIDUtilizationTable();
    state.misc.ssidUtilizationTableEditMode = true;
    state.commonSettings.spectrumMode = false;
    EXPECT_EQ(describeViews(), "grid power cursors trigger legends");
    EXPECT_FALSE(scene().getSSIDUtilizationTableShown() || state.misc.ssidUtilizationTableShown ||
                 state.misc.ssidUtilizationTableEditMode);
}

TEST_F(MainSceneTest, FollowsAnAccessoryFromPluggingInToUnplugging) {
    ASSERT_TRUE(waitUntilStreaming());
    spectrum.frequencyBand = BAND_6GHZ;
    ASSERT_TRUE(plugIn(DUAL_BAND));
    // A dual-band accessory has no 6 GHz, so the band chosen for the demo falls back to 2.4 GHz.
    EXPECT_EQ(spectrum.frequencyBand, BAND_2P4GHZ);
    EXPECT_TRUE(bar().getConnectedStatus());
    EXPECT_TRUE(waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount > 0; }));
    EXPECT_LT(state.misc.rssiLimitLow, state.misc.rssiLimitHigh);

    bus.withAccessory([](SimulatedAccessory& accessory) { accessory.batteryVolts = 3.5f; });
    // The new voltage is known only once the accessory answers a status request.
    getAccessoryCommunicationDelegate()->sendStatusRequest();
    ASSERT_TRUE(waitUntil([&] { return shows("BATTERY_LOW_ALERT_TITLE"); }));

    bus.unplug();
    // Nobody pressed a button: the battery alert must go together with the accessory it spoke of.
    EXPECT_TRUE(waitUntil([&] { return !bar().getConnectedStatus() && !find<AlertViewLayer>(); }));
    EXPECT_TRUE(waitUntil([&] { return state.getAccessoryInfo().productId == TRI_BAND; }));
    EXPECT_TRUE(waitUntilStreaming());
}

TEST_F(MainSceneTest, WhatALostAccessoryMeasuredStaysAsItWasReadUntilTheDemoPlays) {
    const auto hasBadge = [this] {
        return std::ranges::any_of(scene().getChildren(), [](engine::Node* child) {
            return child->isVisible() && dynamic_cast<engine::ui::ImageView*>(child);
        });
    };
    ASSERT_TRUE(plugIn(DUAL_BAND));
    state.commonSettings.externalAttenuation = 10;
    ASSERT_FALSE(hasBadge());
    bus.unplug();
    // Stops at whichever comes first, the badge or the loss of the 10 dB attenuation. By then the
    // demo must already have replaced the accessory, or the old readings would be shown with an
    // attenuation they were not taken with.
    ASSERT_TRUE(waitUntil([&] { return hasBadge() || state.getAttenuation() == 0; }));
    EXPECT_EQ(state.getAccessoryInfo().productId, TRI_BAND);
    EXPECT_TRUE(waitUntil(hasBadge));
}

TEST_F(MainSceneTest, KeepsTheBandOfAConfigurationThatBringsAnotherDemo) {
    ASSERT_TRUE(waitUntilStreaming());
    spectrum.frequencyBand = BAND_6GHZ;
    SettingsMenu::saveConfig(1);
    // Another demo pulls the band to 2.4 GHz, so the saved configuration has both a band and a
    // demo to bring back.
    state.demoState.hardware = DemoState::DEMO_HDWR_SKARVO_Tarsel;
    getAccessoryCommunicationDelegate()->setCommunictationStage(Stage::SendDiscover);
    ASSERT_TRUE(waitUntil([&] { return spectrum.frequencyBand == BAND_2P4GHZ; }));

    SettingsMenu::loadConfig(1);
    // The band is checked only after the restored demo streams, because starting a demo can set
    // the band too, as just seen.
    ASSERT_TRUE(waitUntilStreaming());
    EXPECT_EQ(spectrum.frequencyBand, BAND_6GHZ);
}

TEST_F(MainSceneTest, TheDemosBandIsNoChoiceOfTheUser) {
    ASSERT_TRUE(plugIn(TRI_BAND));
    spectrum.frequencyBand = BAND_5GHZ;
    // This frame lets the scene see 5 GHz as the user's choice; the one after unplugging shows it
    // the demo's band. Without them the scene could not tell which of the two to restore.
    frame();
    state.demoState.hardware = DemoState::DEMO_HDWR_SKARVO_900MHZ;
    state.demoState.signalType = DemoState::SIGNAL_900MHZ_JAPAN;
    bus.unplug();
    ASSERT_TRUE(waitUntil([&] {
        return spectrum.frequencyBand == BAND_SUB1GHZ &&
               spectrum.sub1GHzBand == SpectrumSettings::REGION_JAPAN;
    }));
    frame();
    ASSERT_TRUE(plugIn(TRI_BAND));
    EXPECT_EQ(spectrum.frequencyBand, BAND_5GHZ);
}

TEST_F(MainSceneTest, KeepsClicksFromTheBarWhileConnecting) {
    ASSERT_TRUE(waitUntilStreaming());
    state.misc.connecting = true;
    pass();
    ASSERT_TRUE(shows("CONNECTING_TO_ACCESSORY_MSG"));
    // press() succeeds because the button is found and clicked; that the click is swallowed shows
    // only in the missing menu.
    ASSERT_TRUE(press("MENU_BAR_CURSORS_BUTTON"));
    EXPECT_EQ(MenuController::getInstance()->getTopMenu(), nullptr);

    state.misc.connecting = false;
    pass();
    EXPECT_EQ(find<ConnectionPopoverLayer>(), nullptr);
    ASSERT_TRUE(press("MENU_BAR_CURSORS_BUTTON"));
    EXPECT_NE(MenuController::getInstance()->getTopMenu(), nullptr);
}

TEST_F(MainSceneTest, NoKeyReachesAPlotThatIsCovered) {
    ASSERT_TRUE(waitUntilStreaming());
    MenuController& menus = *MenuController::getInstance();
    const struct {
        const char* name;
        std::function<void()> open, close;
    } covers[] = {
        {"a menu",
         [&] {
             menus.showMenuOverBox(MenuController::SETTINGS_MENU, {440, 0, 80, 75});
         },
         [&] { menus.hideAllMenus(false); }},
        {"a table", [this] { scene().showSSIDTable(); }, [this] { scene().removeSSIDTable(); }},
        {"a report", [this] { scene().createSiteEvaluationReport(); },
         [this] { EXPECT_TRUE(press("SITE_EVALUATION_CANCEL_BUTTON")); }},
        {"an alert", [] { AlertViewLayer::showNotice("BATTERY_LOW_ALERT_TITLE", ""); },
         [this] { EXPECT_TRUE(press("ALERTVIEW_OK")); }},
        {"a connection that begins", [this] { state.misc.connecting = true; },
         [this] { state.misc.connecting = false; }},
    };
    for (const auto& [name, open, close] : covers) {
        // Read afresh in every round, since the key pressed after the last cover closed has
        // lengthened the range.
        const std::int64_t range = state.misc.displayTimeRange;
        open();
        pass();
        pressKey(engine::EventKeyboard::KeyCode::DOWN_ARROW);
        EXPECT_EQ(state.misc.displayTimeRange, range) << name;
        close();
        pass();
        // The same key must work again once the cover is gone, so a cover that left the keys
        // blocked would fail here.
        pressKey(engine::EventKeyboard::KeyCode::DOWN_ARROW);
        EXPECT_GT(state.misc.displayTimeRange, range) << name;
    }
}

TEST_F(MainSceneTest, WarnsOfTheBatteryOnceAndOffersTheScansAgainOnce) {
    ASSERT_TRUE(waitUntilStreaming());
    getAccessoryCommunicationDelegate()->stopThread(); // the test alone reports the battery
    // Sets a voltage as if the accessory had reported it, lets the scene react and counts the
    // alerts on show.
    const auto alertsAt = [&](float volts) {
        state.misc.batteryLevel = volts;
        pass();
        return findAll<AlertViewLayer>().size();
    };
    EXPECT_EQ(alertsAt(3.9f), 1u);
    // 4.3 V is above the 3.9 V that raised the alert but does not take it away; only 4.6 V does.
    // The gap keeps a voltage that wavers from raising the alert again and again.
    EXPECT_EQ(alertsAt(4.3f), 1u);
    EXPECT_EQ(alertsAt(4.6f), 0u);
    EXPECT_TRUE(spectrum.enableSSID);

    EXPECT_EQ(alertsAt(0), 1u);
    EXPECT_TRUE(shows("BATTERY_NONE_ALERT_TITLE"));
    ASSERT_TRUE(press("ALERTVIEW_OK"));
    EXPECT_FALSE(spectrum.enableSSID);
    spectrum.enableInternalSSID = true; // as the menu's OFF leaves it
    // The scans were switched off by the empty battery, so its return brings an offer to switch
    // them on.
    EXPECT_EQ(alertsAt(4.6f), 1u);
    ASSERT_TRUE(press("ALERTVIEW_YES"));
    EXPECT_TRUE(spectrum.enableSSID);
    EXPECT_FALSE(spectrum.enableInternalSSID);
    spectrum.enableSSID = false;
    // The user has now switched the scans off, and the offer was already made, so a further rise
    // must not repeat it.
    EXPECT_EQ(alertsAt(4.7f), 0u);
}

TEST_F(MainSceneTest, SaysThatNoMailCanBeSentToSupport) {
    state.misc.ssidPowerError = true;
    pass();
    ASSERT_TRUE(press("ALERTVIEW_CONTACT_US"));
    EXPECT_TRUE(shows("EMAIL_FAIL_ALERT_TITLE"));
    // The notice about the mail takes the place of the power alert and does not pile up on it.
    EXPECT_EQ(findAll<AlertViewLayer>().size(), 1u);
}

TEST_F(MainSceneTest, KeepsWhatIsOnShowThroughAnyResize) {
    ASSERT_TRUE(waitUntil([&] { return state.spectrum2p4GHz.history.sweepCount > 0; }));
    state.cursorsDisplay.cursorsActive = true;
    state.misc.ssidPowerError = true;
    scene().showSSIDTable();
    scene().showSSIDAcquirePopover(600);
    pass();

    // Sizes too small to lay anything out come first; anything that scales by the old size must
    // survive them and come out right at 900 by 600.
    for (const auto& [width, height] : {std::pair{1, 1}, {300, 70}, {2, 700}, {1100, 700}}) {
        bar().hide(false);
        resize(width, height);
        // At a width of 300 the power view is drawn first and then the spectrum; at the other
        // widths the spectrum is drawn twice. The narrow window thus also sees a change of mode.
        for (const bool spectrumMode : {width != 300, true}) {
            state.commonSettings.spectrumMode = spectrumMode;
            frame();
        }
        scene().showSSIDTable();
    }
    bar().hide(false); // a window no wider than the handle cannot tell in from out
    resize(900, 600);
    pass();
    // The alert raised before the resizing is gone, while the table, the cursors and the countdown
    // remain.
    EXPECT_EQ(find<AlertViewLayer>(), nullptr);
    EXPECT_TRUE(scene().getSSIDTableShown());
    EXPECT_EQ(bar().getPercentShown(), 0);
    // The cursor keeps its share of the plot: a quarter of the way from 2400 to 2500 MHz is 2425
    // MHz, whatever the width.
    EXPECT_TRUE(shows("@Hz: 2425 MHz", find<ReadoutStrip>()));
    EXPECT_EQ(find<GridLayer>()->getContentSize().width, 900);
    EXPECT_EQ(find<AcquirePopover>()->getBoundingBox().getMaxX(), 900);
}

TEST_F(MainSceneTest, APointIsAPixelUnlessTheWindowIsTooSmallForTheBar) {
    const engine::GLView& view = *engine::Director::getInstance()->getOpenGLView();
    // 440 is too narrow and 295 too low for the bar, so both windows are drawn at half scale. The
    // scene then has twice as many points, 880 across or 590 up, and the bar keeps its expanded
    // layout.
    for (const auto& [width, height, scale] :
         {std::tuple{440, 640, 0.5f}, {960, 640, 1.0f}, {600, 295, 0.5f}, {1100, 700, 1.0f}}) {
        resize(width, height);
        EXPECT_FLOAT_EQ(view.getScaleX(), scale) << width;
        EXPECT_FLOAT_EQ(scene().getContentSize().height * scale, static_cast<float>(height));
        EXPECT_TRUE(bar().getIsExpandedLayout());
    }
}

TEST_F(MainSceneTest, CountsAScanDownToZero) {
    scene().showSSIDAcquirePopover(125.3f);
    // A countdown that is already running is not restarted, so what is left of 125.3 s is rounded
    // up to 126 s, or 2:06, and not to 0:05.
    scene().showSSIDAcquirePopover(5);
    frame(0.1f);
    EXPECT_TRUE(shows("(2:06s)"));
    // More time than is left must stop at zero and not run into negative numbers.
    find<AcquirePopover>()->countDown(200);
    EXPECT_TRUE(shows("(0:00s)"));
    scene().hideSSIDAcquirePopover();
    EXPECT_EQ(find<AcquirePopover>(), nullptr);
}

TEST_F(MainSceneTest, TheScalingPopoverMarksTheStepsPassedAndFadesOut) {
    ScalingPopoverLayer& popover = *scene().getScalingPopover();
    // Without vertical steps, the sprites found below are the five horizontal boxes alone.
    popover.setVerticalScaleCount(0);
    popover.show(true);
    frame();
    popover.setHorizontalScaleCount(5);
    popover.setPreviouslySelectedHorizontalScale(1);
    popover.setSelectedHorizontalScale(3);
    frame();
    std::string boxes;
    // The offset into the texture tells how a box is drawn. Going from step 1 to step 3 gives p to
    // the step left behind and S to steps 2 and 3, while 0 and 4 stay plain.
    for (const engine::Sprite* box : findAll<engine::Sprite>(&popover))
        boxes += box->getTextureRect().origin.x > 0 ? 'p' : box->getTextureRect().origin.y > 0 ? 'S' : '.';
    EXPECT_EQ(boxes, ".pSS.");

    popover.hide(true);
    frame();
    // One frame after hide(true) the popover is still fading, so it must be visible until the fade
    // has run.
    EXPECT_TRUE(popover.isVisible());
    pass(2);
    EXPECT_FALSE(popover.isVisible());
}

TEST_F(MainSceneTest, TheChannelGuideLimitsAnAccessoryToThePickedChannel) {
    // Gives the scene time to send, waits until data flow again, and then counts all settings
    // requests the accessory has received so far. The third byte of a request is its command.
    const auto settingsSent = [&] {
        pass(0.25f);
        EXPECT_TRUE(waitUntilStreaming());
        return bus.withAccessory([](const SimulatedAccessory& accessory) {
            return std::ranges::count(
                accessory.requests, AccessoryProtocolCommand::SettingsEcho,
                [](const Packet& request) { return AccessoryProtocolCommand(request[2]); });
        });
    };
    const auto pick = [&](const char* channel) { return press(channel, find<ChannelGuideLayer>()); };
    const auto closePopover = [&] {
        touches::click(find<engine::ui::Button>(find<ChannelGuidePopoverLayer>()));
    };
    ASSERT_TRUE(plugIn(TRI_BAND));
    const auto before = settingsSent();

    ASSERT_TRUE(pick("6"));
    EXPECT_EQ(settingsSent(), before + 1);
    // Channel 6 is centred on 2437 MHz, and 10 MHz to either side gives these limits.
    EXPECT_TRUE(shows("2427MHz - 2447MHz"));

    touches::press({500, 500});
    touches::move({600, 500});
    // While the finger moves, only the label follows to channel 11, at 2462 MHz. The accessory
    // gets its settings on release, so a drag across many channels does not restart it at each
    // one.
    EXPECT_EQ(settingsSent(), before + 1);
    EXPECT_TRUE(shows("2452MHz - 2472MHz"));
    touches::release({600, 500});
    EXPECT_EQ(settingsSent(), before + 2);
    EXPECT_EQ(state.getChannelZoom().zoomChannels[0], 11);

    closePopover();
    // Closing the popover sends the settings once more, as the accessory has to be freed from the
    // limit.
    EXPECT_EQ(settingsSent(), before + 3);
    EXPECT_FALSE(state.getChannelZoom().channelZoomActive);

    // The limit must not wait for the next accessory.
    ASSERT_TRUE(pick("1"));
    // Kept so that the limit can be put back after the click has lifted it, which lets both ways
    // out be tried without an accessory: a click on the plot and closing the popover.
    const ChannelZoom firstChannel = state.getChannelZoom();
    bus.unplug();
    ASSERT_TRUE(waitUntil([&] { return !state.misc.isAccessoryConnected; }));
    touches::click({600, 500});
    frame();
    EXPECT_FALSE(state.getChannelZoom().channelZoomActive) << "another channel is on show";
    state.setChannelZoom(firstChannel);
    closePopover();
    frame();
    EXPECT_FALSE(state.getChannelZoom().channelZoomActive);
}

} // namespace
