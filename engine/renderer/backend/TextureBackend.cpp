/*
 * Copies format, type, usage and size from a descriptor, both at construction and when new storage
 * is asked for.
 */
#include "engine/renderer/backend/TextureBackend.h"

namespace engine::backend {

TextureBackend::TextureBackend(const TextureDescriptor& descriptor) {
    // Qualified because an override in a derived class cannot be reached while the base is under
    // construction.
    TextureBackend::updateTextureDescriptor(descriptor);
}

void TextureBackend::updateTextureDescriptor(const TextureDescriptor& descriptor) {
    _bitsPerElement = bitsPerElement(descriptor.textureFormat);
    _textureType = descriptor.textureType;
    _textureFormat = descriptor.textureFormat;
    _textureUsage = descriptor.textureUsage;
    _width = descriptor.width;
    _height = descriptor.height;
}

} // namespace engine::backend
