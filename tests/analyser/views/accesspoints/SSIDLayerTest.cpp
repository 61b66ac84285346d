/*
 * Draws access points into a plot, reads outlines and names back from the window, and then taps
 * them. A tap on a single outline leads to an alert, one on several to a picker, and the answer
 * ends up in the shared measure state. Alerts and the picker fade in and out, so the helpers let a
 * second pass after each step. The menu controller is a singleton and has to be given the scene of
 * each test.
 */
#include "analyser/views/accesspoints/SSIDLayer.h"

#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "tests/analyser/views/accesspoints/AccessPointPlot.h"
#include "tests/support/Touches.h"

using namespace engine;

namespace {

class SSIDLayerTest : public AccessPointPlotTest {
protected:
    SSIDLayerTest() {
        layer->setShouldRender5GHz(false);
        menus.setMainScene(scene);
    }
    // The controller outlives the test, so it must let go of the scene before the window is
    // destroyed.
    ~SSIDLayerTest() override {
        menus.setMainScene(nullptr);
        letFadesEnd();
    }

    // Window coordinates of a frequency and level: 2437 MHz at -50 dBm is 37 * 8 = 296 to the
    // right of the plot's corner and 50 * 5 = 250 above it.
    Vec2 at(float mhz, float level) const { return plot.origin + Vec2((mhz - 2400) * 8, (level + 100) * 5); }
    void tap(const Vec2& point) {
        // Outlines and names must have been laid out for the current state before a tap can hit
        // them.
        frame();
        touches::click(point);
        letFadesEnd();
    }
    void letFadesEnd() { frame(1); }

    AlertViewLayer* alert() const {
        for (Node* child : scene->getChildren()) {
            if (auto* found = dynamic_cast<AlertViewLayer*>(child))
                return found;
        }
        return nullptr;
    }
    void answer(int index) {
        // A failed assertion leaves only this helper, and the test goes on.
        ASSERT_TRUE(alert());
        alert()->dismiss(index);
        letFadesEnd();
    }
    PickerViewMenu* picker() const { return dynamic_cast<PickerViewMenu*>(menus.getTopMenu()); }

    MenuController& menus = *MenuController::getInstance();
    SSIDLayer* layer = add<SSIDLayer>(plot);
};

TEST_F(SSIDLayerTest, AnOutlineSpansItsChannelAndRisesToItsLevel) {
    state.spectrumSettings.enableSsidMeasure = false;
    hear("Office", 6, -50);
    hear("Old", 13, -70).phyFlags = AccessPoint::PHY_B;
    hear("Near", 1, 0);
    hear("Two\nlines", 3, -90);
    hear("Other band", 100, -50);
    frame();
    // Office is centred on 2437 and 20 MHz wide at its base, so its left foot is at 2427. The
    // ellipse of Old reaches 11 MHz from 2472, to 2483.
    for (const Vec2& point :
         {at(2430, -50), at(2444, -50), at(2427, -99.5f), at(2472, -70), at(2483, -99.5f)})
        EXPECT_EQ(brightestAt(point), Color3B::GREEN) << point.x;
    // Inside the outline of Office: the shape is not filled.
    EXPECT_EQ(brightestAt(at(2437, -60)), Color3B::BLACK);
    EXPECT_EQ(brightestAt(at(2483, -101)), Color3B::BLACK) << "the ellipse's lower half";

    const Rect name = findLabel(layer, "Office")->getBoundingBox();
    EXPECT_FLOAT_EQ(name.getMidX(), 37 * 8);
    EXPECT_FLOAT_EQ(name.getMinY(), 250);
    // A level of 0 dBm would be 500 points up, but the plot is 400 high and the name is held
    // inside it.
    EXPECT_FLOAT_EQ(findLabel(layer, "Near")->getBoundingBox().getMaxY(), 400);
    EXPECT_FALSE(findLabel(layer, "Other band"));
    EXPECT_TRUE(findLabel(layer, "Two lines"));

    layer->setShouldRender2_4GHz(false);
    layer->setShouldRender5GHz(true);
    frame();
    EXPECT_EQ(brightestAt(plot.origin + Vec2(800.0f * (5500 - 5145) / 715, 250)), Color3B::GREEN);
    EXPECT_EQ(layer->getChildren().size(), 2);

    state.misc.rssiLimitHigh = NAN;
    frame();
    EXPECT_EQ(layer->getChildren().size(), 1) << "the drawing, without a name";
}

TEST_F(SSIDLayerTest, ACrowdShowsItsStrongest) {
    // As 7 and 3000 have no common factor, each level occurs once. The strongest is i = 857, since
    // 857 * 7 = 5999 leaves 2999, and the weakest is i = 0.
    for (int i = 0; i < 3000; ++i)
        hear(std::to_string(i), 6, -99 + 0.01f * static_cast<float>(i * 7 % 3000));
    // A level that is not a number must not upset the ordering by strength.
    hear("", 6, NAN);
    frame();
    EXPECT_EQ(layer->getChildren().size(), 1 + 200);
    EXPECT_TRUE(findLabel(layer, "857")); // 2999
    EXPECT_FALSE(findLabel(layer, "0"));
}

TEST_F(SSIDLayerTest, OutlinesFadeInAndTheMeasuredOneStandsOut) {
    measured.setAccessPoint(&hear("", 1, -50));
    hear("", 11, -50).fadeIn = 0;
    frame(1.5f);
    EXPECT_EQ(brightestAt(at(2412, -50)), Color3B::WHITE);
    EXPECT_NEAR(brightestAt(at(2462, -50)).r, 96 / 2, 1);
}

TEST_F(SSIDLayerTest, ATapOnOneOutlineAsksBeforeItIsMeasured) {
    for (const std::string ssid : {"Office", "", "%s%n", "\xC3(\xFF"}) {
        // Without this the outlines of earlier rounds would lie under the same tap, and the picker
        // would open in place of the alert.
        state.clearSpectrumSSIDData();
        measured = {};
        const AccessPoint& heard = hear(ssid, 6, -50);
        tap(at(2437, -70));
        answer(AlertViewLayer::CANCEL_INDEX);
        EXPECT_FALSE(measured.isSet());
        tap(at(2437, -70));
        answer(0);
        EXPECT_EQ(measured.bssid, heard.bssid);
        EXPECT_EQ(measured.getSSID(), ssid);
    }
    tap(at(2437, -70));
    EXPECT_FALSE(alert()) << "measured already";
    // With nothing measured any more, only the switched off setting can keep the alert away.
    measured = {};
    state.spectrumSettings.enableSsidMeasure = false;
    tap(at(2437, -70));
    EXPECT_FALSE(alert());
}

TEST_F(SSIDLayerTest, OverlappingOutlinesOpenThePickerUnlessANameIsHit) {
    hear("abcdefghijklmnopqrstuvwxyzäö", 6, -40);
    const AccessPoint& hidden = hear(std::string(3, '\0'), 7, -50);
    const AccessPoint& weak = hear("Weak", 5, -80);
    // The point is above the top of Weak at -80, so only the other two are offered, below a
    // heading.
    tap(at(2440, -60));
    ASSERT_TRUE(picker());
    ASSERT_EQ(layer->getNumberOfRowsPerColumn(0), 3);
    // The name has 28 characters but 30 bytes. Eleven are kept at each end, counted as characters,
    // so the umlauts stay whole.
    EXPECT_EQ(layer->getStringForElement(0, 1), "abcdefghijk...rstuvwxyzäö");
    // A name of nothing but zero bytes is replaced by the address.
    EXPECT_EQ(layer->getStringForElement(0, 2), "[0a:00:00:00:f0:02]");
    menus.hideTopMenu(true);
    letFadesEnd();
    EXPECT_FALSE(measured.isSet()) << "the heading";

    tap(at(2440, -60));
    picker()->centerSelection(0, 2, false);
    menus.hideTopMenu(true);
    tap(at(2490, -60)); // while it fades
    EXPECT_EQ(measured.bssid, hidden.bssid);

    // The name also lies inside the outline on channel 6, yet the tap asks about Weak alone.
    tap(touches::centerOf(findLabel(layer, "Weak")));
    answer(0);
    EXPECT_EQ(measured.bssid, weak.bssid);
}

TEST_F(SSIDLayerTest, ANewLayoutClosesAlertAndPickerWithoutAChoice) {
    hear("One", 6, -40);
    hear("Two", 6, -60);
    // At -50 only One is hit, which gives the alert, and at -80 both are, which gives the picker.
    for (const float level : {-50, -80}) {
        tap(at(2437, level));
        ASSERT_TRUE(alert() || picker());
        if (picker())
            picker()->centerSelection(0, 1, false);
        layer->removeFromParent();
        letFadesEnd();
        EXPECT_FALSE(alert() || picker());
        EXPECT_FALSE(measured.isSet());
        layer = add<SSIDLayer>(plot);
    }
}

} // namespace
