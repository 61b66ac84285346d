/*
 * Checks the translation of OpenGL constants into the backend's own enums, and for blend factors
 * also the way back.
 */
#include "engine/renderer/GraphicsConstants.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

using namespace engine;

TEST(GraphicsConstantsTest, BlendFactorsGoThereAndBack) {
    for (const int factor :
         {GL_ZERO, GL_ONE, GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR, GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
          GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA, GL_SRC_ALPHA_SATURATE})
        EXPECT_EQ(utils::toGLBlendFactor(utils::toBackendBlendFactor(factor)), factor);
    // The round trip would also pass if both directions were wrong in matching ways, so one factor
    // is pinned by name.
    EXPECT_EQ(utils::toBackendBlendFactor(GL_ONE_MINUS_SRC_ALPHA), backend::BlendFactor::ONE_MINUS_SRC_ALPHA);
    // A factor without a counterpart falls back to ONE.
    EXPECT_EQ(utils::toGLBlendFactor(utils::toBackendBlendFactor(GL_CONSTANT_ALPHA)), GL_ONE);
    EXPECT_DEATH(utils::toBackendBlendFactor(-1), "");
}

TEST(GraphicsConstantsTest, FiltersAndAddressModes) {
    EXPECT_EQ(utils::toBackendSamplerFilter(GL_NEAREST_MIPMAP_NEAREST), backend::SamplerFilter::NEAREST);
    // In these two cases the filter between mipmap levels decides, not the one within a level.
    EXPECT_EQ(utils::toBackendSamplerFilter(GL_NEAREST_MIPMAP_LINEAR), backend::SamplerFilter::LINEAR);
    EXPECT_EQ(utils::toBackendAddressMode(GL_MIRRORED_REPEAT), backend::SamplerAddressMode::MIRROR_REPEAT);
    EXPECT_EQ(utils::toBackendAddressMode(GL_CLAMP_TO_EDGE), backend::SamplerAddressMode::CLAMP_TO_EDGE);
    EXPECT_DEATH(utils::toBackendSamplerFilter(GL_REPEAT), "");
}
