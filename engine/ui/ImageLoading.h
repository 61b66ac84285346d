#pragma once

#include "engine/ui/ResourceData.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

inline Scale9Sprite::RenderingType renderingType(bool sliced) {
    return sliced ? Scale9Sprite::RenderingType::SLICE : Scale9Sprite::RenderingType::SIMPLE;
}

inline ResourceData makeResourceData(const std::string& name, Widget::TextureResType type) {
    return {static_cast<int>(type), name, ""};
}

/// Initialises the renderer anew with a file or a sprite frame, keeping its cap insets. False, and the
/// picture stays, when the name is empty or there is no such image.
bool loadImage(Scale9Sprite& renderer, const std::string& name, Widget::TextureResType type);

} // namespace engine::ui
