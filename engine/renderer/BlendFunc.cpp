/*
 * Defines the shared blend functions; constinit has them ready before any dynamic initialization
 * reads them.
 */
#include "engine/renderer/BlendFunc.h"

#include "engine/renderer/backend/Types.h"

namespace engine {

using backend::BlendFactor;

constinit const BlendFunc BlendFunc::DISABLE{BlendFactor::ONE, BlendFactor::ZERO};
constinit const BlendFunc BlendFunc::ALPHA_PREMULTIPLIED{BlendFactor::ONE, BlendFactor::ONE_MINUS_SRC_ALPHA};
// With an alpha of 0.25 the new colour counts a quarter and the one beneath three quarters.
constinit const BlendFunc BlendFunc::ALPHA_NON_PREMULTIPLIED{BlendFactor::SRC_ALPHA,
                                                             BlendFactor::ONE_MINUS_SRC_ALPHA};
constinit const BlendFunc BlendFunc::ADDITIVE{BlendFactor::SRC_ALPHA, BlendFactor::ONE};

} // namespace engine
