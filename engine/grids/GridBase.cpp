/*
 * Redirects a node's drawing into a texture and then draws that texture on a deformable mesh.
 * beforeDraw and afterDraw queue commands whose callbacks the renderer runs later, so the target,
 * viewport and projection are saved and switched in beginCapture and put back in endCapture.
 * Effects change _vertices on the CPU, and blit uploads them whenever it queues the mesh.
 * _originalVertices keeps the shape that effects start from, until reuse replaces it with the
 * present one.
 */
#include "engine/grids/GridBase.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/renderer/RenderMath.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"

#include <cmath>
#include <cstddef>

namespace engine {

namespace {

// Indices are 16 bits wide, so they can name vertices 0 to 65535. A mesh of 255 by 255 cells with
// shared corners needs 256 * 256 = 65536 and just fits.
constexpr double MOST_VERTICES = 65536;

bool isWholeFrom(float least, float number) {
    return number >= least && number == std::floor(number);
}

Renderer* renderer() {
    return Director::getInstance()->getRenderer();
}

} // namespace

// The callbacks capture this, so the grid must outlive the frame in which its commands are queued.
GridBase::GridBase() {
    _beginCaptureCommand.func = [this] { beginCapture(); };
    _endCaptureCommand.func = [this] { endCapture(); };
    _beforeBlitCommand.func = [this] { beforeBlit(); };
    _afterBlitCommand.func = [this] { afterBlit(); };
}

GridBase::~GridBase() = default;

bool GridBase::initWithSize(const Size& gridSize, const Rect& rect) {
    const Size window = Director::getInstance()->getWinSizeInPixels();
    Texture2D* texture =
        RenderTarget::newTexture(nextPOT(static_cast<int>(window.width)),
                                 nextPOT(static_cast<int>(window.height)), backend::PixelFormat::RGBA8888);
    if (!texture) {
        log("engine: Grid: error creating texture");
        return false;
    }
    const bool initialised = initWithSize(gridSize, texture, false, rect);
    // On success _texture holds a reference of its own, so the one from newTexture is given up in
    // either case.
    texture->release();
    return initialised;
}

bool GridBase::initWithSize(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect) {
    if (!texture || !isPossible(gridSize))
        return false;
    _active = false;
    _reuseGrid = 0;
    _gridSize = gridSize;
    _texture = texture;
    // Stored as the opposite of the argument: false makes vertexAt measure texture rows down from
    // the top edge.
    _textureFlipped = !flipped;
    _gridRect = rect.equals(Rect::ZERO) ? Rect(Vec2::ZERO, texture->getContentSize()) : rect;
    _step = {_gridRect.size.width / gridSize.width, _gridRect.size.height / gridSize.height};

    setUpProgram();
    // vertexAt reads the step, the rectangle, the texture and the flip flag, so all of them must
    // be set before the mesh is built.
    calculateVertexPoints();
    updateBlendState();
    return true;
}

// The count is taken in double, so a huge size exceeds the limit instead of overflowing an
// integer.
bool GridBase::isPossible(const Size& gridSize) const {
    return isWholeFrom(1, gridSize.width) && isWholeFrom(1, gridSize.height) &&
           countVertices(gridSize.width, gridSize.height) <= MOST_VERTICES;
}

void GridBase::setUpProgram() {
    _programState = new backend::ProgramState(positionTexture_vert, positionTexture_frag);
    _programState->release();
    _uniforms.locate(*_programState);

    PipelineDescriptor& pipeline = _blitCommand.getPipelineDescriptor();
    pipeline.programState = _programState;
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT3, offsetof(Vertex, position));
    pipeline.setVertexAttribute("a_texCoord", backend::VertexFormat::FLOAT2, offsetof(Vertex, texCoord));
    pipeline.vertexLayout.setLayout(sizeof(Vertex), backend::VertexStepMode::VERTEX);
}

void GridBase::setActive(bool active) {
    _active = active;
    if (!active) {
        Director* director = Director::getInstance();
        // Setting the kind it already has makes the director load that kind's matrix again.
        director->setProjection(director->getProjection());
    }
}

void GridBase::setTextureFlipped(bool flipped) {
    // Rebuilding the mesh discards any deformation, so an unchanged flag leaves it alone.
    if (flipped == _textureFlipped)
        return;
    _textureFlipped = flipped;
    calculateVertexPoints();
}

void GridBase::updateBlendState() {
    _blendFunc = BlendFunc::forAlpha(_texture && _texture->hasPremultipliedAlpha());
}

// The mesh

int GridBase::numberOf(const Vec2& position, int width, int height) {
    ENGINE_ASSERT(isWholeFrom(0, position.x) && isWholeFrom(0, position.y), "Numbers must be integers");
    ENGINE_ASSERT(position.x < width && position.y < height, "The position lies outside the grid");
    // With a height of 4, position (2, 1) gets the number 2 * 4 + 1 = 9.
    return static_cast<int>(position.x) * height + static_cast<int>(position.y);
}

// With steps of 32, the origin at 0 and a texture of 128 by 128 pixels, column 1 and row 1 lie at
// (32, 32). The texture coordinates are 32 / 128 = 0.25 across and, when flipped, (128 - 32) / 128
// = 0.75 up.
GridBase::Vertex GridBase::vertexAt(int column, int row) const {
    const float x = column * _step.x + _gridRect.origin.x;
    const float y = row * _step.y + _gridRect.origin.y;
    const float textureRow = _textureFlipped ? _texture->getContentSizeInPixels().height - y : y;
    return {{x, y, 0}, {x / _texture->getPixelsWide(), textureRow / _texture->getPixelsHigh()}};
}

void GridBase::setMesh(std::vector<Vertex> vertices, std::vector<std::uint16_t> indices) {
    _originalVertices = _vertices = std::move(vertices);
    _indices = std::move(indices);
    updateVertexAndTexCoordinate();
}

void GridBase::updateVertexAndTexCoordinate() {
    _blitCommand.createVertexBuffer(sizeof(Vertex), _vertices.size(), backend::BufferUsage::DYNAMIC);
    _blitCommand.createIndexBuffer(backend::IndexFormat::U_SHORT, _indices.size(),
                                   backend::BufferUsage::DYNAMIC);
    updateVertexBuffer();
}

void GridBase::updateVertexBuffer() {
    _blitCommand.updateVertexBuffer(_vertices.data(), _vertices.size() * sizeof(Vertex));
    _blitCommand.updateIndexBuffer(_indices.data(), _indices.size() * sizeof(std::uint16_t));
}

void GridBase::reuse() {
    if (_reuseGrid <= 0)
        return;
    _originalVertices = _vertices;
    --_reuseGrid;
}

// Capture and blit

void GridBase::set2DProjection() {
    Director* director = Director::getInstance();
    const Size window = director->getWinSizeInPixels();
    Mat4 orthographic;
    Mat4::createOrthographicOffCenter(0, window.width, 0, window.height, -1, 1, &orthographic);
    director->loadMatrix(PROJECTION_STACK, orthographic);
    director->loadIdentityMatrix(MODELVIEW_STACK);
}

void GridBase::beforeDraw() {
    renderer()->addCommand(&_beginCaptureCommand);
    renderer()->clear(attachment::COLOR, Color4F(0, 0, 0, 0), 1, 0, 0);
    // In a group, nodes of every global order are drawn before the capture ends.
    renderer()->addCommand(&_groupCommand);
    renderer()->pushGroup(_groupCommand.getRenderQueueID());
}

void GridBase::afterDraw(Node*) {
    renderer()->popGroup();
    // Queued after the group is popped, so that the capture ends once the whole group is drawn and
    // the mesh goes to the former target.
    renderer()->addCommand(&_endCaptureCommand);

    renderer()->addCommand(&_beforeBlitCommand);
    blit();
    renderer()->addCommand(&_afterBlitCommand);
}

void GridBase::beginCapture() {
    // The three are saved first, as the calls below overwrite them.
    _savedProjection = SavedProjection();
    _savedViewport = renderer()->getViewport();
    _savedTarget = RenderTarget::current();

    set2DProjection();
    const Size window = Director::getInstance()->getWinSizeInPixels();
    renderer()->setViewPort(0, 0, static_cast<unsigned int>(window.width),
                            static_cast<unsigned int>(window.height));
    RenderTarget::switchTo({attachment::COLOR, _texture});
}

void GridBase::endCapture() {
    _savedProjection.restore();
    renderer()->setViewPort(_savedViewport.x, _savedViewport.y, _savedViewport.width, _savedViewport.height);
    RenderTarget::switchTo(_savedTarget);
}

void GridBase::blit() {
    // setVertex and its like write only to _vertices, so their changes reach the GPU here.
    updateVertexBuffer();
    renderer()->addCommand(&_blitCommand);
    // Takes the projection in force now, which is why NodeGrid::visit restores the saved one
    // before it calls afterDraw.
    _uniforms.setProjection(*_programState);
    _uniforms.setTexture(*_programState, _texture);
}

} // namespace engine
