/*
 * Plain values that describe how a text is drawn, with its shadow and outline as nested parts. The
 * defaults give opaque white, wrapped text with both parts switched off.
 */
#pragma once

#include "engine/math/Color.h"
#include "engine/math/Size.h"
#include "engine/window/TextAlignment.h"

#include <string>

namespace engine {

struct FontShadow {
    Size _offset;
    float _blur = 0;
    float _opacity = 0;
    bool _enabled = false;
};

struct FontStroke {
    Color3B _color = Color3B::BLACK;
    float _size = 0;
    bool _enabled = false;
    std::uint8_t _alpha = 255;
};

/// How the system is to draw a text.
struct FontDefinition {
    std::string _name;
    int _size = 0;
    TextHAlignment _horizontalAlignment = TextHAlignment::CENTER;
    TextVAlignment _verticalAlignment = TextVAlignment::TOP;
    Size _dimensions;
    Color3B _fillColor = Color3B::WHITE;
    std::uint8_t _fillAlpha = 255;
    FontShadow _shadow;
    FontStroke _stroke;
    bool _wrap = true;
    // Device::getTextureDataForText asks for shrinking when this is 2.
    int _overflow = 0;
};

} // namespace engine
