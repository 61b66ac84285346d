/*
 * Makes an OpenGL sampler object from a descriptor; the enum values are cast straight to GLint, so
 * they must equal the OpenGL constants.
 */
#include "platform/metal/SamplerState.h"

#include "platform/metal/Device.h"

namespace metal {

SamplerState::SamplerState(const SamplerDescriptor& descriptor) {
    glGenSamplers(1, &_name);
    glSamplerParameteri(_name, GL_TEXTURE_WRAP_S, static_cast<GLint>(descriptor.sAddressMode));
    glSamplerParameteri(_name, GL_TEXTURE_WRAP_T, static_cast<GLint>(descriptor.tAddressMode));
    glSamplerParameteri(_name, GL_TEXTURE_MIN_FILTER, static_cast<GLint>(descriptor.minFilter));
    glSamplerParameteri(_name, GL_TEXTURE_MAG_FILTER, static_cast<GLint>(descriptor.magFilter));
}

SamplerState::~SamplerState() {
    // Captured by value, as _name goes away with this object.
    Device::discard([name = _name] { glDeleteSamplers(1, &name); });
}

} // namespace metal
