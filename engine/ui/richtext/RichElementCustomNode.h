/*
 * Carries a node of any kind as one element of a rich text.
 */
#pragma once

#include "engine/base/Held.h"
#include "engine/scene/Node.h"
#include "engine/ui/richtext/RichElement.h"

namespace engine::ui {

/// Any node within a rich text.
class RichElementCustomNode : public RichElement {
public:
    static RichElementCustomNode* create(int tag, const Color3B& color, std::uint8_t opacity,
                                         Node* customNode) {
        auto* element = new RichElementCustomNode;
        return finishCreate(element, element->init(tag, color, opacity, customNode));
    }
    bool init(int tag, const Color3B& color, std::uint8_t opacity, Node* customNode) {
        // The colour and opacity are stored in the element; they aren't applied to the node here.
        _customNode = customNode;
        return RichElement::init(tag, color, opacity);
    }

    Node* getCustomNode() const { return _customNode; }

protected:
    RichElementCustomNode() : RichElement(Type::CUSTOM) {}

private:
    // Keeps the node alive while the element refers to it, even if it has no parent.
    Held<Node> _customNode;
};

} // namespace engine::ui
