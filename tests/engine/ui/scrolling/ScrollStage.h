#pragma once

#include "engine/ui/scrolling/ScrollView.h"
#include "tests/engine/ui/WidgetStage.h"
#include "tests/support/ManualClock.h"

#include <chrono>
#include <cmath>

namespace engine::ui {

/// For tests that drag and fling a scroll view.
class ScrollStageTest : public StageTest {
protected:
    static constexpr Rect VIEW{100, 100, 200, 300};
    static constexpr Vec2 MIDDLE{200, 250};
    /// Touches reach the view through a camera, which rounds.
    static constexpr float NEAR = 0.01f;

    /// A drag from the middle of the view that ends at rest.
    void dragBy(const Vec2& distance) { swipe(distance, std::chrono::seconds(2)); }
    /// A drag that ends at that many points a second.
    void fling(const Vec2& velocity) { swipe(velocity * 0.04f, std::chrono::milliseconds(40)); }

    void pass(float seconds) {
        constexpr float FRAME = 0.025f;
        for (long frame = std::lround(seconds / FRAME); frame > 0; --frame)
            director.frame(FRAME);
    }

    /// Writes down the numbers of the view's events.
    void listenToScrolling(ScrollView* view) {
        view->addEventListener(
            [this](Ref*, ScrollView::EventType event) { note(std::to_string(static_cast<int>(event))); });
    }

    ManualClock clock;

private:
    void swipe(const Vec2& distance, std::chrono::milliseconds time) {
        touches::press(MIDDLE);
        for (float share : {0.5f, 1.0f}) {
            clock.advance(time / 2);
            touches::move(MIDDLE + distance * share);
        }
        touches::release(MIDDLE + distance);
    }
};

} // namespace engine::ui
