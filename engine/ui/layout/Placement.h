#pragma once

#include "engine/math/Rect.h"
#include "engine/ui/Widget.h"
#include "engine/ui/layout/LayoutProtocol.h"

#include <vector>

namespace engine::ui {

/// Where something stands along one axis with regard to a rectangle. Low is left or bottom, high is right or
/// top; before and after lie outside, on the low and the high side.
enum class Alignment { BEFORE, LOW, CENTER, HIGH, AFTER };

/// The position that puts the node's bounding box there.
Vec2 alignedPosition(const Node& node, const Rect& reference, Alignment x, Alignment y);

template <class Parameter>
struct LayoutEntry {
    Widget* widget;
    Parameter* parameter;
};

/// The widgets of a container whose parameter is of that class, in their order.
template <class Parameter>
std::vector<LayoutEntry<Parameter>> findLayoutEntries(const Vector<Node*>& elements) {
    std::vector<LayoutEntry<Parameter>> entries;
    for (Node* element : elements)
        if (auto* widget = dynamic_cast<Widget*>(element))
            if (auto* parameter = dynamic_cast<Parameter*>(widget->getLayoutParameter()))
                entries.push_back({widget, parameter});
    return entries;
}

} // namespace engine::ui
