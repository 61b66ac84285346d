#pragma once

#include "engine/images/Image.h"
#include "engine/math/Rect.h"
#include "engine/sprites/PolygonInfo.h"

#include <string>

namespace engine {

/// Makes a mesh that covers what can be seen of a picture and leaves out the transparent space around it. Of
/// several islands it covers the first.
class AutoPolygon {
public:
    /// An empty rectangle stands for the whole picture. The mesh keeps epsilon away from the outline and may
    /// cut its corners by as much, in points. What is more opaque than the threshold, of 255, can be seen.
    static PolygonInfo generatePolygon(const std::string& filename, const Rect& rect, float epsilon,
                                       int threshold);

    /// The picture has RGBA pixels.
    explicit AutoPolygon(const std::string& filename);
    /// Empty when nothing can be seen.
    PolygonInfo generateTriangles(const Rect& rect, float epsilon, int threshold) const;

private:
    std::string _filename;
    Image _image;
};

} // namespace engine
