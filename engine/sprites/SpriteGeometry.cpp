/*
 * Computes the vertices of a sprite from its texture rectangle, content size, flips and centre
 * rectangle. Changes to these end in updatePoly, which picks the shape by render mode: a quad, a
 * grid of nine slices or, in a batch, only a mark that the quad is out of date. A polygon brings
 * its own mesh, which updatePoly leaves alone, so flips mirror that mesh in place. Positions count
 * upwards from the bottom and texture rows downwards from the top, and textureCoord converts
 * between them.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"

#include <algorithm>

namespace engine {

namespace {

/// Nine cells between the lines of the slice grid, two triangles each.
constexpr auto SLICE_INDICES = [] {
    // Corners of one cell, counted from its lower left vertex in a grid four vertices wide: 4 is
    // the vertex above it, 1 the one to its right. For i = 24 to 29 the cell is in row 1 and
    // column 1, its lower left vertex is 5, and the indices are 9, 5, 10, 6, 10, 5.
    constexpr int cell[] = {4, 0, 5, 1, 5, 0};
    std::array<unsigned short, 54> indices{};
    for (int i = 0; i < 54; ++i)
        indices[i] = static_cast<unsigned short>(i / 6 / 3 * 4 + i / 6 % 3 + cell[i % 6]);
    return indices;
}();

// Gives 0 for an original without extent, which avoids a division by zero, and for a negative
// size, which would mirror the sprite.
float ratio(float size, float original) {
    return original > 0 ? std::max(0.0f, size / original) : 0;
}

/// The four lines that cut a sprite across one axis.
struct Cuts {
    std::array<float, 4> position; // in points
    std::array<float, 4> texture;  // in fractions of the picture
};

/// What was trimmed away from the picture stays outside of the slices.
Cuts cut(float size, float trimmed, float picture, float start, float length, bool flipped) {
    size = std::max(0.0f, size);
    float first = picture * start;
    float last = picture * (1 - start - length);
    // The ends keep their size and the middle takes the rest. With size 100, nothing trimmed, a
    // picture of 40, start 0.25 and length 0.5, first and last are 10 and middle is 80, so the
    // lines lie at 0, 10, 90 and 100.
    const float middle = std::max(0.0f, size - trimmed - first - last);
    // When the size can't hold both ends, they share it evenly. In the example above, a size of 16
    // gives lines at 0, 8, 8 and 16.
    if (first + last > size)
        first = last = size / 2;

    Cuts cuts{{}, {0, start, start + length, 1}};
    if (flipped) {
        std::swap(first, last);
        std::reverse(cuts.texture.begin(), cuts.texture.end());
    }
    cuts.position = {0, first, first + middle, first + middle + last};
    return cuts;
}

} // namespace

void Sprite::setContentSize(const Size& size) {
    if (_renderMode == RenderMode::QUAD_BATCHNODE || _renderMode == RenderMode::POLYGON)
        log("%s : %s", "setContentSize",
            "Sprite::setContentSize() doesn't stretch the sprite when using QUAD_BATCHNODE or POLYGON render "
            "modes");
    Node::setContentSize(size);
    updatePoly();
}

void Sprite::setTextureRect(const Rect& rect) {
    setTextureRect(rect, false, rect.size);
}

void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize) {
    setVertexRect(rect);
    _rectRotated = rotated;
    _originalContentSize = untrimmedSize;
    // The base is called directly: the sprite's own setContentSize would log in batch or polygon
    // mode and rebuild the vertices an extra time.
    Node::setContentSize(untrimmedSize);
    updatePoly();
}

// Flips

void Sprite::setFlippedX(bool flippedX) {
    if (_flippedX == flippedX)
        return;
    _flippedX = flippedX;
    if (_renderMode == RenderMode::POLYGON)
        mirrorPolygon(&Vec3::x, _contentSize.width);
    updatePoly();
}

void Sprite::setFlippedY(bool flippedY) {
    // For a render target's texture the flag is stored inverted, so false sets the flip and true
    // clears it.
    if (_texture && _texture->isRenderTarget())
        flippedY = !flippedY;
    if (_flippedY == flippedY)
        return;
    _flippedY = flippedY;
    if (_renderMode == RenderMode::POLYGON)
        mirrorPolygon(&Vec3::y, _contentSize.height);
    updatePoly();
}

// Writes into the mesh itself, so a second call undoes the first: with a length of 50, 10 goes to
// 40 and back. That is why the flip setters return early when nothing changes.
void Sprite::mirrorPolygon(float Vec3::*axis, float length) {
    const TrianglesCommand::Triangles& mesh = _polygonInfo.getTriangles();
    for (unsigned int i = 0; i < mesh.vertCount; ++i)
        mesh.verts[i].position.*axis = length - mesh.verts[i].position.*axis;
}

void Sprite::setPolygonInfo(const PolygonInfo& info) {
    if (_renderMode == RenderMode::QUAD_BATCHNODE)
        return;
    _polygonInfo = info;
    _renderMode = RenderMode::POLYGON;
}

void Sprite::showFramePolygon(const PolygonInfo& info) {
    setPolygonInfo(info);
    if (_renderMode != RenderMode::POLYGON)
        return;
    // The new mesh comes unflipped, so the flips in force are applied to it again.
    if (_flippedX)
        mirrorPolygon(&Vec3::x, _contentSize.width);
    if (_flippedY)
        mirrorPolygon(&Vec3::y, _contentSize.height);
    updateColor();
}

// Stretching

void Sprite::setStretchEnabled(bool enabled) {
    if (_stretchEnabled == enabled)
        return;
    _stretchEnabled = enabled;
    if (!enabled)
        setCenterRectNormalized({0, 0, 1, 1});
    updatePoly();
}

bool Sprite::canBeSliced(const char* operation) const {
    const bool possible = _renderMode == RenderMode::QUAD || _renderMode == RenderMode::SLICE9;
    if (!possible)
        log("%s : Warning: Sprite::%s() only works with QUAD and SLICE9 render modes", operation, operation);
    return possible;
}

void Sprite::setCenterRectNormalized(const Rect& rect) {
    if (!canBeSliced("setCenterRectNormalized"))
        return;
    // Callers measure from the top, the vertices from the bottom. A top of 0.1 with a height of
    // 0.6 is stored as 0.3.
    const Rect centerRect(rect.origin.x, 1 - rect.origin.y - rect.size.height, rect.size.width,
                          rect.size.height);
    if (_centerRect.equals(centerRect))
        return;
    _centerRect = centerRect;
    if (centerRect.equals({0, 0, 1, 1}))
        keepForFrame(std::move(_slices));
    else if (!_slices)
        _slices = std::make_unique<SliceGrid>();
    _renderMode = ownMode();
    updatePoly();
    updateColor();
}

Rect Sprite::getCenterRectNormalized() const {
    return {_centerRect.origin.x, 1 - _centerRect.origin.y - _centerRect.size.height, _centerRect.size.width,
            _centerRect.size.height};
}

void Sprite::setCenterRect(const Rect& rect) {
    if (!canBeSliced("setCenterRect") || _originalContentSize.equals(Size::ZERO))
        return;
    const Size& size = _rect.size;
    if (size.width > 0 && size.height > 0)
        setCenterRectNormalized({rect.origin.x / size.width, rect.origin.y / size.height,
                                 rect.size.width / size.width, rect.size.height / size.height});
}

Rect Sprite::getCenterRect() const {
    const Rect rect = getCenterRectNormalized();
    const Size& size = _rect.size;
    return {rect.origin.x * size.width, rect.origin.y * size.height, rect.size.width * size.width,
            rect.size.height * size.height};
}

// Vertices

Vec2 Sprite::trimmedOrigin() const {
    // Lower left corner of the trimmed picture within the untrimmed one. With an original of 100
    // by 100, a rectangle of 60 by 40 and an offset of (5, -10) it is (25, 20), or (15, 20) when
    // flipped in x.
    const Vec2 middle = (_originalContentSize - _rect.size) * 0.5f;
    return middle + Vec2(_flippedX ? -_unflippedOffset.x : _unflippedOffset.x,
                         _flippedY ? -_unflippedOffset.y : _unflippedOffset.y);
}

Tex2F Sprite::textureCoord(float x, float y) const {
    const Texture2D* texture = drawnTexture();
    if (!texture)
        return {};
    const Rect rect = _rect * _director->getContentScaleFactor();
    // A rotated picture lies in the texture turned clockwise by 90 degrees, while rect.size keeps
    // the upright measures, so x leads down and y to the right. For a rectangle at (10, 20) of 30
    // by 40 pixels, the top left corner, x = 0 and y = 1, is found at (50, 20).
    const float right = rect.origin.x + (_rectRotated ? y * rect.size.height : x * rect.size.width);
    const float down = rect.origin.y + (_rectRotated ? x * rect.size.width : (1 - y) * rect.size.height);
    return {right / texture->getPixelsWide(), down / texture->getPixelsHigh()};
}

void Sprite::placeQuad(const Mat4& transform, float z) {
    const float* m = transform.m;
    const Vec2 origin = trimmedOrigin();
    const auto place = [&](V3F_C4B_T2F& corner, int right, int up) {
        const float x = origin.x + right * _rect.size.width;
        const float y = origin.y + up * _rect.size.height;
        corner.position = {x * m[0] + y * m[4] + m[12], x * m[1] + y * m[5] + m[13], z};
        // A flip swaps the texture coordinates; the corners keep their places.
        corner.texCoord = textureCoord(_flippedX ? 1 - right : right, _flippedY ? 1 - up : up);
    };
    place(_quad.topLeft, 0, 1);
    place(_quad.bottomLeft, 0, 0);
    place(_quad.topRight, 1, 1);
    place(_quad.bottomRight, 1, 0);
}

void Sprite::updatePoly() {
    if (_renderMode == RenderMode::POLYGON)
        return;
    if (_renderMode == RenderMode::SLICE9)
        return updateSlices();

    _polygonInfo.setQuad(&_quad);
    if (_renderMode == RenderMode::QUAD_BATCHNODE)
        return setDirty(true); // the batch asks for the quad

    const Size& size = getContentSize();
    Mat4 stretch;
    // With a content width of 100 over an original of 40, stretching scales the picture by 2.5.
    // Without it the picture keeps its size and moves by 30 to sit in the middle.
    if (_stretchEnabled) {
        stretch.m[0] = ratio(size.width, _originalContentSize.width);
        stretch.m[5] = ratio(size.height, _originalContentSize.height);
    } else {
        stretch.m[12] = (size.width - _originalContentSize.width) / 2;
        stretch.m[13] = (size.height - _originalContentSize.height) / 2;
    }
    placeQuad(stretch, 0);
}

void Sprite::updateSlices() {
    const Size& size = getContentSize();
    const Size trimmed = _originalContentSize - _rect.size;
    const Cuts columns = cut(size.width, trimmed.width, _rect.size.width, _centerRect.origin.x,
                             _centerRect.size.width, _flippedX);
    const Cuts rows = cut(size.height, trimmed.height, _rect.size.height, _centerRect.origin.y,
                          _centerRect.size.height, _flippedY);
    const Vec2 origin = trimmedOrigin();
    // Row 0 is the lowest. Neighbouring cells share vertices, so 16 are enough for nine cells.
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            V3F_C4B_T2F& vertex = (*_slices)[4 * row + column];
            vertex.position = {origin.x + columns.position[column], origin.y + rows.position[row], 0};
            vertex.texCoord = textureCoord(columns.texture[column], rows.texture[row]);
        }
    }
    _polygonInfo.setTriangles({_slices->data(), SLICE_INDICES.data(), 16, SLICE_INDICES.size()});
}

} // namespace engine
