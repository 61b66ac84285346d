#pragma once

#include "engine/base/Held.h"
#include "engine/base/Ref.h"
#include "engine/grids/SavedProjection.h"
#include "engine/math/Rect.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/GroupCommand.h"
#include "engine/renderer/RenderTarget.h"
#include "engine/sprites/TextureUniforms.h"

#include <cstdint>
#include <vector>

namespace engine {

class Node;

/// Captures what is drawn between beforeDraw and afterDraw in a texture, and draws that texture on a mesh of
/// cells whose corners can be moved. Positions in the grid are whole numbers, counted from the lower left.
class GridBase : public Ref {
public:
    ~GridBase() override;

    /// gridSize counts the cells across and up. rect is what they cover, in points; without one they cover
    /// the whole texture, which is the window rounded up to powers of two unless one is given. False for a
    /// size that is not made of whole numbers from 1, or that needs more vertices than 16 bits can count.
    bool initWithSize(const Size& gridSize, const Rect& rect = Rect::ZERO);
    bool initWithSize(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect = Rect::ZERO);

    bool isActive() const { return _active; }
    void setActive(bool active);
    /// How many of the following grid actions take this grid over instead of making their own.
    int getReuseGrid() const { return _reuseGrid; }
    void setReuseGrid(int reuseGrid) { _reuseGrid = reuseGrid; }
    const Size& getGridSize() const { return _gridSize; }
    /// The width and height of a cell.
    const Vec2& getStep() const { return _step; }
    const Rect& getGridRect() const { return _gridRect; }
    /// The step and the mesh stay as they are.
    void setGridRect(const Rect& rect) { _gridRect = rect; }
    /// Flipped, the first row of the texture is at the top. A change builds the mesh anew.
    void setTextureFlipped(bool flipped);
    void updateBlendState();

    /// Makes a unit of the scene a pixel of the texture.
    void set2DProjection();
    void beforeDraw();
    void afterDraw(Node* target);

    /// Run by the renderer around the drawing of the mesh.
    virtual void beforeBlit() {}
    virtual void afterBlit() {}
    /// Queues the drawing of the mesh.
    virtual void blit();
    /// Uses up one reuse, if there is one: the mesh as it is now becomes the original.
    virtual void reuse();
    /// Builds the undeformed mesh.
    virtual void calculateVertexPoints() = 0;
    /// Hands the mesh to the GPU; the second in new buffers.
    void updateVertexBuffer();
    void updateVertexAndTexCoordinate();

protected:
    struct Vertex {
        Vec3 position;
        Tex2F texCoord;
    };

    GridBase();

    virtual double countVertices(double columns, double rows) const = 0;
    int columns() const { return static_cast<int>(_gridSize.width); }
    int rows() const { return static_cast<int>(_gridSize.height); }
    /// The number of a position among width x height of them, counted column by column.
    static int numberOf(const Vec2& position, int width, int height);

    /// The undeformed lower left corner of a cell.
    Vertex vertexAt(int column, int row) const;
    void setMesh(std::vector<Vertex> vertices, std::vector<std::uint16_t> indices);

    std::vector<Vertex> _vertices;
    std::vector<Vertex> _originalVertices;
    CustomCommand _blitCommand;
    BlendFunc _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;

private:
    bool isPossible(const Size& gridSize) const;
    void setUpProgram();
    void beginCapture();
    void endCapture();

    bool _active = false;
    int _reuseGrid = 0;
    Size _gridSize;
    Rect _gridRect;
    Vec2 _step;
    Held<Texture2D> _texture;
    bool _textureFlipped = false;
    std::vector<std::uint16_t> _indices;

    Held<backend::ProgramState> _programState;
    TextureUniforms _uniforms;
    GroupCommand _groupCommand;
    CallbackCommand _beginCaptureCommand;
    CallbackCommand _endCaptureCommand;
    CallbackCommand _beforeBlitCommand;
    CallbackCommand _afterBlitCommand;

    // What was in force before the capture, and is again after it.
    SavedProjection _savedProjection;
    Viewport _savedViewport;
    RenderTarget _savedTarget;
};

} // namespace engine
