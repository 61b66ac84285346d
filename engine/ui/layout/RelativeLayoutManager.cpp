/*
 * Places widgets against their container or against each other, whatever order they are listed in.
 * A table turns each kind of alignment into a reference rectangle and one alignment per axis.
 * Rounds over the widgets are repeated, and a widget that refers to another waits until that one
 * has its place. It ends with the first round that places nothing, so widgets that wait for each
 * other in a ring stay where they were.
 */
#include "engine/ui/layout/RelativeLayoutManager.h"

#include "engine/ui/layout/Placement.h"
#include "engine/ui/layout/RelativeLayoutParameter.h"

#include <algorithm>
#include <unordered_set>

namespace engine::ui {

namespace {

using Align = RelativeLayoutParameter::RelativeAlign;
using Entry = LayoutEntry<RelativeLayoutParameter>;
using enum Alignment;

enum class Reference { CONTAINER, TARGET };

struct Rule {
    Align align;
    Reference reference;
    Alignment x;
    Alignment y;
};

// Looked up by the `align` value, so the order of the rows is free, but a value without a row
// falls back to the origin in place().
constexpr Rule RULES[] = {
    {Align::NONE, Reference::CONTAINER, LOW, HIGH},
    {Align::PARENT_TOP_LEFT, Reference::CONTAINER, LOW, HIGH},
    {Align::PARENT_TOP_CENTER, Reference::CONTAINER, CENTER, HIGH},
    {Align::PARENT_TOP_RIGHT, Reference::CONTAINER, HIGH, HIGH},
    {Align::PARENT_CENTER_LEFT, Reference::CONTAINER, LOW, CENTER},
    {Align::PARENT_CENTER, Reference::CONTAINER, CENTER, CENTER},
    {Align::PARENT_CENTER_RIGHT, Reference::CONTAINER, HIGH, CENTER},
    {Align::PARENT_BOTTOM_LEFT, Reference::CONTAINER, LOW, LOW},
    {Align::PARENT_BOTTOM_CENTER, Reference::CONTAINER, CENTER, LOW},
    {Align::PARENT_BOTTOM_RIGHT, Reference::CONTAINER, HIGH, LOW},
    {Align::ABOVE_ALIGN_LEFT, Reference::TARGET, LOW, AFTER},
    {Align::ABOVE_ALIGN_CENTER, Reference::TARGET, CENTER, AFTER},
    {Align::ABOVE_ALIGN_RIGHT, Reference::TARGET, HIGH, AFTER},
    {Align::LEFT_OF_ALIGN_TOP, Reference::TARGET, BEFORE, HIGH},
    {Align::LEFT_OF_ALIGN_CENTER, Reference::TARGET, BEFORE, CENTER},
    {Align::LEFT_OF_ALIGN_BOTTOM, Reference::TARGET, BEFORE, LOW},
    {Align::RIGHT_OF_ALIGN_TOP, Reference::TARGET, AFTER, HIGH},
    {Align::RIGHT_OF_ALIGN_CENTER, Reference::TARGET, AFTER, CENTER},
    {Align::RIGHT_OF_ALIGN_BOTTOM, Reference::TARGET, AFTER, LOW},
    {Align::BELOW_ALIGN_LEFT, Reference::TARGET, LOW, BEFORE},
    {Align::BELOW_ALIGN_CENTER, Reference::TARGET, CENTER, BEFORE},
    {Align::BELOW_ALIGN_RIGHT, Reference::TARGET, HIGH, BEFORE},
};

/// Only the margin on the side that touches the reference counts.
float marginShift(Alignment alignment, float lowMargin, float highMargin) {
    if (alignment == CENTER)
        return 0;
    // LOW and AFTER have the reference on their low side and are pushed up or right by the low
    // margin; HIGH and BEFORE are pushed the other way by the high one.
    return alignment == LOW || alignment == AFTER ? lowMargin : -highMargin;
}

/// One layout of a container's widgets.
class Pass {
public:
    Pass(const Vector<Node*>& elements, const Size& containerSize)
        : _entries(findLayoutEntries<RelativeLayoutParameter>(elements)),
          _container(Vec2::ZERO, containerSize) {}

    /// Places those whose target is placed, and tells whether there were any.
    bool placeMore() {
        const std::size_t placedBefore = _placed.size();
        // A widget placed in this round can serve as a target later in the same round. If A refers
        // to B and B to C, the order C, B, A takes one round and the order A, B, C takes three.
        for (const Entry& entry : _entries)
            if (!_placed.contains(entry.widget) && place(entry))
                _placed.insert(entry.widget);
        return _placed.size() > placedBefore;
    }

private:
    const Widget* findTarget(const std::string& name) const {
        // Only widgets with a relative parameter can be found, and of several with the same name
        // the first one counts.
        const auto target = std::ranges::find_if(
            _entries, [&name](const Entry& entry) { return entry.parameter->getRelativeName() == name; });
        return name.empty() || target == _entries.end() ? nullptr : target->widget;
    }

    bool place(const Entry& entry) const {
        const auto& [widget, parameter] = entry;
        const Rule* rule = std::ranges::find(RULES, parameter->getAlign(), &Rule::align);
        if (rule == std::end(RULES)) {
            // Counts as placed, so that widgets that refer to this one do not wait in vain.
            widget->setPosition(Vec2::ZERO);
            return true;
        }

        // Remains the starting point if the target's name is empty or unknown: such a widget is
        // placed at once, by its margins alone.
        Vec2 position;
        if (rule->reference == Reference::CONTAINER) {
            position = alignedPosition(*widget, _container, rule->x, rule->y);
        } else if (const Widget* target = findTarget(parameter->getRelativeToWidgetName())) {
            // The target's bounding box is still the one from before this layout, so the widget
            // has to wait for a later round.
            if (!_placed.contains(target))
                return false;
            position = alignedPosition(*widget, target->getBoundingBox(), rule->x, rule->y);
        }
        const Margin& margin = parameter->getMargin();
        widget->setPosition(position + Vec2(marginShift(rule->x, margin.left, margin.right),
                                            marginShift(rule->y, margin.bottom, margin.top)));
        return true;
    }

    std::vector<Entry> _entries;
    Rect _container;
    std::unordered_set<const Widget*> _placed;
};

} // namespace

RelativeLayoutManager* RelativeLayoutManager::create() {
    return finishCreate(new RelativeLayoutManager, true);
}

void RelativeLayoutManager::doLayout(LayoutProtocol* layout) {
    const Vector<Node*> elements = layout->getLayoutElements();
    Pass pass(elements, layout->getLayoutContentSize());
    // Each round that goes on has placed at least one more widget, so there is at most one round
    // more than there are entries.
    while (pass.placeMore()) {
    }
}

} // namespace engine::ui
