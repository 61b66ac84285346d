#pragma once

#include "engine/math/Color.h"
#include "engine/math/Mat4.h"
#include "engine/math/Rect.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/QuadCommand.h"

#include <deque>
#include <functional>
#include <vector>

namespace engine {

class Node;
class Renderer;

/// A picture that the director's renderer draws into, to be read back pixel by pixel. It has its own depth
/// and stencil, and a unit of the scene is a pixel.
class Canvas {
public:
    Canvas(int width, int height);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    Renderer& renderer() const;

    /// Queues rectangles of one colour each.
    void fill(std::vector<V3F_C4B_T2F_Quad> quads, float globalOrder = 0);
    void fill(const Rect& rect, const Color4B& color, float globalOrder = 0) {
        fill({quad(rect, color)}, globalOrder);
    }
    void fill(const Color4B& color) { fill(Rect(0, 0, _width, _height), color); }
    /// Queues what a node and everything below it draw.
    void draw(Node& node);
    static V3F_C4B_T2F_Quad quad(const Rect& rect, const Color4B& color);

    /// Renders what is queued into the cleared picture, in a frame of its own. The function is called within
    /// the frame, for what runs the renderer itself.
    void render(const std::function<void()>& draw = [] {});
    /// Counted from the lower left corner of the picture rendered last.
    Color4B pixel(int x, int y) const {
        return _pixels[static_cast<std::size_t>(_height - 1 - y) * _width + x];
    }

private:
    int _width;
    int _height;
    Mat4 _projection;
    Texture2D* _picture;
    Texture2D* _depthStencil;
    Texture2D* _white;
    backend::ProgramState* _programState;
    std::deque<QuadCommand> _quadCommands;
    std::deque<std::vector<V3F_C4B_T2F_Quad>> _quads;
    std::vector<Color4B> _pixels;
};

} // namespace engine
