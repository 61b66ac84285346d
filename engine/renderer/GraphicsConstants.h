#pragma once

#include "engine/renderer/backend/TextureDescriptor.h"
#include "engine/renderer/backend/Types.h"

namespace engine::utils {

/// OpenGL's numbers for blending, filtering and wrapping, as stored in files and settings.
backend::BlendFactor toBackendBlendFactor(int factor);
int toGLBlendFactor(backend::BlendFactor blendFactor);
backend::SamplerFilter toBackendSamplerFilter(int mode);
backend::SamplerAddressMode toBackendAddressMode(int mode);

} // namespace engine::utils
