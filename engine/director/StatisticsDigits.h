#pragma once

namespace engine {

/// The characters of the frame statistics as a PNG: cells of 12 x 32 pixels in one row, "." first.
extern const unsigned char engine_fps_images_png[];
int engine_fps_images_len();

} // namespace engine
