#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"

#include <png.h>

namespace engine {

using backend::PixelFormat;

bool decodePng(FileBytes file, Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size()))
        return false;

    const bool alpha = image.format & PNG_FORMAT_FLAG_ALPHA;
    image.format = alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    if (!picture.allocate(image.width, image.height, alpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888)) {
        png_image_free(&image);
        return false;
    }
    if (!png_image_finish_read(&image, nullptr, picture.pixels.get(), 0, nullptr))
        return false;
    if (alpha)
        picture.premultiplyAlpha();
    return true;
}

bool writePng(const std::string& path, const unsigned char* pixels, int width, int height, bool alpha) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    return png_image_write_to_file(&image, path.c_str(), 0, pixels, 0, nullptr);
}

} // namespace engine
