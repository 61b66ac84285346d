#pragma once

#include "analyser/state/LanguageManager.h"
#include "engine/text/Label.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/SignalFeed.h"

#include <gtest/gtest.h>

/// For views that draw thin lines and texts, in English.
class ViewTest : public testing::Test, public SignalFeed, public PlotWindow {
protected:
    static constexpr int WIDTH = 900;
    static constexpr int HEIGHT = 600;

    ViewTest() : PlotWindow(WIDTH, HEIGHT) { LanguageManager::getInstance()->load("localization/en.json"); }

    /// One frame at least, and as many as it takes for the time to pass.
    void frame(float seconds = 0) {
        constexpr float LONGEST_FRAME = 0.125f;
        for (; seconds > LONGEST_FRAME; seconds -= LONGEST_FRAME)
            PlotWindow::frame(LONGEST_FRAME);
        PlotWindow::frame(seconds);
    }

    /// Lines may fall on either side of a point.
    engine::Color3B brightestAt(const engine::Vec2& point, int reach = 1) const {
        engine::Color3B best = engine::Color3B::BLACK;
        for (int dy = -reach; dy <= reach; ++dy) {
            for (int dx = -reach; dx <= reach; ++dx) {
                const engine::Color3B color =
                    pixel(static_cast<int>(point.x) + dx, static_cast<int>(point.y) + dy);
                if (color.r + color.g + color.b > best.r + best.g + best.b)
                    best = color;
            }
        }
        return best;
    }

    /// The label in the view with this text that can be seen; null when there is none.
    static engine::Label* findLabel(const engine::Node* view, const std::string& text) {
        for (engine::Node* child : view->getChildren()) {
            if (!child->isVisible() || child->getOpacity() == 0)
                continue;
            auto* label = dynamic_cast<engine::Label*>(child);
            if (label && label->getString() == text)
                return label;
            if (engine::Label* inside = findLabel(child, text))
                return inside;
        }
        return nullptr;
    }

    const engine::Rect plot{50, 100, 800, 400};
};
