/*
 * Reads PVR files of version 2 and version 3, with their mipmaps, into a picture. decodePvr
 * chooses by the first word of the file. decodeV2 and decodeV3 each copy out their header, note
 * whether alpha is premultiplied and look their format code up in one shared table. Both then pass
 * the bytes after the header to readLevels, which allocates the picture and fills it level by
 * level, copying plain pixels and unpacking PVRTC to RGBA.
 */
#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"
#include "engine/images/Pvrtc.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <iterator>

namespace engine {

namespace {

using backend::PixelFormat;

/// Uncompressed formats of version 3 name their channels and the bits of each.
constexpr std::uint64_t channels(const char (&names)[5], const char (&bits)[5]) {
    // Names fill the low 32 bits and sizes the high ones, the first channel lowest: "rgb" with 5,
    // 6, 5 gives 0x0005060500626772. The sizes in the table are octal escapes, so \10 means 8
    // bits.
    std::uint64_t code = 0;
    for (int i = 0; i < 4; ++i)
        code |= static_cast<std::uint64_t>(names[i]) << (8 * i) | static_cast<std::uint64_t>(bits[i])
                                                                      << (8 * i + 32);
    return code;
}

// Version 2 codes are compared with a single byte of the flags, so this one matches no file.
constexpr unsigned NO_CODE = ~0u;

struct Layout {
    unsigned version2Code;
    std::uint64_t version3Code;
    PixelFormat format;
    /// Of compressed pixels, which are unpacked into the format; else 0.
    int pvrtcBits = 0;
};

// Version 3 has two codes for each PVRTC size where version 2 has one, hence the additional rows
// with NO_CODE.
constexpr Layout LAYOUTS[] = {
    {0x10, channels("rgba", "\4\4\4\4"), PixelFormat::RGBA4444},
    {0x11, channels("rgba", "\5\5\5\1"), PixelFormat::RGB5A1},
    {0x12, channels("rgba", "\10\10\10\10"), PixelFormat::RGBA8888},
    {0x13, channels("rgb\0", "\5\6\5\0"), PixelFormat::RGB565},
    {0x15, channels("rgb\0", "\10\10\10\0"), PixelFormat::RGB888},
    {0x16, channels("l\0\0\0", "\10\0\0\0"), PixelFormat::I8},
    {0x17, channels("la\0\0", "\10\10\0\0"), PixelFormat::AI88},
    {0x18, 0, PixelFormat::RGBA8888, 2},
    {NO_CODE, 1, PixelFormat::RGBA8888, 2},
    {0x19, 2, PixelFormat::RGBA8888, 4},
    {NO_CODE, 3, PixelFormat::RGBA8888, 4},
    {0x1A, channels("bgra", "\10\10\10\10"), PixelFormat::BGRA8888},
    {0x1B, channels("a\0\0\0", "\10\0\0\0"), PixelFormat::A8},
};

struct HeaderV2 {
    std::uint32_t headerLength, height, width, extraLevels, flags, dataLength, bitsPerPixel, masks[4], tag,
        surfaces;
};
constexpr std::uint32_t TAG_V2 = 0x21525650;

struct HeaderV3 {
    std::uint32_t version, flags, formatLow, formatHigh, colourSpace, channelType, height, width, depth,
        surfaces, faces, levels, metadataLength;
};
constexpr std::uint32_t VERSION_3 = 0x03525650;
constexpr std::uint32_t PREMULTIPLIED_V3 = 2;

// The headers are copied straight from the file, so their fields must have no gaps. Their equal
// size also lets the one length check in decodePvr serve both versions.
static_assert(sizeof(HeaderV2) == 52 && sizeof(HeaderV3) == 52);

bool readLevels(FileBytes data, const Layout* layout, std::uint32_t width, std::uint32_t height,
                std::int64_t levels, Picture& picture) {
    // No layout takes less than two bits for a pixel.
    const bool complete = std::uint64_t{width} * height / 4 <= data.size();
    // The length is compared before the picture is allocated, so a header that claims huge sides
    // with little data costs no memory. The product is taken in 64 bits, since two 32-bit sides
    // could overflow.
    if (!complete || layout == std::end(LAYOUTS) || !picture.allocate(width, height, layout->format, levels))
        return false;
    // The order of PVRTC blocks is made from the bits of their column and row, which needs sides
    // that are powers of two.
    if (layout->pvrtcBits && !(std::has_single_bit(static_cast<unsigned>(picture.width)) &&
                               std::has_single_bit(static_cast<unsigned>(picture.height))))
        return false;

    // Levels follow each other from the largest down, and a side stops at 1: 8 x 2, 4 x 1, 2 x 1,
    // 1 x 1.
    for (std::size_t i = 0; i < picture.mipmaps.size(); ++i) {
        const _MipmapInfo& level = picture.mipmaps[i];
        const int levelWidth = std::max(picture.width >> i, 1);
        const int levelHeight = std::max(picture.height >> i, 1);
        // The length in the file differs from that of the level once unpacked: a 4 x 4 level at 4
        // bits takes 32 bytes here and 64 as RGBA.
        const std::size_t length = layout->pvrtcBits ? pvrtcLength(levelWidth, levelHeight, layout->pvrtcBits)
                                                     : static_cast<std::size_t>(level.length);
        if (data.size() < length)
            return false;
        if (layout->pvrtcBits)
            decodePvrtc(data.data(), levelWidth, levelHeight, layout->pvrtcBits, level.address);
        else
            std::memcpy(level.address, data.data(), length);
        data = data.subspan(length);
    }
    return true;
}

bool decodeV2(FileBytes file, bool premultiplied, Picture& picture) {
    HeaderV2 header;
    std::memcpy(&header, file.data(), sizeof header);
    if (header.tag != TAG_V2)
        return false;
    // Whether alpha is premultiplied comes from the caller here, while decodeV3 takes it from the
    // header.
    picture.premultipliedAlpha = premultiplied;
    const Layout* layout = std::find_if(std::begin(LAYOUTS), std::end(LAYOUTS), [&](const Layout& candidate) {
        return candidate.version2Code == (header.flags & 0xFF);
    });
    // The header does not count the largest level. The sum is made in 64 bits so that the highest
    // count cannot wrap to 0.
    return readLevels(file.subspan(sizeof header), layout, header.width, header.height,
                      std::int64_t{header.extraLevels} + 1, picture);
}

bool decodeV3(FileBytes file, Picture& picture) {
    HeaderV3 header;
    std::memcpy(&header, file.data(), sizeof header);
    file = file.subspan(sizeof header);
    // Must come before the metadata is skipped, as a subspan may not start beyond the end.
    if (file.size() < header.metadataLength)
        return false;
    picture.premultipliedAlpha = header.flags & PREMULTIPLIED_V3;
    const std::uint64_t code = std::uint64_t{header.formatHigh} << 32 | header.formatLow;
    const Layout* layout =
        std::find_if(std::begin(LAYOUTS), std::end(LAYOUTS),
                     [code](const Layout& candidate) { return candidate.version3Code == code; });
    return readLevels(file.subspan(header.metadataLength), layout, header.width, header.height, header.levels,
                      picture);
}

} // namespace

// Needs a whole header before either reader may copy it. Any first word other than that of version
// 3 goes to decodeV2, which checks its own tag further on.
bool decodePvr(FileBytes file, bool version2Premultiplied, Picture& picture) {
    if (file.size() < sizeof(HeaderV2))
        return false;
    std::uint32_t version;
    std::memcpy(&version, file.data(), sizeof version);
    return version == VERSION_3 ? decodeV3(file, picture) : decodeV2(file, version2Premultiplied, picture);
}

} // namespace engine
