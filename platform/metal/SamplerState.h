/*
 * Describes how textures are wrapped and filtered, and owns the OpenGL sampler object that is made
 * from such a description.
 */
#pragma once

#include "platform/metal/Types.h"

namespace metal {

struct SamplerDescriptor {
    SamplerAddressMode sAddressMode = SamplerAddressMode::ClampToEdge;
    SamplerAddressMode tAddressMode = SamplerAddressMode::ClampToEdge;
    SamplerFilter minFilter = SamplerFilter::Nearest;
    SamplerFilter magFilter = SamplerFilter::Nearest;
};

/// How shaders read a texture. Mipmaps are never read.
class SamplerState {
public:
    explicit SamplerState(const SamplerDescriptor& descriptor);
    ~SamplerState();
    // Two copies would delete the same sampler name.
    SamplerState(const SamplerState&) = delete;
    SamplerState& operator=(const SamplerState&) = delete;

private:
    friend struct Draw;

    unsigned int _name = 0;
};

} // namespace metal
