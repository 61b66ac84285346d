/*
 * Converts packed pixels from one format to another by way of RGBA with a byte for each channel.
 * Each format is a small struct that knows its size in bytes and how to read and write one pixel;
 * templates turn these into loops over a run of pixels, and a table keeps the loops by format. A
 * new format thus needs its own two functions and a row in the table, not a converter for each
 * partner. convertDataToFormat looks up both ends and sends the data through a small buffer, piece
 * by piece, so the call through a pointer is paid once per piece and not per pixel.
 */
#include "engine/images/PixelFormatUtils.h"

#include "engine/base/Log.h"
#include "engine/images/PixelFormat.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <iterator>

namespace engine::backend::PixelFormatUtils {

namespace {

using Byte = unsigned char;

// Each format reads one pixel into red, green, blue and alpha, and writes one from them.

Byte luminance(const Byte* rgba) {
    // The weights sum up to 1000 and the 500 rounds to the nearest, so a grey pixel keeps its
    // value: 200, 200, 200 gives 200500 / 1000 = 200.
    return static_cast<Byte>((rgba[0] * 299 + rgba[1] * 587 + rgba[2] * 114 + 500) / 1000);
}

void set(Byte* rgba, Byte red, Byte green, Byte blue, Byte alpha) {
    rgba[0] = red;
    rgba[1] = green;
    rgba[2] = blue;
    rgba[3] = alpha;
}

struct Rgba8888 {
    static constexpr int BYTES = 4;
    static void read(const Byte* pixel, Byte* rgba) { std::memcpy(rgba, pixel, 4); }
    static void write(const Byte* rgba, Byte* pixel) { std::memcpy(pixel, rgba, 4); }
};

struct Bgra8888 {
    static constexpr int BYTES = 4;
    static void read(const Byte* pixel, Byte* rgba) { set(rgba, pixel[2], pixel[1], pixel[0], pixel[3]); }
    // Swapping red and blue undoes itself, so reading serves for writing too.
    static void write(const Byte* rgba, Byte* pixel) { read(rgba, pixel); }
};

struct Rgb888 {
    static constexpr int BYTES = 3;
    static void read(const Byte* pixel, Byte* rgba) { set(rgba, pixel[0], pixel[1], pixel[2], 255); }
    static void write(const Byte* rgba, Byte* pixel) { std::memcpy(pixel, rgba, 3); }
};

struct Alpha8 {
    static constexpr int BYTES = 1;
    // There is no colour to take, so the pixels come out black with their alpha.
    static void read(const Byte* pixel, Byte* rgba) { set(rgba, 0, 0, 0, *pixel); }
    static void write(const Byte* rgba, Byte* pixel) { *pixel = rgba[3]; }
};

struct Intensity8 {
    static constexpr int BYTES = 1;
    static void read(const Byte* pixel, Byte* rgba) { set(rgba, *pixel, *pixel, *pixel, 255); }
    static void write(const Byte* rgba, Byte* pixel) { *pixel = luminance(rgba); }
};

struct IntensityAlpha88 {
    static constexpr int BYTES = 2;
    static void read(const Byte* pixel, Byte* rgba) { set(rgba, pixel[0], pixel[0], pixel[0], pixel[1]); }
    static void write(const Byte* rgba, Byte* pixel) {
        pixel[0] = luminance(rgba);
        pixel[1] = rgba[3];
    }
};

/// Channels of some bits each in one 16-bit word, red the highest.
template <int RED, int GREEN, int BLUE, int ALPHA>
struct Packed16 {
    static constexpr int BYTES = 2;
    static constexpr int BITS[] = {RED, GREEN, BLUE, ALPHA};

    // The word is copied out because the pixels may lie at an odd address. The shift starts above
    // the highest bit and falls by each channel's width: for 5, 6, 5, 0 it is 11, 5, 0, 0.
    static void read(const Byte* pixel, Byte* rgba) {
        unsigned short word;
        std::memcpy(&word, pixel, sizeof word);
        int shift = 16;
        for (int channel = 0; channel < 4; ++channel) {
            const int largest = (1 << BITS[channel]) - 1;
            shift -= BITS[channel];
            // Scales the channel's largest value to 255; 16 of 5 bits becomes 16 * 255 / 31 = 131.
            // A channel without bits has 0 as its largest value, which must not be divided by, and
            // reads as 255, so RGB565 is opaque.
            rgba[channel] = largest ? static_cast<Byte>((word >> shift & largest) * 255 / largest) : 255;
        }
    }

    // Keeps the highest bits of each byte and drops the rest without rounding. For RGB565, 255,
    // 128, 0 becomes 31, 32, 0 and the word 0xFC00; an alpha of no bits is shifted out entirely. A
    // word that was read and is written again stays the same, as 131 >> 3 is 16 again.
    static void write(const Byte* rgba, Byte* pixel) {
        unsigned short word = 0;
        for (int channel = 0; channel < 4; ++channel)
            word = static_cast<unsigned short>(word << BITS[channel] | rgba[channel] >> (8 - BITS[channel]));
        std::memcpy(pixel, &word, sizeof word);
    }
};

template <class Format>
void readAll(const Byte* pixels, Byte* rgba, std::int64_t count) {
    for (; count > 0; --count, pixels += Format::BYTES, rgba += 4)
        Format::read(pixels, rgba);
}

template <class Format>
void writeAll(const Byte* rgba, Byte* pixels, std::int64_t count) {
    for (; count > 0; --count, rgba += 4, pixels += Format::BYTES)
        Format::write(rgba, pixels);
}

struct Codec {
    PixelFormat format;
    int bytesPerPixel;
    void (*read)(const Byte* pixels, Byte* rgba, std::int64_t count);
    void (*write)(const Byte* rgba, Byte* pixels, std::int64_t count);
};

template <class Format>
constexpr Codec codec(PixelFormat format) {
    return {format, Format::BYTES, readAll<Format>, writeAll<Format>};
}

// A format without a row here, such as the compressed ones, can be neither source nor target.
constexpr Codec CODECS[] = {
    codec<Rgba8888>(PixelFormat::RGBA8888),
    codec<Bgra8888>(PixelFormat::BGRA8888),
    codec<Rgb888>(PixelFormat::RGB888),
    codec<Alpha8>(PixelFormat::A8),
    codec<Intensity8>(PixelFormat::I8),
    codec<IntensityAlpha88>(PixelFormat::AI88),
    codec<Packed16<5, 6, 5, 0>>(PixelFormat::RGB565),
    codec<Packed16<4, 4, 4, 4>>(PixelFormat::RGBA4444),
    codec<Packed16<5, 5, 5, 1>>(PixelFormat::RGB5A1),
};

const Codec* findCodec(PixelFormat format) {
    const Codec* found = std::find_if(std::begin(CODECS), std::end(CODECS), [format](const Codec& candidate) {
        return candidate.format == format;
    });
    return found == std::end(CODECS) ? nullptr : found;
}

} // namespace

// Both results are set to the input first, so each early return hands out the source data with the
// source format. A caller must compare the pointers before it frees the result, or it may free its
// own input.
PixelFormat convertDataToFormat(const Byte* data, std::int64_t length, PixelFormat sourceFormat,
                                PixelFormat targetFormat, Byte** outData, std::int64_t* outLength) {
    *outData = const_cast<Byte*>(data);
    *outLength = length;
    if (sourceFormat == targetFormat || targetFormat == PixelFormat::AUTO)
        return sourceFormat;

    const Codec* source = findCodec(sourceFormat);
    const Codec* target = findCodec(targetFormat);
    if (!source || !target) {
        log("unsupported conversion from format %d to format %d", static_cast<int>(sourceFormat),
            static_cast<int>(targetFormat));
        return sourceFormat;
    }

    // Bytes of an unfinished last pixel are dropped: 10 bytes of RGB888 make 3 pixels, which take
    // 12 bytes as RGBA8888.
    const std::int64_t count = length / source->bytesPerPixel;
    auto* converted =
        static_cast<Byte*>(std::malloc(static_cast<std::size_t>(count * target->bytesPerPixel)));
    if (!converted) {
        log("no memory to convert %lld pixels", static_cast<long long>(count));
        return sourceFormat;
    }
    // In pieces that stay in the processor's cache.
    constexpr std::int64_t PIECE = 1024;
    Byte rgba[4 * PIECE];
    for (std::int64_t done = 0; done < count; done += PIECE) {
        // The last piece may be shorter: 2500 pixels go as 1024, 1024 and 452.
        const std::int64_t piece = std::min(PIECE, count - done);
        source->read(data + done * source->bytesPerPixel, rgba, piece);
        target->write(rgba, converted + done * target->bytesPerPixel, piece);
    }
    *outData = converted;
    *outLength = count * target->bytesPerPixel;
    return targetFormat;
}

} // namespace engine::backend::PixelFormatUtils
