#pragma once

#include "engine/images/Image.h"
#include "engine/math/Rect.h"
#include "engine/sprites/PolygonInfo.h"

#include <string>
#include <vector>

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

    /// @name Its stages
    /// They work in a rectangle of pixels. Outlines are in points from its lower left corner; one of fewer
    /// than three points gives an empty result.
    /// @{
    using Outline = std::vector<Vec2>;

    /// The whole pixels of the picture that a rectangle in points asks for.
    Rect getRealRect(const Rect& rect) const;
    Outline trace(const Rect& rect, int threshold) const;
    Outline reduce(const Outline& points, const Rect& rect, float epsilon) const;
    /// Moves the outline outwards, but not out of the rectangle.
    Outline expand(const Outline& points, const Rect& rect, float epsilon) const;
    /// White, and without texture coordinates.
    PolygonInfo triangulate(const Outline& points) const;
    void calculateUV(const Rect& rect, V3F_C4B_T2F* verts, std::size_t count) const;
    /// @}

private:
    bool hasPixels() const;
    Rect withinPicture(const Rect& rect) const;
    float limitEpsilon(float epsilon, const Rect& rect) const;

    std::string _filename;
    Image _image;
    float _scaleFactor;
};

} // namespace engine
