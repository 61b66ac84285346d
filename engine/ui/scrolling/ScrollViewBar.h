#pragma once

#include "engine/ui/scrolling/ScrollView.h"

namespace engine {
class Sprite;
}

namespace engine::ui {

/// The rounded bar that shows which part of a scroll view's content is in view. It shrinks while the content
/// is pulled past its edge, and fades after the last movement.
class ScrollViewBar : public ProtectedNode {
public:
    /// The view owns the bar. The direction is vertical or horizontal.
    static ScrollViewBar* create(ScrollView* view, ScrollView::Direction direction);
    bool init() override;

    /// The distances from the view's lower right corner: to the bar's centre line, and to the end of its
    /// travel. They show at the next scroll.
    void setPositionFromCorner(const Vec2& position) { _fromCorner = position; }
    Vec2 getPositionFromCorner() const { return _fromCorner; }
    void setWidth(float width);
    float getWidth() const;

    /// The opacity that the bar has while it is fully shown, from the next scroll on.
    void setOpacity(std::uint8_t opacity) override { _shownOpacity = opacity; }
    std::uint8_t getOpacity() const override { return _shownOpacity; }
    void setAutoHideEnabled(bool enabled);
    bool isAutoHideEnabled() const { return _autoHideEnabled; }
    void setAutoHideTime(float seconds) { _autoHideTime = seconds; }
    float getAutoHideTime() const { return _autoHideTime; }

    virtual void onScrolled(const Vec2& outOfBoundary);
    /// The bar does not fade while the view is touched.
    void onTouchBegan();
    void onTouchEnded();

    void onEnter() override;
    void update(float dt) override;

protected:
    ScrollViewBar(ScrollView* view, ScrollView::Direction direction);

private:
    void place(const Vec2& outOfBoundary);
    void updateLength(float length);

    ScrollView* _view;
    bool _vertical;
    Sprite* _upperHalfCircle = nullptr;
    Sprite* _lowerHalfCircle = nullptr;
    Sprite* _body = nullptr;
    Vec2 _fromCorner{20, 20};

    std::uint8_t _shownOpacity = 102;
    bool _touching = false;
    bool _autoHideEnabled = true;
    float _autoHideTime = 0.2f;
    float _fadeTimeLeft = 0;
};

} // namespace engine::ui
