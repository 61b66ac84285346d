#pragma once

#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class PointArray;

/// Collects points, lines and filled shapes, and draws them every frame until it is cleared: one draw call
/// for each of the three kinds, however many shapes there are.
class DrawNode : public Node {
public:
    static DrawNode* create(float lineWidth);
    bool init() override;
    ~DrawNode() override;

    /// Forgets all shapes, and the line width too.
    void clear();

    void drawPoint(const Vec2& position, float pointSize, const Color4F& color);
    void drawPoints(const Vec2* positions, unsigned int numberOfPoints, const Color4F& color);
    void drawPoints(const Vec2* positions, unsigned int numberOfPoints, float pointSize,
                    const Color4F& color);

    void drawLine(const Vec2& origin, const Vec2& destination, const Color4F& color);
    void drawRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
    void drawRect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, const Color4F& color);
    void drawPoly(const Vec2* points, unsigned int numberOfPoints, bool closePolygon, const Color4F& color);
    /// The angle of the first point is in radians.
    void drawCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                    bool drawLineToCenter, float scaleX, float scaleY, const Color4F& color);
    void drawCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                    bool drawLineToCenter, const Color4F& color);
    void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination,
                        unsigned int segments, const Color4F& color);
    void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2,
                         const Vec2& destination, unsigned int segments, const Color4F& color);
    void drawCardinalSpline(PointArray* config, float tension, unsigned int segments, const Color4F& color);
    void drawCatmullRom(PointArray* points, unsigned int segments, const Color4F& color);

    void drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color);
    /// A filled disc.
    void drawDot(const Vec2& position, float radius, const Color4F& color);
    /// A thick line with round ends.
    void drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color);
    /// A convex polygon. The border lies on its edge and reaches borderWidth to both sides.
    void drawPolygon(const Vec2* verts, int count, const Color4F& fillColor, float borderWidth,
                     const Color4F& borderColor);
    void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
    void drawSolidPoly(const Vec2* points, unsigned int numberOfPoints, const Color4F& color);
    void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned int segments, float scaleX,
                         float scaleY, const Color4F& color);
    void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned int segments,
                         const Color4F& color);

    float getLineWidth() const { return _lineWidth; }
    void setLineWidth(float lineWidth) { _lineWidth = lineWidth; }
    /// Shapes are blended by their alpha, whichever function is set.
    const BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc; }
    bool isOpacityModifyRGB() const override { return _blendFunc != BlendFunc::ALPHA_NON_PREMULTIPLIED; }
    /// An isolated node ignores the transform of its parent.
    void setIsolated(bool isolated) { _isolated = isolated; }

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override;
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

protected:
    explicit DrawNode(float lineWidth) : _lineWidth(lineWidth) {}

    struct Vertex {
        Vec2 position;
        Color4B color;
        /// Of triangles: what lies beyond a length of 1 is cut away, which makes discs. Of points: u is the
        /// size.
        Tex2F texCoord;
    };
    /// Vertices that are drawn together. The command has a copy of them on the GPU, brought up to date at
    /// each draw.
    struct Batch {
        std::unique_ptr<Vertex[]> vertices;
        std::int64_t capacity = 0;
        std::int64_t count = 0;
        std::int64_t uploaded = 0;
        CustomCommand command;
    };

    Batch _triangles;
    Batch _points;
    Batch _lines;

private:
    static bool setUp(Batch& batch, const char* vertexShader, const char* fragmentShader,
                      backend::PrimitiveType primitiveType, std::int64_t capacity);
    static bool upload(Batch& batch);
    void queue(Batch& batch, Renderer* renderer, const Mat4& transform);

    /// Room for more vertices behind those that count; null when there is none.
    static Vertex* reserve(Batch& batch, std::int64_t count);

    template <class PointAt>
    void addLines(std::int64_t points, bool closed, const Color4F& color, PointAt pointAt);
    template <class PointAt>
    void addFan(std::int64_t points, const Color4F& color, PointAt pointAt);

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _isolated = false;
    float _lineWidth;
};

} // namespace engine
