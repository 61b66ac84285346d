/*
 * Checks textures by writing pixels and getting them back in one of two ways. One way is
 * getBytes(), which copies a region out of the texture. The other is to draw the texture onto a
 * render target of one pixel and read that pixel, which also covers formats and cube faces as a
 * shader sees them. The pixels are chosen so that a wrong place, channel or row order gives a
 * different value.
 */
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/TextureCubemapBackend.h"
#include "tests/engine/renderer/backend/Painter.h"

#include <gmock/gmock.h>

using namespace engine::backend;
using testing::ElementsAre;

namespace {

// Returns a copy of the pixels, since the Picture that holds them ends with this function.
std::vector<Pixel> read(TextureBackend& texture, int x, int y, int width, int height, bool flipped) {
    Picture picture;
    texture.getBytes(x, y, width, height, flipped, picture.receiver());
    return picture.pixels();
}

/// What a shader reads in the middle of the texture.
Pixel sample(TextureBackend& texture, const char* fragmentShader = engine::positionTexture_frag) {
    const auto state = newProgramState(engine::positionTexture_vert, fragmentShader);
    // Any fragment shader passed in has to call its sampler u_texture.
    state->setTexture(state->getUniformLocation("u_texture"), 0, &texture);
    const auto target = newTexture(PixelFormat::RGBA8888, 1, 1, TextureUsage::RENDER_TARGET);
    Painter painter;
    painter.pass.colorAttachmentsTexture[0] = target.get();
    // The Painter starts with a viewport of 4 by 4. On a target of one pixel that would show a
    // corner of the rectangle instead of its middle.
    painter.viewport = {0, 0, 1, 1};
    painter.commands->beginFrame();
    painter.draw(*state);
    painter.commands->endFrame();
    return read(*target, 0, 0, 1, 1, true)[0];
}

TEST(TextureTest, ReadsARegionInEitherDirection) {
    // The first channel numbers the pixels row by row: 1 2, then 3 4, then 5 6. The region at 1, 1
    // of size 1 by 2 is therefore 4 and 6, and the flag decides which comes first.
    const std::uint8_t pixels[] = {1, 0, 0, 9, 2, 0, 0, 9, 3, 0, 0, 9, 4, 0, 0, 9, 5, 0, 0, 9, 6, 0, 0, 9};
    const auto texture = newTexture(PixelFormat::RGBA8888, 2, 3);
    texture->updateData(pixels, 2, 3, 0);
    EXPECT_THAT(read(*texture, 1, 1, 1, 2, true), ElementsAre(Pixel{4, 0, 0, 9}, Pixel{6, 0, 0, 9}));
    EXPECT_THAT(read(*texture, 1, 1, 1, 2, false), ElementsAre(Pixel{6, 0, 0, 9}, Pixel{4, 0, 0, 9}));
    // The region would end at column 1 + 2 = 3, but the texture is only 2 wide.
    EXPECT_DEATH(texture->getBytes(1, 0, 2, 1, true, {}), "Assertion");
}

TEST(TextureTest, ShowsTheFormatsThatTheGPUKeeps) {
    // The outer pixels are zero, so reading the wrong place shows. Channels that a format lacks
    // have fixed values: RGB888 reads as opaque, and A8 gives black with its byte as alpha.
    const struct {
        PixelFormat format;
        std::vector<std::uint8_t> data; ///< three pixels in a row
        Pixel middle;
    } cases[] = {
        {PixelFormat::RGBA8888, {0, 0, 0, 0, 1, 2, 3, 4, 0, 0, 0, 0}, {1, 2, 3, 4}},
        {PixelFormat::BGRA8888, {0, 0, 0, 0, 1, 2, 3, 4, 0, 0, 0, 0}, {3, 2, 1, 4}},
        {PixelFormat::RGB888, {0, 0, 0, 1, 2, 3, 0, 0, 0}, {1, 2, 3, 255}},
        {PixelFormat::A8, {0, 7, 0}, {0, 0, 0, 7}},
    };
    for (const auto& [format, data, middle] : cases) {
        const auto texture = newTexture(format, 3, 1);
        texture->updateData(data.data(), 3, 1, 0);
        EXPECT_EQ(sample(*texture), middle) << "format " << static_cast<int>(format);
    }
}

TEST(TextureTest, RefusesCompressedDataThatIsTooShort) {
    std::vector<std::uint8_t> red;
    // DXT1 packs 4 by 4 pixels into a block of 8 bytes. A texture of 5 by 5 needs two blocks each
    // way, so four blocks or 32 bytes.
    for (int block = 0; block < 4; ++block)
        red.insert(red.end(), {0, 0xF8, 0, 0, 0, 0, 0, 0});
    // 31 bytes, one less than the size needs.
    const std::vector<std::uint8_t> black(red.size() - 1);
    const auto texture = newTexture(PixelFormat::S3TC_DXT1, 5, 5);
    texture->updateCompressedData(red.data(), 5, 5, red.size(), 0);
    texture->updateCompressedData(black.data(), 5, 5, black.size(), 0);
    // Still the colour of the first upload, so the short one changed nothing.
    EXPECT_EQ(sample(*texture), (Pixel{255, 0, 0, 255}));
}

TEST(TextureTest, HasNoPixelsInFormatsThatTheGPULacks) {
    for (const PixelFormat format :
         {PixelFormat::NONE, PixelFormat::RGB565, PixelFormat::AI88, PixelFormat::ETC}) {
        const auto texture = newTexture(format, 2, 2);
        texture->updateData(nullptr, 2, 2, 0);
        // Checked right after getBytes(), so for these formats the callback has to run before that
        // call returns. It must be called even without pixels, or a caller would wait forever.
        bool wasCalled = false;
        texture->getBytes(0, 0, 2, 2, false, [&](const unsigned char* pixels, int, int) {
            wasCalled = true;
            EXPECT_EQ(pixels, nullptr);
        });
        EXPECT_TRUE(wasCalled);
    }
}

TEST(TextureTest, ShowsTheFacesOfACube) {
    TextureDescriptor descriptor;
    descriptor.textureType = TextureType::TEXTURE_CUBE;
    descriptor.width = descriptor.height = 1;
    // The cast holds only because the descriptor asks for TEXTURE_CUBE.
    const Owned<TextureCubemapBackend> cube(
        static_cast<TextureCubemapBackend*>(Device::getInstance()->newTexture(descriptor)));
    // Each face stores its own number as red. The direction 0, -1, 0 meets the negative y face,
    // which is number 3 in the order +x, -x, +y, -y, +z, -z.
    for (std::uint8_t face = 0; face < 6; ++face)
        cube->updateFaceData(static_cast<TextureCubeFace>(face), Pixel{face, 0, 0, 255}.data());
    EXPECT_EQ(sample(*cube, "uniform samplerCube u_texture;"
                            "void main() { gl_FragColor = textureCube(u_texture, vec3(0.0, -1.0, 0.0)); }"),
              (Pixel{3, 0, 0, 255}));
}

TEST(TextureTest, GeneratesMipmapsOfPicturesOnly) {
    const auto picture = newTexture(PixelFormat::RGBA8888, 4, 4);
    picture->generateMipmaps();
    EXPECT_TRUE(picture->hasMipmaps());
    // Same size and format as the picture, so only the usage can make the difference.
    const auto target = newTexture(PixelFormat::RGBA8888, 4, 4, TextureUsage::RENDER_TARGET);
    target->generateMipmaps();
    EXPECT_FALSE(target->hasMipmaps());
}

} // namespace
