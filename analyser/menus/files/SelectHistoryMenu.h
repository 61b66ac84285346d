#pragma once

#include "analyser/popovers/MenuLayer.h"

#include <cstdint>

class SelectHistoryMenuOverlay;

/// A popover, nearly as large as the window, for a range of the recorded time. It has its layout only: the
/// range that is saved is set on the replay bar.
class SelectHistoryMenu : public MenuLayer {
public:
    /// Milliseconds since 1970.
    static SelectHistoryMenu* create(std::int64_t start, std::int64_t end);
    using MenuLayer::init;
    bool init(std::int64_t start, std::int64_t end);

    float getRecommendedWidth(ScreenType screenType) override;
    void updateLayoutChildren(engine::ui::Layout* row) override;

private:
    SelectHistoryMenu() = default;

    engine::ui::Widget* _host = nullptr; // a row holds widgets only
    SelectHistoryMenuOverlay* _overlay = nullptr;
    std::int64_t _start = 0;
    std::int64_t _end = 0;
};
