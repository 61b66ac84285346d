/*
 * Checks the conversion of pixel data between formats, byte for byte. One test runs a table of
 * single pixels, each repeated into a long buffer, and compares the whole result. The other covers
 * requests that convert nothing, where the input pointer itself comes back. Together they fix who
 * owns the result: a converted buffer is released with free, the input is not.
 */
#include "engine/images/PixelFormatUtils.h"

#include "engine/images/PixelFormat.h"

#include <cstdlib>
#include <vector>

#include <gtest/gtest.h>

using engine::backend::PixelFormat;
using engine::backend::PixelFormatUtils::convertDataToFormat;

using Bytes = std::vector<unsigned char>;

TEST(PixelFormatUtils, convertsPixels) {
    // The 16-bit formats are listed low byte first: 0x1F, 0xF8 is 0xF81F, with red and blue at 31
    // and green at 0. Widening fills the full range, so 31 becomes 255, and the 4-bit 8 becomes 8
    // * 17 = 136.
    const struct {
        PixelFormat from;
        Bytes pixel;
        PixelFormat to;
        Bytes expected;
    } cases[] = {
        {PixelFormat::RGB888, {1, 2, 3}, PixelFormat::RGBA8888, {1, 2, 3, 255}},
        {PixelFormat::BGRA8888, {1, 2, 3, 4}, PixelFormat::RGBA8888, {3, 2, 1, 4}},
        {PixelFormat::I8, {7}, PixelFormat::RGBA8888, {7, 7, 7, 255}},
        {PixelFormat::AI88, {7, 9}, PixelFormat::RGBA8888, {7, 7, 7, 9}},
        {PixelFormat::RGB565, {0x1F, 0xF8}, PixelFormat::RGBA8888, {255, 0, 255, 255}},
        {PixelFormat::RGBA4444, {0x0F, 0xF8}, PixelFormat::RGBA8888, {255, 136, 0, 255}},
        {PixelFormat::RGB5A1, {0x3E, 0xF8}, PixelFormat::RGBA8888, {255, 0, 255, 0}},
        {PixelFormat::RGBA8888, {255, 136, 0, 255}, PixelFormat::RGBA4444, {0x0F, 0xF8}},
        {PixelFormat::RGBA8888, {255, 0, 255, 0}, PixelFormat::RGB5A1, {0x3E, 0xF8}},
        {PixelFormat::RGBA8888, {1, 2, 3, 4}, PixelFormat::RGB888, {1, 2, 3}},
        {PixelFormat::RGBA8888, {1, 2, 3, 4}, PixelFormat::A8, {4}},
    };
    for (const auto& [from, pixel, to, expected] : cases) {
        // More pixels than are converted in one piece.
        Bytes source;
        Bytes target;
        // The pixel sizes range from 1 to 4 bytes, so the buffers differ in length from case to
        // case. A pixel lost or doubled where two pieces meet would shift everything after it.
        for (int i = 0; i < 1500; ++i) {
            source.insert(source.end(), pixel.begin(), pixel.end());
            target.insert(target.end(), expected.begin(), expected.end());
        }
        unsigned char* converted = nullptr;
        std::int64_t length = 0;
        // The return value is the format the data ends up in, so anything but the target means
        // that no conversion took place.
        ASSERT_EQ(convertDataToFormat(source.data(), source.size(), from, to, &converted, &length), to);
        EXPECT_EQ(Bytes(converted, converted + length), target)
            << static_cast<int>(from) << static_cast<int>(to);
        // A real conversion allocates its output, and the caller has to release it.
        std::free(converted);
    }
}

TEST(PixelFormatUtils, handsOutItsInputWhenThereIsNothingToConvert) {
    // Eight bytes are two RGBA pixels or one DXT1 block, so the length fits every case.
    const Bytes pixels(8);
    // Nothing is converted when the formats are equal, when the target is AUTO, or when the source
    // is compressed as DXT1. In each case the source format is returned, even if another was asked
    // for.
    for (const auto& [from, to] : {std::pair(PixelFormat::RGBA8888, PixelFormat::RGBA8888),
                                   std::pair(PixelFormat::RGBA8888, PixelFormat::AUTO),
                                   std::pair(PixelFormat::S3TC_DXT1, PixelFormat::RGBA8888)}) {
        unsigned char* converted = nullptr;
        std::int64_t length = 0;
        EXPECT_EQ(convertDataToFormat(pixels.data(), pixels.size(), from, to, &converted, &length), from);
        // No copy is made, so a caller has to compare the pointers before freeing the result.
        EXPECT_EQ(converted, pixels.data());
        EXPECT_EQ(length, 8);
    }
}
