/*
 * Sets up a window with the menus attached for tests that fill in access points by hand and then
 * click through the interface. Clicks go to nodes found by type or title in the scene, and
 * settle() follows them so that the next search sees the finished state. The clean state is built
 * before the window and outlasts it.
 */
#pragma once

#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/LanguageManager.h"
#include "engine/director/Scheduler.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"
#include "tests/support/CleanState.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/Touches.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

/// A window with the bar, in English, and access points that no thread changes: the test alone makes them.
class AccessPointStage : public testing::Test, protected CleanState {
protected:
    using Texts = std::vector<std::string>;

    explicit AccessPointStage(int width = 960) : window(width, 640) {
        LanguageManager::getInstance()->load("localization/en.json");
        menus.setMainScene(window.scene);
    }
    // This runs before the window is destroyed, so the menus let go of the scene while it still
    // exists.
    ~AccessPointStage() override {
        menus.setMainScene(nullptr);
        state.wifiChannelStatistics = {};
    }

    /// The last byte of its BSSID counts from 1.
    AccessPoint& hear(const std::string& ssid, AccessPointBand band = AccessPointBand::Band2p4GHz) {
        AccessPoint& heard = *state.accessPoints.emplace_back(new AccessPoint);
        // The size is taken after the new entry is in, so the first one gets 1. The 256th would
        // wrap to 0.
        heard.bssid = {0, 0x1A, 0x2B, 0x3C, 0x4D, static_cast<std::uint8_t>(state.accessPoints.size())};
        heard.ssidLength = static_cast<std::uint8_t>(ssid.size());
        // The copy checks no bounds, so the name has to fit into the array of the access point.
        std::ranges::copy(ssid, heard.ssid.begin());
        heard.band = band;
        heard.channel = band == AccessPointBand::Band2p4GHz ? 6 : 36;
        heard.rssi = -60;
        return heard;
    }

    void addSweeps(int count) {
        while (count-- > 0)
            state.spectrum2p4GHz.history.addData({}, 0);
    }

    /// Lets popovers and alerts come and go.
    void settle() {
        // Four steps pass 2.4 seconds to the scheduler without drawing; only the state after them
        // is drawn.
        for (int i = 0; i < 4; ++i)
            engine::Director::getInstance()->getScheduler()->update(0.6f);
        window.frame();
    }

    template <class T>
    std::vector<T*> findAll(engine::Node* root = nullptr) const {
        // The root itself is not tested. A child comes before its own descendants, and callers
        // that take the last match rely on this order.
        std::vector<T*> found;
        for (engine::Node* child : (root ? root : window.scene)->getChildren()) {
            if (auto* match = dynamic_cast<T*>(child))
                found.push_back(match);
            std::ranges::copy(findAll<T>(child), std::back_inserter(found));
        }
        return found;
    }

    /// Of the labels that are not transparent, joined by "|".
    std::string readLabels(engine::Node* root) const {
        std::string text;
        // Only the label's own opacity counts here, not that of its parents.
        for (const engine::Label* label : findAll<engine::Label>(root))
            text += label->getOpacity() > 0 ? "|" + label->getString() : "";
        // Takes off the leading "|"; with no text there is nothing to erase, which is allowed.
        return text.erase(0, 1);
    }

    /// Empty without one.
    std::string readAlert() const {
        const std::vector<AlertViewLayer*> alerts = findAll<AlertViewLayer>();
        return alerts.empty() ? "" : readLabels(alerts.back());
    }

    /// The last one with that title, or null.
    engine::ui::Button* findButton(const std::string& title) const {
        engine::ui::Button* found = nullptr;
        for (engine::ui::Button* button : findAll<engine::ui::Button>())
            found = button->getTitleText() == title ? button : found;
        return found;
    }

    void click(const engine::Node* node) {
        // A missing button ends up here as null. The assertion leaves only this function, so the
        // test itself goes on.
        ASSERT_NE(node, nullptr);
        engine::touches::click(node);
        settle();
    }
    void press(const std::string& title) {
        SCOPED_TRACE(title);
        click(findButton(title));
    }

    PlotWindow window;
    MenuController& menus = *MenuController::getInstance();
};
