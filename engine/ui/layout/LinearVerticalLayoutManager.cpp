/*
 * Stacks widgets from the top down by lowering the upper edge of `free`, the space still left:
 * each widget is aligned to that edge and then moves it below itself. Gravity chooses left, middle
 * or right.
 */
#include "engine/ui/layout/LinearVerticalLayoutManager.h"

#include "engine/ui/layout/LinearLayoutParameter.h"
#include "engine/ui/layout/Placement.h"

namespace engine::ui {

namespace {

using Gravity = LinearLayoutParameter::LinearGravity;

Alignment alignmentInColumn(Gravity gravity) {
    if (gravity == Gravity::RIGHT)
        return Alignment::HIGH;
    return gravity == Gravity::CENTER_HORIZONTAL ? Alignment::CENTER : Alignment::LOW;
}

} // namespace

LinearVerticalLayoutManager* LinearVerticalLayoutManager::create() {
    return finishCreate(new LinearVerticalLayoutManager, true);
}

void LinearVerticalLayoutManager::doLayout(LayoutProtocol* layout) {
    const Vector<Node*> elements = layout->getLayoutElements();
    Rect free(Vec2::ZERO, layout->getLayoutContentSize());
    for (const auto& [widget, parameter] : findLayoutEntries<LinearLayoutParameter>(elements)) {
        const Margin& margin = parameter->getMargin();
        const Alignment across = alignmentInColumn(parameter->getGravity());
        widget->setPosition(alignedPosition(*widget, free, across, Alignment::HIGH) +
                            Vec2(margin.left, -margin.top));
        // The position is that of the anchor, so the part below it comes off too. From 300, a
        // widget 50 high with anchor 0.5 and margins of 10 above and 5 below stands at 265 and
        // leaves 235.
        const float belowAnchor = widget->getAnchorPoint().y * widget->getBoundingBox().size.height;
        free.size.height = widget->getPositionY() - belowAnchor - margin.bottom;
    }
}

} // namespace engine::ui
