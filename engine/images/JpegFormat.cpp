/*
 * Reads JPEG files into RGB888 pictures and writes RGB pixels to JPEG files with libjpeg. An error
 * inside the library jumps back to the setjmp in readPixels or writePixels, which then returns
 * false. decodeJpeg and writeJpeg hold the codec and the file and release them afterwards, on the
 * same path for success and failure.
 */
#include "engine/images/Decoders.h"
#include "engine/images/Picture.h"
#include "engine/images/PixelFormat.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

namespace engine {

namespace {

/// The library reports errors through a function that must not return.
struct ErrorExit {
    // Must stay the first member: the error handler receives a pointer to it and casts that to the
    // whole ErrorExit.
    jpeg_error_mgr manager;
    std::jmp_buf target;

    ErrorExit() {
        jpeg_std_error(&manager);
        manager.error_exit = [](j_common_ptr codec) {
            std::longjmp(reinterpret_cast<ErrorExit*>(codec->err)->target, 1);
        };
        // A warning, below 0, means damaged data that the library would fill in with guesses.
        manager.emit_message = [](j_common_ptr codec, int level) {
            if (level < 0)
                codec->err->error_exit(codec);
        };
    }
};

/// Inks are taken as filters of white light. With an Adobe marker 255 stands for none of an ink, otherwise 0.
void convertInks(const JSAMPLE* cmyk, JSAMPLE* rgb, JDIMENSION width, bool inverted) {
    const auto light = [inverted](int ink) { return inverted ? ink : MAXJSAMPLE - ink; };
    // The light that an ink lets through is dimmed by that of black: 200 and 128 give 200 * 128 /
    // 255 = 100.
    for (; width > 0; --width, cmyk += 4, rgb += 3)
        for (int channel = 0; channel < 3; ++channel)
            rgb[channel] = static_cast<JSAMPLE>(light(cmyk[channel]) * light(cmyk[3]) / MAXJSAMPLE);
}

// Nothing with a destructor may live in the two functions that an error leaves by a jump.

bool readPixels(jpeg_decompress_struct& codec, ErrorExit& error, FileBytes file, Picture& picture) {
    // setjmp gives 0 at first and 1 when an error jumps back here. It stands before the first
    // library call because even that one may fail.
    if (setjmp(error.target))
        return false;
    jpeg_create_decompress(&codec);
    jpeg_mem_src(&codec, file.data(), file.size());
    jpeg_read_header(&codec, TRUE);
    // libjpeg does not convert CMYK to RGB itself, so files with four components are read as inks
    // and converted row by row.
    const bool isCmyk = codec.num_components == 4;
    codec.out_color_space = isCmyk ? JCS_CMYK : JCS_RGB;
    // The header has given the size, so one that cannot be used is refused before decompression
    // starts.
    if (!picture.allocate(codec.image_width, codec.image_height, backend::PixelFormat::RGB888))
        return false;
    jpeg_start_decompress(&codec);
    // Room for one row of inks, taken from the codec's own pool. It goes away with the codec, even
    // after a jump that would skip a destructor.
    JSAMPARRAY inks = codec.mem->alloc_sarray(reinterpret_cast<j_common_ptr>(&codec), JPOOL_IMAGE,
                                              4 * codec.output_width, 1);
    while (codec.output_scanline < codec.output_height) {
        // Found before the read, because jpeg_read_scanlines advances output_scanline.
        JSAMPROW row = picture.pixels.get() + std::size_t{3} * codec.output_width * codec.output_scanline;
        jpeg_read_scanlines(&codec, isCmyk ? inks : &row, 1);
        if (isCmyk)
            convertInks(*inks, row, codec.output_width, codec.saw_Adobe_marker);
    }
    jpeg_finish_decompress(&codec);
    return true;
}

bool writePixels(jpeg_compress_struct& codec, ErrorExit& error, std::FILE* file, const unsigned char* pixels,
                 int width, int height) {
    if (setjmp(error.target))
        return false;
    jpeg_create_compress(&codec);
    jpeg_stdio_dest(&codec, file);
    codec.image_width = static_cast<JDIMENSION>(width);
    codec.image_height = static_cast<JDIMENSION>(height);
    codec.input_components = 3;
    codec.in_color_space = JCS_RGB;
    // Needs in_color_space to be set already, and must precede jpeg_set_quality, whose tables it
    // would overwrite.
    jpeg_set_defaults(&codec);
    jpeg_set_quality(&codec, 90, TRUE);
    jpeg_start_compress(&codec, TRUE);
    while (codec.next_scanline < codec.image_height) {
        auto row = const_cast<JSAMPROW>(pixels + std::size_t{3} * codec.image_width * codec.next_scanline);
        jpeg_write_scanlines(&codec, &row, 1);
    }
    jpeg_finish_compress(&codec);
    return true;
}

} // namespace

bool decodeJpeg(FileBytes file, Picture& picture) {
    ErrorExit error;
    // Zeroed so that jpeg_destroy_decompress finds no memory manager to call if creating the codec
    // failed early.
    jpeg_decompress_struct codec{};
    codec.err = &error.manager;
    const bool decoded = readPixels(codec, error, file, picture);
    jpeg_destroy_decompress(&codec);
    return decoded;
}

bool writeJpeg(const std::string& path, const unsigned char* pixels, int width, int height) {
    std::FILE* file = std::fopen(path.c_str(), "wb");
    if (!file)
        return false;
    ErrorExit error;
    jpeg_compress_struct codec{};
    codec.err = &error.manager;
    bool written = writePixels(codec, error, file, pixels, width, height);
    jpeg_destroy_compress(&codec);
    // Closing writes out what is still buffered, so a full disk may show up only here. The file is
    // closed after a failed write too, before it is removed.
    written &= std::fclose(file) == 0;
    if (!written)
        std::remove(path.c_str());
    return written;
}

} // namespace engine
