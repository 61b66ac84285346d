/*
 * Builds small pictures in memory in several file formats and checks what Image makes of them. The
 * helpers encode one shared RGBA pattern, or single pixels, with the codec libraries or by hand,
 * and return the file as bytes; some go through a file in the home directory and read it back. The
 * tests feed those bytes to Image, whole, cut short or altered, and compare size, format, alpha
 * state and pixels with values worked out beforehand. Raw pixels and saving are covered too,
 * mostly by reading the saved file again.
 */
#include "engine/images/Image.h"

#include "engine/files/FileUtils.h"
#include "engine/images/PixelFormat.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>
#include <jpeglib.h>
#include <png.h>
#include <tiffio.h>
#include <webp/encode.h>
#include <zlib.h>

using namespace engine;
using backend::PixelFormat;

namespace {

using Bytes = std::vector<unsigned char>;

// The sides differ, so a mix-up of width and height shows. The pattern takes 4 * 16 * 8 = 512
// bytes as RGBA.
constexpr int WIDTH = 16;
constexpr int HEIGHT = 8;

/// Red on the left, blue with an alpha of 128 on the right, one white pixel in the lower left corner.
Bytes makePixels() {
    // Rows run from top to bottom without padding, and colours are not multiplied by alpha. The
    // blue half therefore tells premultiplied results from plain ones, and the white pixel, at
    // byte 4 * 7 * 16 = 448, shows whether the rows come out upside down.
    Bytes pixels;
    for (int y = 0; y < HEIGHT; ++y) {
        for (int x = 0; x < WIDTH; ++x) {
            const Bytes pixel = x == 0 && y == HEIGHT - 1 ? Bytes{255, 255, 255, 255}
                                : x < WIDTH / 2           ? Bytes{255, 0, 0, 255}
                                                          : Bytes{0, 0, 255, 128};
            pixels.insert(pixels.end(), pixel.begin(), pixel.end());
        }
    }
    return pixels;
}

// The same name always gives the same path, so a later file replaces an earlier one. Helpers that
// write a fixed name must read it back before they are called again.
std::string temporaryPath(const std::string& name) {
    return std::string(std::getenv("HOME")) + "/" + name;
}

Bytes readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(file), {});
}

Bytes makePng() {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = WIDTH;
    image.height = HEIGHT;
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t length = 0;
    const Bytes pixels = makePixels();
    // The first call only measures: it stores the needed size in length, which the buffer must
    // have before the second call writes into it. A row stride of 0 tells libpng that the rows are
    // packed.
    png_image_write_get_memory_size(image, length, 0, pixels.data(), 0, nullptr);
    Bytes file(length);
    png_image_write_to_memory(&image, file.data(), &length, 0, pixels.data(), 0, nullptr);
    return file;
}

/// Of one pixel, with its samples as the file holds them.
Bytes makePng(int colorType, int depth, const Bytes& samples, double gamma) {
    // The low-level interface is used here because the caller chooses colour type, bit depth and
    // gamma. The samples must already be packed as PNG stores them: 16-bit values with the high
    // byte first, smaller ones from the top bits down.
    const std::string path = temporaryPath("samples.png");
    std::FILE* file = std::fopen(path.c_str(), "wb");
    png_structp codec = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(codec);
    png_init_io(codec, file);
    png_set_IHDR(codec, info, 1, 1, depth, colorType, PNG_INTERLACE_NONE, 0, 0);
    // A gamma of 0 leaves the gAMA chunk out altogether.
    if (gamma > 0)
        png_set_gAMA(codec, info, gamma);
    // The single palette entry is fully transparent but not black, so a reader that multiplies by
    // alpha gets 0, 0, 0, 0 and one that does not gets 200, 100, 0, 0.
    if (colorType == PNG_COLOR_TYPE_PALETTE) {
        const png_color color{200, 100, 0};
        const png_byte alpha = 0;
        png_set_PLTE(codec, info, &color, 1);
        png_set_tRNS(codec, info, &alpha, 1, nullptr);
    }
    png_write_info(codec, info);
    png_write_row(codec, samples.data());
    png_write_end(codec, info);
    png_destroy_write_struct(&codec, &info);
    std::fclose(file);
    return readFile(path);
}

/// Of one pixel in printing inks.
Bytes makeJpeg(J_COLOR_SPACE colorSpace, bool adobeMarker, Bytes inks) {
    jpeg_error_mgr errors;
    jpeg_compress_struct codec{};
    codec.err = jpeg_std_error(&errors);
    jpeg_create_compress(&codec);
    unsigned char* file = nullptr;
    unsigned long length = 0;
    // Starting from a null buffer, libjpeg allocates the output itself. The caller owns it, and
    // pointer and length are final only after jpeg_finish_compress.
    jpeg_mem_dest(&codec, &file, &length);
    codec.image_width = codec.image_height = 1;
    codec.input_components = 4;
    codec.in_color_space = JCS_CMYK;
    // The defaults are derived from in_color_space, so that has to be set before this call.
    jpeg_set_defaults(&codec);
    jpeg_set_colorspace(&codec, colorSpace);
    jpeg_set_quality(&codec, 100, TRUE);
    // This must come after jpeg_set_colorspace, which sets the flag itself for both CMYK and YCCK.
    codec.write_Adobe_marker = adobeMarker;
    jpeg_start_compress(&codec, TRUE);
    JSAMPROW row = inks.data();
    jpeg_write_scanlines(&codec, &row, 1);
    jpeg_finish_compress(&codec);
    jpeg_destroy_compress(&codec);
    // Destroying the codec does not release the output buffer, so it can still be copied here and
    // is then released with free.
    const Bytes result(file, file + length);
    std::free(file);
    return result;
}

Bytes makeTiff() {
    const std::string path = temporaryPath("picture.tiff");
    TIFF* tiff = TIFFOpen(path.c_str(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, WIDTH);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, HEIGHT);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 4);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
    // Declares the alpha as unassociated: the colours are stored unmultiplied, and any multiplying
    // is left to the reader.
    const std::uint16_t alpha = EXTRASAMPLE_UNASSALPHA;
    TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, 1, &alpha);
    Bytes pixels = makePixels();
    for (unsigned row = 0; row < HEIGHT; ++row)
        TIFFWriteScanline(tiff, &pixels[4 * WIDTH * row], row, 0);
    // Closing writes out the directory and whatever is still buffered, so the file may be read
    // only after this.
    TIFFClose(tiff);
    return readFile(path);
}

Bytes makeWebp() {
    std::uint8_t* encoded = nullptr;
    const Bytes pixels = makePixels();
    // Lossless encoding lets the test compare pixels exactly. The encoder allocates the result,
    // which has to go back through WebPFree.
    const std::size_t length = WebPEncodeLosslessRGBA(pixels.data(), WIDTH, HEIGHT, 4 * WIDTH, &encoded);
    const Bytes file(encoded, encoded + length);
    WebPFree(encoded);
    return file;
}

// Writes each word with its low byte first, whatever the byte order of the machine: 52 becomes the
// bytes 52, 0, 0, 0.
void append(Bytes& file, std::initializer_list<std::uint32_t> words) {
    for (const std::uint32_t word : words)
        for (int shift = 0; shift < 32; shift += 8)
            file.push_back(static_cast<unsigned char>(word >> shift));
}

/// RGBA in the second version of the format, without further levels.
Bytes makePvr() {
    Bytes file;
    const Bytes pixels = makePixels();
    // Thirteen words make a header of 52 bytes, the number in the first word. Height comes before
    // width, so the width occupies bytes 8 to 11, which refusesDamagedFiles alters.
    append(file, {52, HEIGHT, WIDTH, 0, 0x12, 0, 32, 0, 0, 0, 0, 0x21525650, 1});
    file.insert(file.end(), pixels.begin(), pixels.end());
    return file;
}

Bytes makeGzip(const Bytes& content) {
    const std::string path = temporaryPath("picture.gz");
    gzFile file = gzopen(path.c_str(), "wb");
    gzwrite(file, content.data(), static_cast<unsigned>(content.size()));
    // Closing flushes the compressed data and the gzip trailer, so it has to happen before the
    // file is read back.
    gzclose(file);
    return readFile(path);
}

// The bytes argument has to match the pixel format of the image, as it also sets the row length.
// Rows are taken as packed: in a picture 16 wide with 4 bytes per pixel, (15, 0) starts at byte
// 60.
Bytes pixelAt(const Image& image, int x, int y, int bytes) {
    const unsigned char* pixel = image.getData() + bytes * (y * image.getWidth() + x);
    return Bytes(pixel, pixel + bytes);
}

} // namespace

TEST(Image, takesTheSamplesOfAPngAsTheyAre) {
    // 16-bit samples keep their high byte, so 0x8080 becomes 128. A gamma of 1.0 must not change
    // the values. The 2-bit sample is the top two bits of 0x40, which is 1 of at most 3, hence 255
    // / 3 = 85.
    const std::pair<Bytes, Bytes> cases[] = {
        {makePng(PNG_COLOR_TYPE_GRAY, 16, {0x80, 0x80}, 0), {128, 128, 128}},
        {makePng(PNG_COLOR_TYPE_GRAY_ALPHA, 16, {0x40, 0x40, 0xFF, 0xFF}, 0), {64, 64, 64, 255}},
        {makePng(PNG_COLOR_TYPE_RGB, 8, {10, 128, 200}, 1.0), {10, 128, 200}},
        {makePng(PNG_COLOR_TYPE_GRAY, 2, {0x40}, 1.0), {85, 85, 85}},
        {makePng(PNG_COLOR_TYPE_PALETTE, 1, {0}, 0), {0, 0, 0, 0}},
    };
    for (const auto& [file, pixel] : cases) {
        Image image;
        ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
        // Compares the whole buffer, so extra channels or row padding would fail as well.
        EXPECT_EQ(Bytes(image.getData(), image.getData() + image.getDataLen()), pixel);
    }
}

TEST(Image, readsEachFormatWhateverItsNameIs) {
    // The gzip case expects PNG, because the format reported is that of the content after
    // unpacking.
    const struct {
        const char* name;
        Bytes file;
        Image::Format format;
        bool premultiplied;
    } cases[] = {
        {"PNG", makePng(), Image::Format::PNG, true},
        {"TIFF", makeTiff(), Image::Format::TIFF, true},
        {"WebP", makeWebp(), Image::Format::WEBP, true},
        {"PVR", makePvr(), Image::Format::PVR, false},
        {"gzip", makeGzip(makePng()), Image::Format::PNG, true},
    };
    for (const auto& [name, file, format, premultiplied] : cases) {
        SCOPED_TRACE(name);
        // The extension says nothing about the content, so the format has to be found from the
        // bytes.
        const std::string path = temporaryPath("picture.dat");
        // The stream is a temporary that is destroyed at the end of this statement. That closes
        // the file before it is loaded.
        std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(file.data()), file.size());
        Image image;
        ASSERT_TRUE(image.initWithImageFile(path));
        EXPECT_EQ(image.getFileType(), format);
        EXPECT_EQ(image.getFilePath(), path);
        EXPECT_EQ(image.getWidth(), WIDTH);
        EXPECT_EQ(image.getHeight(), HEIGHT);
        ASSERT_EQ(image.getPixelFormat(), PixelFormat::RGBA8888);
        EXPECT_EQ(image.getDataLen(), 4 * WIDTH * HEIGHT);
        EXPECT_EQ(image.hasPremultipliedAlpha(), premultiplied);
        EXPECT_EQ(pixelAt(image, 0, 0, 4), Bytes({255, 0, 0, 255}));
        EXPECT_EQ(pixelAt(image, 0, HEIGHT - 1, 4), Bytes({255, 255, 255, 255}));
        // Premultiplying turns the blue of 255 into 255 * 128 / 255 = 128. The PVR file is handed
        // over as stored.
        EXPECT_EQ(pixelAt(image, WIDTH - 1, 0, 4),
                  premultiplied ? Bytes({0, 0, 128, 128}) : Bytes({0, 0, 255, 128}));
    }
}

TEST(Image, refusesDamagedFiles) {
    // Takes the file by value, so the change is made to a copy.
    const auto withByte = [](Bytes file, std::size_t position, unsigned char value) {
        file[position] = value;
        return file;
    };
    const std::string jpegPath = temporaryPath("picture.jpg");
    Image source;
    // The pixel vector is gone after this statement, while the image is saved in the next one, so
    // the image has to hold its own copy.
    ASSERT_TRUE(source.initWithRawData(makePixels().data(), 4 * WIDTH * HEIGHT, WIDTH, HEIGHT, 8));
    ASSERT_TRUE(source.saveToFile(jpegPath));

    for (const Bytes& file : {makePng(), readFile(jpegPath), makeTiff(), makeWebp(), makePvr()}) {
        Image image;
        // The whole file is loaded first. This proves that the later refusals come from the cut,
        // and gives the image a picture that a failed load must leave alone.
        ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
        for (const std::size_t length : {file.size() / 2, std::size_t{20}, std::size_t{1}, std::size_t{0}})
            EXPECT_FALSE(image.initWithImageData(file.data(), length)) << file[0] << " " << length;
        EXPECT_EQ(image.getWidth(), WIDTH) << "a failure leaves the old picture";
    }
    // Widths whose pixels would not fit the file, or any memory.
    for (const Bytes& file :
         {withByte(makePvr(), 9, 1), withByte(makePvr(), 11, 0xFF), withByte(makePng(), 16, 0x7F)}) {
        Image image;
        EXPECT_FALSE(image.initWithImageData(file.data(), file.size()));
    }
    EXPECT_FALSE(Image().initWithImageFile("no such file.png"));
}

TEST(Image, readsOpaquePicturesAsRgb) {
    Image source;
    ASSERT_TRUE(source.initWithRawData(makePixels().data(), 4 * WIDTH * HEIGHT, WIDTH, HEIGHT, 8));
    for (const char* name : {"opaque.jpg", "opaque.png"}) {
        SCOPED_TRACE(name);
        const std::string path = temporaryPath(name);
        // Saved without a second argument, the picture loses its alpha, even as PNG, which could
        // hold it.
        ASSERT_TRUE(source.saveToFile(path));
        Image image;
        ASSERT_TRUE(image.initWithImageFile(path));
        ASSERT_EQ(image.getPixelFormat(), PixelFormat::RGB888);
        EXPECT_FALSE(image.hasAlpha());
        EXPECT_EQ(image.getBitPerPixel(), 24);
        // The points lie away from the colour edge at x = 8 and from the white pixel, where JPEG
        // loss is greatest. The tolerance of 8 covers the rest.
        const Bytes red = pixelAt(image, 2, 2, 3);
        EXPECT_NEAR(red[0], 255, 8);
        EXPECT_NEAR(red[1], 0, 8);
        // Blue stays near 255 although its alpha was 128: dropping the alpha must not darken the
        // colour.
        EXPECT_NEAR(pixelAt(image, WIDTH - 2, 2, 3)[2], 255, 8);
    }
}

TEST(Image, readsJpegsInPrintingInks) {
    // Orange, darkened by half. Where there is an Adobe marker, 255 stands for no ink.
    const Bytes inks{0, 128, 255, 128};
    // Each value is 255 minus the one in inks, so all three files describe the same colour.
    const Bytes inverted{255, 127, 0, 127};
    for (const Bytes& file : {makeJpeg(JCS_CMYK, false, inks), makeJpeg(JCS_CMYK, true, inverted),
                              makeJpeg(JCS_YCCK, true, inverted)}) {
        Image image;
        ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
        ASSERT_EQ(image.getPixelFormat(), PixelFormat::RGB888);
        // Each channel is the light left by its own ink times that left by black, over 255: red
        // 255 * 127 / 255 = 127, green 127 * 127 / 255 = 63, blue 0.
        const int expected[] = {127, 63, 0};
        for (int channel = 0; channel < 3; ++channel)
            EXPECT_NEAR(image.getData()[channel], expected[channel], 3) << channel;
    }
}

TEST(Image, savesWhatItsNameAsksFor) {
    Image image;
    const Bytes pixels = makePixels();
    ASSERT_TRUE(image.initWithRawData(pixels.data(), pixels.size(), WIDTH, HEIGHT, 8));
    // The extension selects the encoder, and one without an encoder is refused. Missing folders
    // are not created, which is tried for PNG and JPEG.
    EXPECT_FALSE(image.saveToFile(temporaryPath("picture.gif")));
    EXPECT_FALSE(image.saveToFile(temporaryPath("no such folder/picture.png")));
    EXPECT_FALSE(image.saveToFile(temporaryPath("no such folder/picture.jpg")));

    const std::string path = temporaryPath("alpha.png");
    // Passing false keeps the alpha. The raw pixels are unmultiplied, so the file holds a blue of
    // 255 and loading makes 128 of it.
    ASSERT_TRUE(image.saveToFile(path, false));
    Image again;
    ASSERT_TRUE(again.initWithImageFile(path));
    EXPECT_EQ(pixelAt(again, WIDTH - 1, 0, 4), Bytes({0, 0, 128, 128}));

    Image premultiplied;
    ASSERT_TRUE(premultiplied.initWithImageFile(path));
    // This image is already premultiplied, with a blue of 128. Saving has to undo that, because
    // loading multiplies again: a stored 128 would come back as 128 * 128 / 255 = 64.
    ASSERT_TRUE(premultiplied.saveToFile(path, false));
    ASSERT_TRUE(again.initWithImageFile(path));
    EXPECT_EQ(pixelAt(again, WIDTH - 1, 0, 4), Bytes({0, 0, 128, 128}))
        << "alpha must not be multiplied in twice";
}

TEST(Image, takesRawPixelsOnlyWhole) {
    const Bytes pixels = makePixels();
    Image image;
    EXPECT_FALSE(image.initWithRawData(pixels.data(), pixels.size(), 0, HEIGHT, 8));
    EXPECT_FALSE(image.initWithRawData(pixels.data(), pixels.size(), WIDTH, 0, 8));
    // One row more needs 4 * 16 * 9 = 576 bytes, but only 512 are given.
    EXPECT_FALSE(image.initWithRawData(pixels.data(), pixels.size(), WIDTH, HEIGHT + 1, 8));
    EXPECT_FALSE(image.initWithRawData(nullptr, 0, WIDTH, HEIGHT, 8));
    // The last argument only declares that the pixels are premultiplied already, and the image has
    // to report it.
    EXPECT_TRUE(image.initWithRawData(pixels.data(), pixels.size(), WIDTH, HEIGHT, 8, true));
    EXPECT_TRUE(image.hasPremultipliedAlpha());
}

TEST(Image, readsTheLevelsOfPvrFiles) {
    // Version 3: RGB565, not premultiplied, 3 levels of a 4 x 2 picture behind 3 bytes of metadata.
    Bytes file;
    // The channel names and their bit counts fill one word each, low byte first. Height 2 again
    // comes before width 4, and the last two words are the number of levels and the length of the
    // metadata.
    append(file,
           {0x03525650, 0, 'r' | 'g' << 8 | 'b' << 16, 5 | 6 << 8 | 5 << 16, 0, 0, 2, 4, 1, 1, 1, 3, 3});
    // The metadata is zero while no level contains a zero, so a reader that fails to skip it is
    // caught by the first byte of level 1.
    file.insert(file.end(), 3, 0);
    // Each level is filled with its own number. At 2 bytes per pixel, 4 x 2 takes 16 bytes, 2 x 1
    // takes 4 and 1 x 1 takes 2, as a side never shrinks below 1.
    for (unsigned char level = 1; level <= 3; ++level)
        file.insert(file.end(), level == 1 ? 16 : level == 2 ? 4 : 2, level);

    Image image;
    ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
    EXPECT_EQ(image.getPixelFormat(), PixelFormat::RGB565);
    ASSERT_EQ(image.getNumberOfMipmaps(), 3);
    const int lengths[] = {16, 4, 2};
    for (int level = 0; level < 3; ++level) {
        EXPECT_EQ(image.getMipmaps()[level].length, lengths[level]);
        EXPECT_EQ(image.getMipmaps()[level].address[0], level + 1);
    }
    // One byte less cuts into the smallest level, and an incomplete level makes the whole file
    // fail.
    EXPECT_FALSE(image.initWithImageData(file.data(), file.size() - 1));
}

TEST(Image, unpacksEtc1) {
    // One block of a 3 x 2 picture. Its left half is red, its right half green; a pixel can be brighter or
    // darker.
    const Bytes file = {'P', 'K', 'M', ' ', '1',  '0',  0,    0,    0,    4,    0,    4,
                        0,   3,   0,   2,   0x80, 0x08, 0x00, 0x00, 0x00, 0x02, 0x00, 0x01};
    Image image;
    ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
    EXPECT_EQ(image.getFileType(), Image::Format::ETC);
    ASSERT_EQ(image.getPixelFormat(), PixelFormat::RGB888);
    // The base value 136 is the 4-bit 8 times 17. The brightness offset is added to all three
    // channels, which are then clamped: with -2 red becomes 134 while green and blue stay at 0.
    EXPECT_EQ(pixelAt(image, 0, 0, 3), Bytes({136 + 8, 8, 8}));
    // With rows of 3 pixels this one starts at byte 9. Rows left at the block width of 4 would put
    // it elsewhere.
    EXPECT_EQ(pixelAt(image, 0, 1, 3), Bytes({136 - 2, 0, 0}));
    EXPECT_EQ(pixelAt(image, 2, 0, 3), Bytes({2, 136 + 2, 2}));
    EXPECT_FALSE(image.initWithImageData(file.data(), file.size() - 1));
}

TEST(Image, unpacksPvrtc) {
    // 8 x 8 pixels, 4 bits each: four blocks, stored column by column, each all of one opaque colour.
    constexpr std::uint32_t RED = 0xFC00;
    constexpr std::uint32_t GREEN = 0x83E0;
    constexpr std::uint32_t BLUE = 0x801E;
    constexpr std::uint32_t WHITE = 0xFFFE;
    Bytes file;
    append(file, {52, 8, 8, 0, 0x19, 0, 4, 0, 0, 0, 0, 0x21525650, 1});
    // The first word of a block holds the blend for each pixel. Zero takes one of the block's two
    // colours unmixed, so only the blending between blocks is left to see.
    for (const std::uint32_t colour : {RED, GREEN, BLUE, WHITE})
        append(file, {0, colour | colour << 16});

    Image image;
    ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
    // The colours stand in the middle of the blocks and blend between them.
    EXPECT_EQ(pixelAt(image, 2, 2, 4), Bytes({255, 0, 0, 255}));
    EXPECT_EQ(pixelAt(image, 2, 6, 4), Bytes({0, 255, 0, 255}));
    EXPECT_EQ(pixelAt(image, 6, 2, 4), Bytes({0, 0, 255, 255}));
    EXPECT_EQ(pixelAt(image, 6, 6, 4), Bytes({255, 255, 255, 255}));
    // Row 4 is halfway between the middle of the red block at row 2 and the green one at row 6:
    // 255 / 2, cut to 127.
    EXPECT_EQ(pixelAt(image, 2, 4, 4), Bytes({127, 127, 0, 255}));
    EXPECT_FALSE(image.initWithImageData(file.data(), file.size() - 1));

    // 16 x 8 pixels, 2 bits each: between black and white, where every other pixel is the mean of those
    // around it.
    file.clear();
    append(file, {52, 8, 16, 0, 0x18, 0, 2, 0, 0, 0, 0, 0x21525650, 1});
    for (int block = 0; block < 4; ++block)
        append(file, {0xFFFFFFFC, 0xFFFF8001});
    ASSERT_TRUE(image.initWithImageData(file.data(), file.size()));
    EXPECT_EQ(pixelAt(image, 0, 0, 4), Bytes({0, 0, 0, 255}));
    // Three of the four neighbours are white and the one on the left is black: 3 * 255 / 4 = 191.
    // The neighbour above comes from the bottom row, since PVRTC wraps around at the edges.
    EXPECT_EQ(pixelAt(image, 1, 0, 4), Bytes({191, 191, 191, 255}));
    EXPECT_EQ(pixelAt(image, 2, 0, 4), Bytes({255, 255, 255, 255}));
}
