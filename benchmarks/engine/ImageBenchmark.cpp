// Decodes a picture of 2,000 x 2,000 pixels of each library's format, through the engine and through the
// library alone. The engine may take 1.2 times as long.

#include "engine/images/Image.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include <benchmark/benchmark.h>
#include <jpeglib.h>
#include <png.h>
#include <tiffio.h>
#include <webp/decode.h>
#include <webp/encode.h>

using namespace engine;

namespace {

using Bytes = std::vector<unsigned char>;

// The JPEG and TIFF decoders size their buffers by this and not by the file's header, so the
// pictures must keep to it.
constexpr int SIDE = 2000;

/// Gradients with some noise, with an alpha that varies.
Bytes makePixels() {
    Bytes pixels;
    pixels.reserve(4 * SIDE * SIDE);
    unsigned noise = 1;
    for (int y = 0; y < SIDE; ++y) {
        for (int x = 0; x < SIDE; ++x) {
            // Unsigned overflow wraps, and the top three bits add 0 to 7 to the red. The fixed
            // seed gives every format the same picture. At x = 800, y = 400 the pixel is 100 plus
            // noise, 50, 75 and 178; alpha runs from 128 to 252 and so is never fully opaque.
            noise = noise * 1664525 + 1013904223;
            for (const int value : {x / 8 + static_cast<int>(noise >> 29), y / 8, (x + y) / 16, 128 + x / 16})
                pixels.push_back(static_cast<unsigned char>(value));
        }
    }
    return pixels;
}

std::string temporaryPath(const char* extension) {
    return (std::filesystem::temp_directory_path() / "image-benchmark").string() + extension;
}

Bytes readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(file), {});
}

// Has the engine write the picture to a temporary file, whose bytes are read back before it is
// removed.
Bytes save(const char* extension) {
    const Bytes pixels = makePixels();
    const std::string path = temporaryPath(extension);
    Image image;
    image.initWithRawData(pixels.data(), static_cast<std::int64_t>(pixels.size()), SIDE, SIDE, 8);
    image.saveToFile(path, false);
    const Bytes file = readFile(path);
    std::remove(path.c_str());
    return file;
}

/// Stays on the disk: the library alone reads it from there.
Bytes makeTiff() {
    const std::string path = temporaryPath(".tiff");
    TIFF* tiff = TIFFOpen(path.c_str(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, SIDE);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, SIDE);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 4);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_ADOBE_DEFLATE);
    // Four samples are one more than RGB has, so the fourth must be declared: as an alpha that the
    // colors have not been multiplied by. The tag takes a count and a pointer to that many values.
    const std::uint16_t alpha = EXTRASAMPLE_UNASSALPHA;
    TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, 1, &alpha);
    Bytes pixels = makePixels();
    for (unsigned row = 0; row < SIDE; ++row)
        TIFFWriteScanline(tiff, &pixels[std::size_t{4} * SIDE * row], row, 0);
    // Closing writes out what is still buffered and the directory, so the file can be read only
    // after it.
    TIFFClose(tiff);
    return readFile(path);
}

Bytes makeWebp() {
    const Bytes pixels = makePixels();
    std::uint8_t* encoded = nullptr;
    // Lossy, at quality 80. The stride is in bytes, four to a pixel. The library allocates the
    // output, which WebPFree() must release once it is copied.
    const std::size_t length = WebPEncodeRGBA(pixels.data(), SIDE, SIDE, 4 * SIDE, 80, &encoded);
    const Bytes file(encoded, encoded + length);
    WebPFree(encoded);
    return file;
}

void decodeWithEngine(const Bytes& file) {
    Image image;
    // Aborts, as the library decoders do, or a decoding that fails early would pass for a fast
    // one.
    if (!image.initWithImageData(file.data(), static_cast<std::int64_t>(file.size())))
        std::abort();
    benchmark::DoNotOptimize(image.getData());
}

void decodePng(const Bytes& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_memory(&image, file.data(), file.size());
    // Reading the header has filled in the file's own format; this asks for RGBA instead. It must
    // come before PNG_IMAGE_SIZE, which counts the channels of the format set here.
    image.format = PNG_FORMAT_RGBA;
    void* pixels = std::malloc(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, pixels, 0, nullptr))
        std::abort();
    std::free(pixels);
}

void decodeJpeg(const Bytes& file) {
    jpeg_decompress_struct codec;
    jpeg_error_mgr error;
    // The error handler must be in place before the decompressor is created. The standard one ends
    // the process on a fatal error, hence no checks below.
    codec.err = jpeg_std_error(&error);
    jpeg_create_decompress(&codec);
    jpeg_mem_src(&codec, file.data(), file.size());
    jpeg_read_header(&codec, TRUE);
    jpeg_start_decompress(&codec);
    // JPEG has no alpha, so three bytes a pixel do: 12,000,000 in all.
    auto* pixels = static_cast<unsigned char*>(std::malloc(std::size_t{3} * SIDE * SIDE));
    // jpeg_read_scanlines() advances output_scanline, which both ends the loop and places the row:
    // row 10 starts at byte 60,000.
    while (codec.output_scanline < codec.output_height) {
        JSAMPROW row = pixels + std::size_t{3} * SIDE * codec.output_scanline;
        jpeg_read_scanlines(&codec, &row, 1);
    }
    jpeg_finish_decompress(&codec);
    jpeg_destroy_decompress(&codec);
    std::free(pixels);
}

// Ignores the bytes and opens the file that makeTiff() has left, so the time includes reading it
// from the disk.
void decodeTiff(const Bytes&) {
    TIFF* tiff = TIFFOpen(temporaryPath(".tiff").c_str(), "r");
    auto* pixels = static_cast<std::uint32_t*>(std::malloc(std::size_t{4} * SIDE * SIDE));
    // The orientation is given because the library's plain call would put the bottom row first.
    if (!TIFFReadRGBAImageOriented(tiff, SIDE, SIDE, pixels, ORIENTATION_TOPLEFT, 1))
        std::abort();
    std::free(pixels);
    TIFFClose(tiff);
}

void decodeWebp(const Bytes& file) {
    int width;
    int height;
    std::uint8_t* pixels = WebPDecodeRGBA(file.data(), file.size(), &width, &height);
    if (!pixels)
        std::abort();
    WebPFree(pixels);
}

void decode(benchmark::State& state, const Bytes& file, void (*decoder)(const Bytes&)) {
    for (auto _ : state)
        decoder(file);
}

} // namespace

int main(int argc, char** argv) {
    const struct {
        std::string name;
        Bytes file;
        void (*decodeWithLibrary)(const Bytes&);
    } formats[] = {
        {"PNG", save(".png"), decodePng},
        {"JPEG", save(".jpg"), decodeJpeg},
        {"TIFF", makeTiff(), decodeTiff},
        {"WebP", makeWebp(), decodeWebp},
    };
    for (const auto& format : formats) {
        // Registers the two ways side by side, as "PNG/library" and "PNG/engine", so that their
        // times can be compared line by line.
        for (const auto& [way, decoder] :
             {std::pair("/library", format.decodeWithLibrary), std::pair("/engine", &decodeWithEngine)})
            benchmark::RegisterBenchmark((format.name + way).c_str(), decode, format.file, decoder)
                ->Unit(benchmark::kMillisecond);
    }
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    // Only now, since decodeTiff() opens the file in every iteration.
    std::remove(temporaryPath(".tiff").c_str());
}
