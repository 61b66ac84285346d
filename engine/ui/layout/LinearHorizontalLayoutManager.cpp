/*
 * Lines up widgets in a row by letting one rectangle, `taken`, grow from the left: each widget is
 * put right after it and then widens it. Gravity chooses bottom, middle or top.
 */
#include "engine/ui/layout/LinearHorizontalLayoutManager.h"

#include "engine/ui/layout/LinearLayoutParameter.h"
#include "engine/ui/layout/Placement.h"

namespace engine::ui {

namespace {

using Gravity = LinearLayoutParameter::LinearGravity;

Alignment alignmentInRow(Gravity gravity) {
    if (gravity == Gravity::BOTTOM)
        return Alignment::LOW;
    return gravity == Gravity::CENTER_VERTICAL ? Alignment::CENTER : Alignment::HIGH;
}

} // namespace

LinearHorizontalLayoutManager* LinearHorizontalLayoutManager::create() {
    return finishCreate(new LinearHorizontalLayoutManager, true);
}

void LinearHorizontalLayoutManager::doLayout(LayoutProtocol* layout) {
    const Vector<Node*> elements = layout->getLayoutElements();
    Rect taken(0, 0, 0, layout->getLayoutContentSize().height);
    for (const auto& [widget, parameter] : findLayoutEntries<LinearLayoutParameter>(elements)) {
        const Margin& margin = parameter->getMargin();
        const Alignment across = alignmentInRow(parameter->getGravity());
        widget->setPosition(alignedPosition(*widget, taken, Alignment::AFTER, across) +
                            Vec2(margin.left, -margin.top));
        // The right margin becomes part of the taken space. A first widget 50 wide, with margins
        // of 5 left and 10 right, covers 5 to 55, and the next one starts from 65.
        taken.size.width = widget->getRightBoundary() + margin.right;
    }
}

} // namespace engine::ui
