/*
 * Matches each retain of a non-null texture with one release, through construction, copying,
 * moving and destruction.
 */
#include "engine/renderer/backend/TextureInfo.h"

#include "engine/renderer/backend/TextureBackend.h"

#include <utility>

namespace engine::backend {

TextureInfo::TextureInfo(std::vector<std::uint32_t> slots, std::vector<TextureBackend*> textures)
    : slots(std::move(slots)), textures(std::move(textures)) {
    // Needs this->, because the parameter of the same name has been moved from.
    for (TextureBackend* texture : this->textures)
        if (texture)
            texture->retain();
}

TextureInfo::TextureInfo(const TextureInfo& other) : TextureInfo(other.slots, other.textures) {}

// Takes over the references without counting, and leaves the source empty so that its destructor
// releases nothing.
TextureInfo::TextureInfo(TextureInfo&& other) noexcept
    : slots(std::exchange(other.slots, {})), textures(std::exchange(other.textures, {})) {}

// The old textures end up in the by-value parameter, whose destructor releases them.
TextureInfo& TextureInfo::operator=(TextureInfo other) noexcept {
    slots.swap(other.slots);
    textures.swap(other.textures);
    return *this;
}

TextureInfo::~TextureInfo() {
    for (TextureBackend* texture : textures)
        if (texture)
            texture->release();
}

} // namespace engine::backend
