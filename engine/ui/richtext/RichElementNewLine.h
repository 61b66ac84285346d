#pragma once

#include "engine/ui/richtext/RichElement.h"

namespace engine::ui {

/// The end of a row of a rich text.
class RichElementNewLine : public RichElement {
public:
    static RichElementNewLine* create(int tag, const Color3B& color, std::uint8_t opacity) {
        auto* element = new RichElementNewLine;
        return finishCreate(element, element->init(tag, color, opacity));
    }

protected:
    RichElementNewLine() : RichElement(Type::NEWLINE) {}
};

} // namespace engine::ui
