/*
 * Turns a PNG in memory into RGB or RGBA pixels of a byte per channel, and writes such pixels to a
 * PNG file. For reading, decodePng creates and destroys the library's structures, readPixels makes
 * the calls that may fail by a jump, and readBytes serves the library from the span of bytes still
 * unread. Writing uses the library's simple interface.
 */
#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"

#include <algorithm>
#include <csetjmp>

#include <png.h>

namespace engine {

using backend::PixelFormat;

namespace {

// png_error does not return, so the copy runs with enough bytes left. The span is cut in place,
// which is how the next call knows where to go on.
void readBytes(png_structp codec, png_bytep bytes, std::size_t count) {
    FileBytes& rest = *static_cast<FileBytes*>(png_get_io_ptr(codec));
    if (count > rest.size())
        png_error(codec, "the file ends too early");
    std::copy_n(rest.begin(), count, bytes);
    rest = rest.subspan(count);
}

// An error leaves it by a jump: nothing with a destructor may live here.
bool readPixels(png_structp codec, png_infop info, Picture& picture) {
    // A failing library call comes back here with a value other than 0; decodePng then frees the
    // structures.
    if (setjmp(png_jmpbuf(codec)))
        return false;
    png_read_info(codec, info);
    // Palettes, grey, transparent colours and 16-bit samples all end as 3 or 4 channels of 8 bits.
    // These requests must stand between png_read_info and png_read_update_info, after which the
    // channels and row bytes describe the converted pixels.
    png_set_expand(codec);
    png_set_strip_16(codec);
    png_set_gray_to_rgb(codec);
    const int passes = png_set_interlace_handling(codec);
    png_read_update_info(codec, info);

    const bool alpha = png_get_channels(codec, info) == 4;
    if (!picture.allocate(png_get_image_width(codec, info), png_get_image_height(codec, info),
                          alpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888))
        return false;
    // An interlaced image takes several passes over the same rows, each adding pixels to those
    // already there.
    for (int pass = 0; pass < passes; ++pass)
        for (int row = 0; row < picture.height; ++row)
            png_read_row(codec, picture.pixels.get() + row * png_get_rowbytes(codec, info), nullptr);
    if (alpha)
        picture.premultiplyAlpha();
    return true;
}

} // namespace

// The library's simple interface would convert the samples by their gamma, and take those of 16 bits as
// linear.
bool decodePng(FileBytes file, Picture& picture) {
    png_structp codec = png_create_read_struct(
        PNG_LIBPNG_VER_STRING, nullptr, [](png_structp failed, png_const_charp) { png_longjmp(failed, 1); },
        [](png_structp, png_const_charp) {});
    png_infop info = png_create_info_struct(codec);
    png_set_read_fn(codec, &file, readBytes);
    // Creating the info structure may fail, and readPixels needs it.
    const bool decoded = info && readPixels(codec, info, picture);
    png_destroy_read_struct(&codec, &info, nullptr);
    return decoded;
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
