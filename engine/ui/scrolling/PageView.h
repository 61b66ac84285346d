#pragma once

#include "engine/ui/scrolling/ListView.h"

namespace engine::ui {

class PageViewIndicator;

/// A list of pages, each as large as the view. A swipe turns one page; a slow drag ends on the nearest.
class PageView : public ListView {
public:
    enum class EventType { TURNING };
    using EventCallback = std::function<void(Ref*, EventType)>;

    static PageView* create();
    static Ref* createInstance();
    bool init() override;

    std::string getDescription() const override;

    /// Told when a scroll ends on another page. This listener and the one for scrolling replace each other.
    void addEventListener(const EventCallback& callback);
    using ListView::addEventListener;

    void addPage(Widget* page) { pushBackCustomItem(page); }
    void insertPage(Widget* page, int index) { insertCustomItem(page, index); }
    void removePage(Widget* page) { removeItem(getIndex(page)); }
    void removePageAtIndex(std::int64_t index) { removeItem(index); }
    void removeAllPages() { removeAllItems(); }

    /// The page at the centre of the view.
    std::int64_t getCurrentPageIndex();
    void setCurrentPageIndex(std::int64_t index);
    /// A negative time stands for the scroll duration.
    void scrollToPage(std::int64_t index, float seconds = -1) { scrollToItem(index, seconds); }
    void scrollToItem(std::int64_t index, float seconds = -1);
    using ListView::scrollToItem;

    /// A scroll ends when no more than this share of its way is left.
    void setAutoScrollStopEpsilon(float epsilon) { _autoScrollStopEpsilon = epsilon; }
    float getAutoScrollStopEpsilon() const override { return _autoScrollStopEpsilon; }

    void setDirection(Direction direction) override;
    void doLayout() override;
    void refreshPercentChildren() override;

    void setIndicatorEnabled(bool enabled);
    /// As fractions of the view's size.
    void setIndicatorPositionAsAnchorPoint(const Vec2& anchor);
    const Vec2& getIndicatorPositionAsAnchorPoint() const { return _indicatorAnchor; }

    /// Without an indicator the setters do nothing; the getters require one.
    void setIndicatorPosition(const Vec2& position);
    const Vec2& getIndicatorPosition() const;
    void setIndicatorSpaceBetweenIndexNodes(float space);
    float getIndicatorSpaceBetweenIndexNodes() const;
    void setIndicatorSelectedIndexColor(const Color3B& color);
    const Color3B& getIndicatorSelectedIndexColor() const;
    void setIndicatorSelectedIndexOpacity(std::uint8_t opacity);
    std::uint8_t getIndicatorSelectedIndexOpacity() const;
    void setIndicatorIndexNodesColor(const Color3B& color);
    const Color3B& getIndicatorIndexNodesColor() const;
    void setIndicatorIndexNodesOpacity(std::uint8_t opacity);
    std::uint8_t getIndicatorIndexNodesOpacity() const;
    void setIndicatorIndexNodesScale(float scale);
    float getIndicatorIndexNodesScale() const;
    void setIndicatorIndexNodesTexture(const std::string& name,
                                       TextureResType type = TextureResType::IMAGE_FILE);

protected:
    PageView() = default;

    void onSizeChanged() override;
    Widget* createCloneInstance() override;
    void copySpecialProperties(Widget* model) override;

    void onItemListChanged() override;
    void remedyLayoutParameter(Widget* page) override;
    void moveInnerContainer(const Vec2& delta, bool canStartBounceBack) override;
    void handlePressLogic(Touch* touch) override;
    void handleReleaseLogic(Touch* touch) override;

private:
    static constexpr Vec2 INDICATOR_BELOW{0.5f, 0.1f};
    static constexpr Vec2 INDICATOR_BESIDE{0.1f, 0.5f};

    static void onScrollEvent(Ref* sender, ScrollView::EventType event);
    void pageTurningEvent();
    void updateCurrentPage();
    bool isSwipeToNeighbour(const Vec2& velocity) const;
    void refreshIndicatorPosition();
    const PageViewIndicator& requireIndicator() const;

    PageViewIndicator* _indicator = nullptr;
    Vec2 _indicatorAnchor = INDICATOR_BELOW;
    std::int64_t _currentPageIndex = -1;
    std::int64_t _previousPageIndex = -1; // at the first press since a page was turned
    bool _pressedSinceTurning = false;
    float _autoScrollStopEpsilon = 0.001f;
    EventCallback _turningCallback;
};

} // namespace engine::ui
