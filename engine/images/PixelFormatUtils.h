#pragma once

#include <cstdint>

namespace engine::backend {

enum class PixelFormat;

namespace PixelFormatUtils {

/// Converts packed pixels and returns the format of what it hands out: a new block that the caller frees, or
/// the input itself when nothing needs converting or nothing can convert it.
PixelFormat convertDataToFormat(const unsigned char* data, std::int64_t length, PixelFormat sourceFormat,
                                PixelFormat targetFormat, unsigned char** outData, std::int64_t* outLength);

} // namespace PixelFormatUtils

} // namespace engine::backend
