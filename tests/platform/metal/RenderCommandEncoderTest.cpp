/*
 * Draws into a small texture and reads it back as rows of letters, so that an expected picture can
 * be written out in a test. A RenderCommandEncoder clears what its descriptor gives a clear value
 * for and then draws with the state that was set on it. The picture may be read while the encoder
 * is still in use. The checks fix the conventions: rows count from the top, depth runs from 0 to
 * 1, and uniforms come as one block of bytes.
 */
#include "platform/metal/RenderCommandEncoder.h"
#include "platform/metal/Buffer.h"
#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/Device.h"
#include "platform/metal/Function.h"
#include "platform/metal/RenderPipelineState.h"
#include "platform/metal/SamplerState.h"
#include "platform/metal/Texture.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

using namespace metal;
using testing::Each;
using testing::ElementsAre;

namespace {

// Texture coordinates run from the top left: y = 1 gives 0 and y = -1 gives 1.
constexpr char vertexSource[] = R"(
    attribute vec3 a_position;
    varying vec2 v_texCoord;
    void main() {
        gl_Position = vec4(a_position, 1.0);
        v_texCoord = vec2(a_position.x * 0.5 + 0.5, 0.5 - a_position.y * 0.5);
    })";
constexpr char colorSource[] = "uniform vec4 u_color; void main() { gl_FragColor = u_color; }";
constexpr char textureSource[] = R"(
    uniform sampler2D u_texture;
    varying vec2 v_texCoord;
    void main() { gl_FragColor = texture2D(u_texture, v_texCoord); })";

using Color = std::array<float, 4>;
constexpr Color clear{};
constexpr Color red{1, 0, 0, 1};
constexpr Color blue{0, 0, 1, 1};

/// Draws into a picture of 4 x 4 pixels, with a depth and stencil texture that is larger.
class RenderCommandEncoderTest : public testing::Test {
protected:
    std::shared_ptr<RenderPipelineState> pipeline(const char* fragmentSource,
                                                  const char* vertexSource = ::vertexSource) {
        std::string error;
        RenderPipelineDescriptor descriptor;
        descriptor.vertexFunction = device.newFunction({ShaderStage::Vertex, vertexSource}, error);
        descriptor.fragmentFunction = device.newFunction({ShaderStage::Fragment, fragmentSource}, error);
        descriptor.attributes = {{0, VertexFormat::Float3, 0, 12}};
        auto state = device.newRenderPipelineState(descriptor, error);
        EXPECT_EQ(error, "");
        return state;
    }

    /// A strip that fills the clip space from bottom to top, at one depth.
    void draw(RenderCommandEncoder& encoder, const Color& color, float bottom = -1, float top = 1,
              float depth = 0) {
        draw(encoder, {reinterpret_cast<const char*>(color.data()), sizeof color}, bottom, top, depth);
    }
    void draw(RenderCommandEncoder& encoder, std::span<const char> uniforms, float bottom = -1, float top = 1,
              float depth = 0) {
        // Corners run bottom left, bottom right, top left, top right, which is counter-clockwise
        // for the first triangle. Each draw has a buffer of its own, so it cannot change the
        // vertices of an earlier one.
        const float vertices[] = {-1, bottom, depth, 1, bottom, depth, -1, top, depth, 1, top, depth};
        auto buffer = device.newBuffer(sizeof vertices);
        buffer->write(vertices, 0, sizeof vertices);
        encoder.setVertexBuffer(buffer);
        encoder.setUniformBytes(ShaderStage::Fragment, uniforms);
        encoder.drawPrimitives(PrimitiveType::TriangleStrip, 0, 4);
    }

    /// One letter for each pixel, the top row first.
    std::vector<std::string> picture() {
        std::vector<unsigned char> bytes(4 * 4 * 4);
        target->getBytes(bytes.data(), {0, 0, 4, 4});
        std::vector<std::string> rows(4);
        for (std::size_t i = 0; i < 16; ++i) {
            const unsigned char* pixel = &bytes[i * 4];
            // The first channel that is not zero decides, whatever its strength, and alpha is not
            // looked at; half red with full blue is still R.
            rows[i / 4] += pixel[0] ? 'R' : pixel[1] ? 'G' : pixel[2] ? 'B' : '.';
        }
        return rows;
    }

    Device& device = *Device::systemDefault();
    std::shared_ptr<Texture> target = device.newTexture({PixelFormat::RGBA8Unorm, 4, 4});
    std::shared_ptr<Texture> depthStencil = device.newTexture({PixelFormat::Depth24Unorm_Stencil8, 8, 8});
    std::shared_ptr<RenderPipelineState> colorPipeline = pipeline(colorSource);
};

TEST_F(RenderCommandEncoderTest, ClipSpacePointsUpAndRowsCountFromTheTop) {
    RenderCommandEncoder encoder({target, clear});
    encoder.setRenderPipelineState(colorPipeline);
    // One row is half a unit high: 0 to 1 fills the top two rows, -1 to -0.5 the bottom one, and
    // the row between stays clear.
    draw(encoder, red, 0, 1);
    draw(encoder, blue, -1, -0.5f);
    EXPECT_THAT(picture(), ElementsAre("RRRR", "RRRR", "....", "BBBB"));
}

TEST_F(RenderCommandEncoderTest, ViewportAndScissorCountFromTheTopAndDoNotLimitClearing) {
    // Leaves a scissor of one pixel behind, which must not limit the clearing to blue by the next
    // encoder.
    RenderCommandEncoder({target, clear}).setScissorRect(0, 0, 1, 1);
    RenderCommandEncoder encoder({target, blue});
    encoder.setRenderPipelineState(colorPipeline);
    // The viewport covers columns 0 to 2 of the top two rows and the scissor columns 1 to 3, so
    // red is left with columns 1 and 2.
    encoder.setViewport(0, 0, 3, 2);
    encoder.setScissorRect(1, 0, 3, 4);
    draw(encoder, red);
    EXPECT_THAT(picture(), ElementsAre("BRRB", "BRRB", "BBBB", "BBBB"));
}

TEST_F(RenderCommandEncoderTest, ClearsAllOfAnAttachmentThatIsLargerThanTheOther) {
    RenderCommandEncoder({target, red, device.newTexture({PixelFormat::Depth24Unorm_Stencil8, 2, 2}), 1, 0});
    EXPECT_THAT(picture(), Each("RRRR"));

    // Sets all of the 8 x 8 depth texture to 0, then clears it to 1 along with the 4 x 4 target;
    // pixel 7, 7 lies outside the target and must still change.
    RenderCommandEncoder({nullptr, {}, depthStencil, 0, 0});
    RenderCommandEncoder({target, clear, depthStencil, 1, 0});
    std::uint32_t corner = 0;
    depthStencil->getBytes(&corner, {7, 7, 1, 1});
    // Depth 1 fills the upper 24 bits and stencil 0 the lower 8.
    EXPECT_EQ(corner, 0xFFFFFF00);
}

TEST_F(RenderCommandEncoderTest, CullsByTheWindingThatIsSeen) {
    RenderCommandEncoder encoder({target, clear});
    encoder.setRenderPipelineState(colorPipeline);
    // Clockwise is the front by default, so the counter-clockwise strip is culled until the
    // winding is changed.
    encoder.setCullMode(CullMode::Back);
    draw(encoder, red); // runs counter-clockwise
    EXPECT_THAT(picture(), ElementsAre("....", "....", "....", "...."));
    encoder.setFrontFacingWinding(Winding::CounterClockwise);
    draw(encoder, red);
    EXPECT_THAT(picture(), ElementsAre("RRRR", "RRRR", "RRRR", "RRRR"));
}

TEST_F(RenderCommandEncoderTest, DepthRunsFromZeroToOne) {
    RenderCommandEncoder encoder({target, clear, depthStencil, 0.5f, 0});
    encoder.setRenderPipelineState(colorPipeline);
    encoder.setDepthStencilState({CompareFunction::Less, true}, 0, 0);
    // Red passes 0.4 < 0.5 in the top half. Blue at 0.45 fails there against 0.4 but passes below
    // against 0.5. Red at 0.6 fails everywhere, and red at -0.1 would pass everywhere if it were
    // not clipped.
    draw(encoder, red, 0, 1, 0.4f);
    draw(encoder, blue, -1, 1, 0.45f);
    draw(encoder, red, -1, 1, 0.6f);
    draw(encoder, red, -1, 1, -0.1f); // outside the clip space
    EXPECT_THAT(picture(), ElementsAre("RRRR", "RRRR", "BBBB", "BBBB"));
}

TEST_F(RenderCommandEncoderTest, StencilOutlivesTheEncoder) {
    // The comparison never passes, so nothing is drawn, and the first operation, the one for a
    // failed stencil test, writes the reference value 1.
    const StencilFace write{StencilOperation::Replace,
                            StencilOperation::Keep,
                            StencilOperation::Keep,
                            CompareFunction::Never,
                            1,
                            1};
    const StencilFace test{
        StencilOperation::Keep, StencilOperation::Keep, StencilOperation::Keep, CompareFunction::Equal, 1, 1};
    {
        RenderCommandEncoder encoder({target, clear, depthStencil, 1, 0});
        encoder.setRenderPipelineState(colorPipeline);
        encoder.setDepthStencilState({CompareFunction::Always, false, write, write}, 1, 1);
        draw(encoder, blue, 0, 0.5f);
    }
    // No clear values, so colour and stencil are kept from the first encoder, which has ended with
    // its block.
    RenderCommandEncoder encoder({target, {}, depthStencil});
    encoder.setRenderPipelineState(colorPipeline);
    encoder.setDepthStencilState({CompareFunction::Always, false, test, test}, 1, 1);
    draw(encoder, red);
    EXPECT_THAT(picture(), ElementsAre("....", "RRRR", "....", "...."));
}

TEST_F(RenderCommandEncoderTest, TakesEveryKindOfUniform) {
    // Members follow the order of the uniforms in the shader. A vector of three takes the room of
    // four, also in each column of the matrix, and a bool takes one byte: 16 + 48 + 8 + 4 = 76
    // bytes.
    struct {
        std::array<int, 4> channels{1, 0, 0, 0};
        std::array<std::array<float, 4>, 3> matrix{{{1, 0, 0}, {0, 2, 0}, {0, 0, 3}}};
        // Only the second factor is used, and 0.25 * 4 gives 1; reading the first by mistake would
        // give black.
        std::array<float, 2> factors{0, 0.25f};
        std::array<char, 4> flags{1, 0, 1};
    } values;
    constexpr char source[] = R"(#version 100
        #extension GL_OES_standard_derivatives : enable
        uniform ivec3 u_channels;
        uniform mat3 u_matrix;
        uniform float u_factors[2];
        uniform bvec3 u_flags;
        void main() {
            vec3 color = u_matrix * vec3(u_channels) * (u_flags == bvec3(true, false, true) ? 1.0 : 0.0);
            gl_FragColor = vec4(color * 4.0 * u_factors[1], 1.0);
        })";
    RenderCommandEncoder encoder({target, clear});
    encoder.setRenderPipelineState(pipeline(source));
    for (const char* row : {"RRRR", "GGGG", "BBBB"}) {
        draw(encoder, {reinterpret_cast<const char*>(&values), sizeof values});
        EXPECT_THAT(picture(), Each(row));
        // Moves the 1 on to the next channel: 1, 0, 0 becomes 0, 1, 0. The matrix then gives 2 for
        // green and 3 for blue, which the target cuts to 1.
        std::rotate(values.channels.begin(), values.channels.begin() + 2, values.channels.begin() + 3);
    }
}

TEST_F(RenderCommandEncoderTest, ReadsUniformsInTheWindowsPictureToo) {
    CAMetalLayer layer;
    layer.setDrawableSize(4, 4);
    // Times 255 the first four give 51, 102, 153 and 204, and the last four make the second vec4
    // green.
    const float values[] = {0.2f, 0.4f, 0.6f, 0.8f, 0, 1, 0, 1};
    // Software renderers have a faster way there for two triangles that make a rectangle.
    const float vertices[] = {-1, -1, 0, 1, -1, 0, 1, 1, 0, -1, -1, 0, 1, 1, 0, -1, 1, 0};
    auto buffer = device.newBuffer(sizeof vertices);
    buffer->write(vertices, 0, sizeof vertices);

    const struct {
        const char* source;
        std::array<int, 4> color;
    } cases[] = {
        {"uniform vec4 u; void main() { gl_FragColor = u; }", {51, 102, 153, 204}},
        {"uniform vec4 u; void main() { gl_FragColor = u.zyxw; }", {153, 102, 51, 204}},
        {"uniform vec4 u[2]; void main() { gl_FragColor = u[1]; }", {0, 255, 0, 255}},
        {"uniform float u[4]; void main() { gl_FragColor = vec4(u[3], u[2], u[1], u[0]); }",
         {204, 153, 102, 51}},
    };
    for (const auto& [source, color] : cases) {
        const auto drawable = layer.nextDrawable();
        RenderCommandEncoder encoder({drawable, clear});
        encoder.setRenderPipelineState(pipeline(source));
        encoder.setVertexBuffer(buffer);
        encoder.setUniformBytes(ShaderStage::Fragment,
                                {reinterpret_cast<const char*>(values), sizeof values});
        encoder.drawPrimitives(PrimitiveType::Triangle, 0, 6);

        const auto copy = device.newTexture({drawable->pixelFormat(), 4, 4});
        copy->copyFrom(*drawable);
        std::array<unsigned char, 4> pixel; // blue comes first
        copy->getBytes(pixel.data(), {2, 2, 1, 1});
        EXPECT_THAT(pixel, ElementsAre(color[2], color[1], color[0], color[3])) << source;
    }
}

TEST_F(RenderCommandEncoderTest, DrawsPointsOfTheSizeThatTheShaderSets) {
    RenderCommandEncoder encoder({target, clear});
    encoder.setRenderPipelineState(pipeline(colorSource, R"(
        attribute vec3 a_position;
        void main() { gl_Position = vec4(a_position, 1.0); gl_PointSize = 2.0; })"));
    // This is the corner where columns 1 and 2 meet the top two rows, so a point of size 2 covers
    // one pixel on each side of it.
    const float center[] = {0, 0.5f, 0};
    auto buffer = device.newBuffer(sizeof center);
    buffer->write(center, 0, sizeof center);
    encoder.setVertexBuffer(buffer);
    encoder.setUniformBytes(ShaderStage::Fragment, {reinterpret_cast<const char*>(red.data()), sizeof red});
    encoder.drawPrimitives(PrimitiveType::Point, 0, 1);
    EXPECT_THAT(picture(), ElementsAre(".RR.", ".RR.", "....", "...."));
}

TEST_F(RenderCommandEncoderTest, SamplesTexturesUpright) {
    const unsigned char pixels[] = {255, 0, 0, 255, 0, 0, 255, 255}; // red above blue
    auto texture = device.newTexture({PixelFormat::RGBA8Unorm, 1, 2});
    texture->replaceRegion({0, 0, 1, 2}, 0, 0, pixels, 4);

    RenderCommandEncoder encoder({target, clear});
    encoder.setRenderPipelineState(pipeline(textureSource));
    // The default sampler must take the nearest pixel: blended in, a little red would turn the
    // third row into R.
    const auto sampler = device.newSamplerState({});
    encoder.setTexture(ShaderStage::Fragment, 0, texture, sampler);
    draw(encoder, red);
    EXPECT_THAT(picture(), ElementsAre("RRRR", "RRRR", "BBBB", "BBBB"));
}

} // namespace
