#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"

#include <cstdint>

namespace engine::ui {

/// One piece of a rich text. A change made to it shows when that text is next laid out.
class RichElement : public Ref {
public:
    enum class Type { TEXT, IMAGE, CUSTOM, NEWLINE };

    bool init(int tag, const Color3B& color, std::uint8_t opacity) {
        _tag = tag;
        _color = color;
        _opacity = opacity;
        return true;
    }

    bool equalType(Type type) const { return _type == type; }
    Type getType() const { return _type; }
    int getTag() const { return _tag; }
    const Color3B& getColor() const { return _color; }
    void setColor(const Color3B& color) { _color = color; }
    std::uint8_t getOpacity() const { return _opacity; }

protected:
    explicit RichElement(Type type) : _type(type) {}

private:
    const Type _type;
    int _tag = 0;
    Color3B _color = Color3B::BLACK;
    std::uint8_t _opacity = 255;
};

} // namespace engine::ui
