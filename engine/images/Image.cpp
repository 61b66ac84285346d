/*
 * Turns files, bytes in memory or plain pixels into a picture and writes pictures back to files.
 * Bytes packed as CCZ or gzip are inflated first, then the signature picks a decoder from
 * FILE_FORMATS. Each load fills a local Picture and moves it into the image as the last step that
 * matters, so a failed load does not touch the old one. The flag for PVR alpha is shared by all
 * images.
 */
#include "engine/images/Image.h"

#include "engine/base/Data.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/ZipUtils.h"
#include "engine/images/Decoders.h"
#include "engine/images/PixelFormat.h"
#include "engine/images/PixelFormatUtils.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <string_view>
#include <utility>

namespace engine {

using backend::PixelFormat;

namespace {

// The loader thread reads it.
std::atomic<bool> pvrImagesHavePremultipliedAlpha = false;

// Gives decodePvr the signature that the table needs, reading the shared flag at the moment of
// decoding.
bool decodePvrFile(FileBytes file, Picture& picture) {
    return decodePvr(file, pvrImagesHavePremultipliedAlpha, picture);
}

struct FileFormat {
    Image::Format format;
    std::size_t signatureOffset;
    std::string_view signature;
    bool (*decode)(FileBytes, Picture&);
};

// The length is passed because the signature contains a zero byte; without it the view would end
// there and hold just "MM".
constexpr std::string_view TIFF_BIG_ENDIAN("MM\0*", 4);
constexpr std::string_view TIFF_LITTLE_ENDIAN("II*\0", 4);

// A format may have several rows, one for each way its files can be marked. PVR files carry their
// mark at the start or, in the older layout, at byte 44.
constexpr FileFormat FILE_FORMATS[] = {
    {Image::Format::PNG, 0, "\x89PNG\r\n\x1A\n", decodePng},
    {Image::Format::JPG, 0, "\xFF\xD8", decodeJpeg},
    {Image::Format::TIFF, 0, TIFF_BIG_ENDIAN, decodeTiff},
    {Image::Format::TIFF, 0, TIFF_LITTLE_ENDIAN, decodeTiff},
    {Image::Format::WEBP, 8, "WEBP", decodeWebp},
    {Image::Format::PVR, 0, "PVR\3", decodePvrFile},
    {Image::Format::PVR, 44, "PVR!", decodePvrFile},
    {Image::Format::ETC, 0, "PKM 10", decodeEtc1},
};

const FileFormat* findFormat(FileBytes file) {
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    // The size is compared first because substr throws for an offset beyond the end. A text that
    // ends within the signature simply does not match.
    for (const FileFormat& candidate : FILE_FORMATS)
        if (text.size() >= candidate.signatureOffset &&
            text.substr(candidate.signatureOffset).starts_with(candidate.signature))
            return &candidate;
    return nullptr;
}

/// An empty image has no format.
backend::PixelFormatInfo formatInfo(PixelFormat format) {
    const auto& formats = backend::getPixelFormatInfoMap();
    const auto entry = formats.find(format);
    return entry == formats.end() ? backend::PixelFormatInfo{} : entry->second;
}

/// RGBA pixels as files hold them.
std::vector<unsigned char> withoutPremultipliedAlpha(const Picture& picture) {
    std::vector<unsigned char> pixels(picture.pixels.get(), picture.pixels.get() + picture.length);
    // Reverses Picture::premultiplyAlpha, rounding to the nearest value: 50 at alpha 100 gives
    // (12750 + 50) / 100 = 128. Pixels with alpha 0 are kept as they are, since there is nothing
    // to divide by, and the cap catches colours greater than their alpha.
    for (std::size_t i = 0; i < pixels.size(); i += 4) {
        const int alpha = pixels[i + 3];
        for (std::size_t channel = i; alpha && channel < i + 3; ++channel)
            pixels[channel] =
                static_cast<unsigned char>(std::min((pixels[channel] * 255 + alpha / 2) / alpha, 255));
    }
    return pixels;
}

// Frees a malloc block on whichever return leaves the function. A block that was never filled in
// stays null, which free accepts.
struct FreeBlock {
    unsigned char* block = nullptr;
    ~FreeBlock() { std::free(block); }
};

} // namespace

void Image::setPVRImagesHavePremultipliedAlpha(bool premultiplied) {
    pvrImagesHavePremultipliedAlpha = premultiplied;
}

bool Image::initWithImageFile(const std::string& path) {
    return initWithImageFileThreadSafe(FileUtils::getInstance()->fullPathForFilename(path));
}

bool Image::initWithImageFileThreadSafe(const std::string& fullPath) {
    const Data data = FileUtils::getInstance()->getDataFromFile(fullPath);
    if (data.isNull())
        return false;
    if (!initWithImageData(data.getBytes(), data.getSize())) {
        log("engine: Image: %s is damaged or of an unknown format", fullPath.c_str());
        return false;
    }
    _filePath = fullPath;
    return true;
}

bool Image::initWithImageData(const unsigned char* data, std::int64_t length) {
    if (!data || length <= 0)
        return false;
    FreeBlock unpacked;
    if (ZipUtils::isCCZBuffer(data, length))
        length = ZipUtils::inflateCCZBuffer(data, length, &unpacked.block);
    else if (ZipUtils::isGZipBuffer(data, length))
        length = ZipUtils::inflateMemory(data, length, &unpacked.block);
    // Checked again because inflating replaced the length; a negative one would become huge in the
    // cast below.
    if (length <= 0)
        return false;

    // The view owns nothing: it shows the caller's bytes or those of unpacked, which are freed on
    // return. Decoders must therefore put their result into the picture's own memory.
    const FileBytes file(unpacked.block ? unpacked.block : data, static_cast<std::size_t>(length));
    const FileFormat* format = findFormat(file);
    Picture picture;
    if (!format || !format->decode(file, picture))
        return false;
    // The move hands over the pixel block itself, so the addresses in mipmaps still point into it.
    _picture = std::move(picture);
    _fileType = format->format;
    return true;
}

bool Image::initWithRawData(const unsigned char* data, std::int64_t length, int width, int height, int,
                            bool premultiplied) {
    Picture picture;
    // allocate has to come before the comparison, as it works out picture.length: 2 x 2 pixels
    // need at least 16 bytes. Bytes beyond that are ignored.
    if (!data || !picture.allocate(width, height, PixelFormat::RGBA8888) || length < picture.length)
        return false;
    std::memcpy(picture.pixels.get(), data, static_cast<std::size_t>(picture.length));
    picture.premultipliedAlpha = premultiplied;
    _picture = std::move(picture);
    _fileType = Format::RAW_DATA;
    return true;
}

int Image::getBitPerPixel() const {
    return formatInfo(_picture.format).bpp;
}

bool Image::hasAlpha() const {
    return formatInfo(_picture.format).alpha;
}

bool Image::isCompressed() const {
    return formatInfo(_picture.format).compressed;
}

bool Image::saveToFile(const std::string& filename, bool isToRGB) {
    const std::string extension = FileUtils::getInstance()->getFileExtension(filename);
    const bool png = extension == ".png";
    if (!png && extension != ".jpg") {
        log("engine: Image: saveToFile no support file extension(only .png or .jpg) for file: %s",
            filename.c_str());
        return false;
    }
    const bool alpha = _picture.format == PixelFormat::RGBA8888;
    if (!alpha && _picture.format != PixelFormat::RGB888) {
        log("engine: Image: saveToFile is only support for RGB888 or RGBA8888 uncompressed data for now");
        return false;
    }

    const std::string path = FileUtils::getInstance()->getSuitableFOpen(filename);
    // The vector made by withoutPremultipliedAlpha is a temporary that lives until writePng has
    // returned. Keeping its data() in a variable for a later call would leave a dangling pointer.
    if (png && alpha && !isToRGB)
        return writePng(path,
                        hasPremultipliedAlpha() ? withoutPremultipliedAlpha(_picture).data() : getData(),
                        getWidth(), getHeight(), true);

    // Declared outside the branch because pixels may point into it until the file is written.
    FreeBlock converted;
    const unsigned char* pixels = getData();
    if (alpha) {
        std::int64_t length;
        // The conversion returns the format it produced, so anything but RGB888 counts as a
        // failure.
        if (backend::PixelFormatUtils::convertDataToFormat(getData(), getDataLen(), PixelFormat::RGBA8888,
                                                           PixelFormat::RGB888, &converted.block,
                                                           &length) != PixelFormat::RGB888)
            return false;
        pixels = converted.block;
    }
    return png ? writePng(path, pixels, getWidth(), getHeight(), false)
               : writeJpeg(path, pixels, getWidth(), getHeight());
}

} // namespace engine
