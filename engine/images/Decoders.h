#pragma once

#include <span>
#include <string>

namespace engine {

struct Picture;

using FileBytes = std::span<const unsigned char>;

// Each decoder reads a whole file of its format. False for bytes that are damaged, cut short or claim a size
// that no texture could have; the picture is then of no use.
bool decodePng(FileBytes file, Picture& picture);
bool decodeJpeg(FileBytes file, Picture& picture);
bool decodeTiff(FileBytes file, Picture& picture);
bool decodeWebp(FileBytes file, Picture& picture);
bool decodeEtc1(FileBytes file, Picture& picture);
/// Files of version 2 do not tell whether their alpha is premultiplied.
bool decodePvr(FileBytes file, bool version2Premultiplied, Picture& picture);

/// Writes RGB or RGBA pixels. A file that could not be written whole is removed.
bool writePng(const std::string& path, const unsigned char* pixels, int width, int height, bool alpha);
/// Writes RGB pixels.
bool writeJpeg(const std::string& path, const unsigned char* pixels, int width, int height);

} // namespace engine
