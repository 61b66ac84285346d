#pragma once

#include "engine/base/Ref.h"
#include "engine/images/Picture.h"

#include <cstdint>
#include <string>

namespace engine {

/// A picture in memory, read from a file, from a file's bytes or from plain pixels.
class Image : public Ref {
public:
    /// The file formats. JPG and PNG can be written too.
    enum class Format { JPG, PNG, TIFF, WEBP, PVR, ETC, RAW_DATA, UNKNOWN };

    /// Whether PVR files of version 2 hold premultiplied alpha, which they do not tell.
    static void setPVRImagesHavePremultipliedAlpha(bool premultiplied);

    Image() = default;

    /// The format is found from the bytes, whatever the file is called. False leaves the image as it was.
    bool initWithImageFile(const std::string& path);
    /// The same for a full path, from any thread.
    bool initWithImageFileThreadSafe(const std::string& fullPath);
    bool initWithImageData(const unsigned char* data, std::int64_t length);
    /// Copies width x height RGBA pixels.
    bool initWithRawData(const unsigned char* data, std::int64_t length, int width, int height,
                         int bitsPerComponent, bool premultiplied = false);

    unsigned char* getData() const { return _picture.pixels.get(); }
    std::int64_t getDataLen() const { return _picture.length; }
    int getWidth() const { return _picture.width; }
    int getHeight() const { return _picture.height; }
    backend::PixelFormat getPixelFormat() const { return _picture.format; }
    bool hasPremultipliedAlpha() const { return _picture.premultipliedAlpha; }
    Format getFileType() const { return _fileType; }
    const std::string& getFilePath() const { return _filePath; }

    int getBitPerPixel() const;
    bool hasAlpha() const;
    bool isCompressed() const;

    /// The levels of detail, the full size first.
    int getNumberOfMipmaps() const { return static_cast<int>(_picture.mipmaps.size()); }
    _MipmapInfo* getMipmaps() { return _picture.mipmaps.data(); }

    /// Writes a ".png", without alpha when asked for RGB only, or a ".jpg".
    bool saveToFile(const std::string& filename, bool isToRGB = true);

private:
    Picture _picture;
    Format _fileType = Format::UNKNOWN;
    std::string _filePath;
};

} // namespace engine
