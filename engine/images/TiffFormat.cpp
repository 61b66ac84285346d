/*
 * Decodes a TIFF in memory to premultiplied RGBA. The library expects a file, so a Reader keeps a
 * position in the bytes and answers its calls to read, seek, ask the size and map; writing and
 * closing do nothing. decodeTiff opens the image on it, allocates the picture from the width and
 * height tags, and has the library convert the pixels straight into the picture.
 */
#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"

#include <algorithm>
#include <cstring>
#include <memory>

#include <tiffio.h>

namespace engine {

namespace {

/// The library reads through functions like those of a file.
struct Reader {
    FileBytes file;
    std::size_t position = 0;

    static Reader& of(thandle_t handle) { return *static_cast<Reader*>(handle); }

    static tmsize_t read(thandle_t handle, void* target, tmsize_t size) {
        Reader& reader = of(handle);
        // seek accepts positions beyond the end, so they are caught here, before the subtraction
        // could wrap. A read across the end returns the bytes that are left.
        if (size < 0 || reader.position > reader.file.size())
            return 0;
        const std::size_t count = std::min<std::size_t>(size, reader.file.size() - reader.position);
        std::memcpy(target, reader.file.data() + reader.position, count);
        reader.position += count;
        return static_cast<tmsize_t>(count);
    }

    static toff_t seek(thandle_t handle, toff_t offset, int from) {
        Reader& reader = of(handle);
        // The offset is unsigned, so a step backwards arrives as a huge number; the sum wraps
        // round to the right place.
        const toff_t base = from == SEEK_CUR ? reader.position : from == SEEK_END ? reader.file.size() : 0;
        return reader.position = base + offset;
    }

    static toff_t size(thandle_t handle) { return of(handle).file.size(); }

    // Returning 1 lets the library use the bytes directly, so they must stay in place until the
    // TIFF is closed.
    static int map(thandle_t handle, void** base, toff_t* size) {
        *base = const_cast<unsigned char*>(of(handle).file.data());
        *size = of(handle).file.size();
        return 1;
    }
};

// A result other than 0 says that the message is dealt with, which keeps it from the library's
// global handlers.
int stayQuiet(TIFF*, void*, const char*, const char*, va_list) {
    return 1;
}

struct Close {
    void operator()(TIFF* tiff) const { TIFFClose(tiff); }
    void operator()(TIFFOpenOptions* options) const { TIFFOpenOptionsFree(options); }
};

} // namespace

bool decodeTiff(FileBytes file, Picture& picture) {
    const std::unique_ptr<TIFFOpenOptions, Close> options(TIFFOpenOptionsAlloc());
    if (!options)
        return false;
    TIFFOpenOptionsSetErrorHandlerExtR(options.get(), stayQuiet, nullptr);
    TIFFOpenOptionsSetWarningHandlerExtR(options.get(), stayQuiet, nullptr);
    // Caps one allocation at a square of the largest side with 4 bytes per pixel, so that damaged
    // sizes fail instead of exhausting memory.
    TIFFOpenOptionsSetMaxSingleMemAlloc(options.get(), Picture::MAX_SIDE * Picture::MAX_SIDE * 4);

    // Declared before the TIFF and so destroyed after it, since the library holds its address
    // until closing.
    Reader reader{file};
    const std::unique_ptr<TIFF, Close> tiff(TIFFClientOpenExt(
        "", "r", &reader, Reader::read, [](thandle_t, void*, tmsize_t) { return tmsize_t{0}; }, Reader::seek,
        [](thandle_t) { return 0; }, Reader::size, Reader::map, [](thandle_t, void*, toff_t) {},
        options.get()));
    std::uint32_t width = 0;
    std::uint32_t height = 0;
    if (!tiff || !TIFFGetField(tiff.get(), TIFFTAG_IMAGEWIDTH, &width) ||
        !TIFFGetField(tiff.get(), TIFFTAG_IMAGELENGTH, &height) ||
        !picture.allocate(width, height, backend::PixelFormat::RGBA8888))
        return false;
    // The library hands out premultiplied pixels whose first byte is red.
    picture.premultipliedAlpha = true;
    // Asks for the top row first, as the plain call would start at the bottom. The last argument
    // stops at the first error, which makes the result false.
    return TIFFReadRGBAImageOriented(tiff.get(), width, height,
                                     reinterpret_cast<std::uint32_t*>(picture.pixels.get()),
                                     ORIENTATION_TOPLEFT, 1);
}

} // namespace engine
