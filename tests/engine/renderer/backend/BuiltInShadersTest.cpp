/*
 * Runs pairs of built-in vertex and fragment shaders on the GPU and compares the colour each
 * computes with one worked out by hand. Every case draws a rectangle over a target of a single
 * pixel, with the same textures and vertex colour but its own uniforms, then reads that pixel
 * back.
 */
#include "engine/renderer/backend/BuiltInShaders.h"
#include "tests/engine/renderer/backend/Painter.h"

#include <gtest/gtest.h>

#include <bit>

using namespace engine;
using namespace engine::backend;

namespace {

using Uniforms = std::vector<std::pair<const char*, std::vector<float>>>;

/// Each draws a pixel with the vertex colour (0.8, 1, 1, 0.8), the texel (0.2, 0.4, 0.6, 0.502), 0.4 as the
/// red of the second texture, the text colour (1, 0.4, 0, 0.8) and the effect colour (0, 0.2, 1, 1).
TEST(BuiltInShadersTest, ComputeTheirColors) {
    // The pixel's centre is at (0, 0), 0.4 away from u_center. With the inner 0.2 left plain, the
    // mix is (0.4 - 0.2) / (1 - 0.2) = 0.25, which gives red 0.75, blue 0.25 and alpha 1 - 0.25 *
    // 0.8 = 0.8, or {191, 0, 64, 204}.
    const Uniforms gradient = {{"u_startColor", {1, 0, 0, 1}},
                               {"u_endColor", {0, 0, 1, 0.2f}},
                               {"u_center", {0.4f, 0}},
                               {"u_radius", {1}},
                               {"u_expand", {0.2f}}};
    // The shader reads an integer, but Uniforms holds floats. The bits are kept as they are, since
    // setUniform() passes on plain bytes; a converted number would have other bits.
    const auto effectType = [](int type) { return Uniforms{{"u_effectType", {std::bit_cast<float>(type)}}}; };
    // The expected bytes are products times 255. For positionTextureColor, red is 0.8 * 0.2 =
    // 0.16, or 41, and alpha 0.8 * 0.502 = 0.4, or 102. The etc1 case multiplies all four by the
    // 0.4 of the second texture, which gives 16 and 41. The cases with u_alpha also multiply the
    // colour by the vertex alpha: red is 0.8 * 0.8 * 0.6 = 0.384, or 98. An alpha threshold of 0.6
    // rejects the pixel, so the cleared zeros remain.
    const struct {
        const char* vertexShader;
        const char* fragmentShader;
        Uniforms uniforms;
        Pixel expected;
    } cases[] = {
        {positionTexture_vert, positionTexture_frag, {}, {51, 102, 153, 128}},
        {positionColor_vert, positionColor_frag, {}, {204, 255, 255, 204}},
        {positionUColor_vert,
         positionUColor_frag,
         {{"u_color", {0.2f, 0.4f, 0.6f, 0.8f}}},
         {51, 102, 153, 204}},
        {lineColor3D_vert, lineColor3D_frag, {}, {204, 255, 255, 204}},
        {positionTextureColor_vert, positionTextureColor_frag, {}, {41, 102, 153, 102}},
        {positionTextureColor_vert,
         positionTextureColorAlphaTest_frag,
         {{"u_alpha_value", {0.4f}}},
         {41, 102, 153, 102}},
        {positionTextureColor_vert,
         positionTextureColorAlphaTest_frag,
         {{"u_alpha_value", {0.6f}}},
         {0, 0, 0, 0}},
        {positionTextureColor_vert, etc1_frag, {}, {16, 41, 61, 82}},
        {positionTextureColor_vert, etc1Gray_frag, {}, {37, 37, 37, 82}},
        {positionTextureColor_vert, grayScale_frag, {}, {93, 93, 93, 102}},
        {positionTextureColor_vert, label_normal_frag, {}, {204, 102, 0, 82}},
        {positionTextureColor_vert, label_distanceNormal_frag, {}, {204, 102, 0, 88}},
        {positionTextureColor_vert, labelOutline_frag, effectType(0), {204, 102, 0, 82}},
        {positionTextureColor_vert, labelOutline_frag, effectType(1), {0, 51, 255, 20}},
        {positionTextureColor_vert, labelOutline_frag, effectType(2), {0, 51, 255, 41}},
        {positionTextureColor_vert, labelDistanceFieldGlow_frag, {}, {109, 78, 118, 98}},
        {positionColorLengthTexture_vert,
         positionColorLengthTexture_frag,
         {{"u_alpha", {0.6f}}},
         {98, 122, 122, 122}},
        {positionColorTextureAsPointsize_vert,
         positionColor_frag,
         {{"u_alpha", {0.6f}}},
         {98, 122, 122, 122}},
        {position_vert, layer_radialGradient_frag, gradient, {191, 0, 64, 204}},
    };

    // With a single texel, the texture coordinates have no influence on the result.
    const auto texture = newTexture(PixelFormat::RGBA8888, 1, 1);
    texture->updateData(Pixel{51, 102, 153, 128}.data(), 1, 1, 0);
    const auto alphaTexture = newTexture(PixelFormat::RGBA8888, 1, 1);
    alphaTexture->updateData(Pixel{102, 0, 0, 0}.data(), 1, 1, 0);
    const auto target = newTexture(PixelFormat::RGBA8888, 1, 1, TextureUsage::RENDER_TARGET);

    Painter painter;
    painter.pass.colorAttachmentsTexture[0] = target.get();
    // Each draw begins its own pass, so this also removes the colour of the previous case.
    painter.pass.needClearColor = true;
    painter.viewport = {0, 0, 1, 1};
    const Pixel color{204, 255, 255, 204};
    // All corners have the same colour, so interpolation does not change it.
    const Painter::Vertex corners[] = {
        {-1, -1, 0, 1, color}, {1, -1, 1, 1, color}, {-1, 1, 0, 0, color}, {1, 1, 1, 0, color}};
    painter.vertices->updateData(corners, sizeof corners);

    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto& [vertexShader, fragmentShader, uniforms, expected] = cases[i];
        const auto state = newProgramState(vertexShader, fragmentShader);
        setUniform(*state, "u_textColor", {1, 0.4f, 0, 0.8f});
        setUniform(*state, "u_effectColor", {0, 0.2f, 1, 1});
        for (const auto& [name, value] : uniforms)
            setUniform(*state, name, value);
        state->setTexture(state->getUniformLocation("u_texture"), 0, texture.get());
        state->setTexture(state->getUniformLocation("u_texture1"), 1, alphaTexture.get());

        // A new picture for each case, so that pixels() waits for this case's delivery and not an
        // earlier one.
        Picture picture;
        painter.commands->beginFrame();
        painter.draw(*state);
        painter.commands->endFrame();
        target->getBytes(0, 0, 1, 1, true, picture.receiver());
        // A difference of 1 is allowed for rounding on the GPU.
        for (std::size_t channel = 0; channel < 4; ++channel)
            EXPECT_NEAR(picture.pixels()[0][channel], expected[channel], 1)
                << "case " << i << ", channel " << channel;
    }
}

} // namespace
