/*
 * Fills a rectangle with one colour by drawing two triangles over four vertices that the layer
 * keeps in memory. The constructor prepares the pipeline and buffers, initWithColor stores colour
 * and size, updateColor writes the vertex colours, and draw writes the positions just before it
 * uploads all four vertices. Colour and position change independently and meet in that upload, so
 * a new colour or size shows from the next draw on.
 */
#include "engine/scene/LayerColor.h"

#include "engine/director/Director.h"
#include "engine/math/Vec4.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"

#include <cstddef>

namespace engine {

LayerColor::LayerColor() {
    PipelineDescriptor& pipeline = _customCommand.getPipelineDescriptor();
    pipeline.programState = new backend::ProgramState(positionColor_vert, positionColor_frag);
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT3, offsetof(Vertex, position));
    pipeline.setVertexAttribute("a_color", backend::VertexFormat::FLOAT4, offsetof(Vertex, color));
    pipeline.vertexLayout.setLayout(sizeof(Vertex), backend::VertexStepMode::VERTEX);
    _mvpMatrixLocation = pipeline.programState->getUniformLocation("u_MVPMatrix");

    // The two triangles share the edge between corners 1 and 2, lower right and upper left. The
    // indices rely on the corner order that draw uses.
    const unsigned short indices[] = {0, 1, 2, 2, 1, 3};
    _customCommand.createIndexBuffer(backend::IndexFormat::U_SHORT, std::size(indices),
                                     backend::BufferUsage::STATIC);
    _customCommand.updateIndexBuffer(indices, sizeof indices);
    _customCommand.createVertexBuffer(sizeof(Vertex), std::size(_vertices), backend::BufferUsage::DYNAMIC);
}

LayerColor::~LayerColor() {
    _customCommand.getPipelineDescriptor().programState->release();
}

LayerColor* LayerColor::create() {
    auto* layer = new LayerColor;
    return finishCreate(layer, layer->init());
}

LayerColor* LayerColor::create(const Color4B& color) {
    auto* layer = new LayerColor;
    return finishCreate(layer, layer->initWithColor(color));
}

LayerColor* LayerColor::create(const Color4B& color, float width, float height) {
    auto* layer = new LayerColor;
    return finishCreate(layer, layer->initWithColor(color, width, height));
}

bool LayerColor::init() {
    return initWithColor(Color4B());
}

bool LayerColor::initWithColor(const Color4B& color) {
    const Size& window = _director->getWinSize();
    return initWithColor(color, window.width, window.height);
}

bool LayerColor::initWithColor(const Color4B& color, float width, float height) {
    if (!Layer::init())
        return false;
    _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    _displayedColor = _realColor = Color3B(color);
    _displayedOpacity = _realOpacity = color.a;
    // The call is virtual: in a subclass that overrides updateColor, the override already runs
    // here, so whatever it reads must be set before.
    updateColor();
    setContentSize({width, height});
    return true;
}

void LayerColor::changeWidth(float width) {
    changeWidthAndHeight(width, _contentSize.height);
}

void LayerColor::changeHeight(float height) {
    changeWidthAndHeight(_contentSize.width, height);
}

void LayerColor::changeWidthAndHeight(float width, float height) {
    setContentSize({width, height});
}

void LayerColor::updateColor() {
    for (Vertex& vertex : _vertices)
        vertex.color = Color4F(_displayedColor, _displayedOpacity / 255.0f);
}

void LayerColor::draw(Renderer* renderer, const Mat4&, std::uint32_t) {
    _customCommand.init(_globalZOrder, _blendFunc);
    // The renderer gets a pointer to the member command and runs it later, so the uniform and the
    // vertices filled in below are still in time.
    renderer->addCommand(&_customCommand);

    const Mat4& projection = _director->getMatrix(PROJECTION_STACK);
    // The uniform takes the projection alone, because the loop below applies the model-view
    // transform to the corners. With both in the matrix the layer would be moved twice.
    _customCommand.getPipelineDescriptor().programState->setUniform(_mvpMatrixLocation, projection.m,
                                                                    sizeof projection.m);

    const Vec2 corners[] = {{0, 0}, {_contentSize.width, 0}, {0, _contentSize.height}, _contentSize};
    for (std::size_t i = 0; i < std::size(corners); ++i) {
        Vec4 point(corners[i].x, corners[i].y, _positionZ, 1);
        _modelViewTransform.transformVector(&point);
        // Vertex has room for three coordinates, so w is divided out here; an affine transform
        // leaves it at 1.
        _vertices[i].position = Vec3(point.x, point.y, point.z) / point.w;
    }
    _customCommand.updateVertexBuffer(_vertices, sizeof _vertices);
}

} // namespace engine
