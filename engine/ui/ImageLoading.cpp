/*
 * Picks the renderer's loader by resource type, after turning away an empty name so that the
 * renderer is not touched at all.
 */
#include "engine/ui/ImageLoading.h"

namespace engine::ui {

bool loadImage(Scale9Sprite& renderer, const std::string& name, Widget::TextureResType type) {
    if (name.empty())
        return false;
    switch (type) {
    case Widget::TextureResType::IMAGE_FILE:
        return renderer.initWithFile(name);
    case Widget::TextureResType::SPRITE_FRAME:
        return renderer.initWithSpriteFrameName(name);
    }
    return false;
}

} // namespace engine::ui
