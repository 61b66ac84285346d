/*
 * Draws a rectangle and leaves the gradient to a fragment shader that is fed by uniforms. Data
 * takes two paths: setContentSize uploads the corners in the layer's own coordinates, while draw
 * sends the matrix, colours, centre, radius and expansion anew each time. The setters in the
 * header therefore need only store their value.
 */
#include "engine/scene/LayerRadialGradient.h"

#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"

namespace engine {

LayerRadialGradient::LayerRadialGradient() {
    PipelineDescriptor& pipeline = _customCommand.getPipelineDescriptor();
    pipeline.programState = new backend::ProgramState(position_vert, layer_radialGradient_frag);
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT2, 0);
    pipeline.vertexLayout.setLayout(sizeof(Vec2), backend::VertexStepMode::VERTEX);

    // Four corners drawn as a strip need no index buffer: corners 0, 1 and 2 make one triangle,
    // and 1, 2 and 3 the other.
    _customCommand.createVertexBuffer(sizeof(Vec2), 4, backend::BufferUsage::STATIC);
    _customCommand.setDrawType(CustomCommand::DrawType::ARRAY);
    _customCommand.setPrimitiveType(backend::PrimitiveType::TRIANGLE_STRIP);
}

LayerRadialGradient::~LayerRadialGradient() {
    _customCommand.getPipelineDescriptor().programState->release();
}

LayerRadialGradient* LayerRadialGradient::create() {
    return create(Color4B::BLACK, Color4B::BLACK, 0, Vec2::ZERO, 0);
}

LayerRadialGradient* LayerRadialGradient::create(const Color4B& start, const Color4B& end, float radius,
                                                 const Vec2& center, float expand) {
    auto* layer = new LayerRadialGradient;
    return finishCreate(layer, layer->initWithColor(start, end, radius, center, expand));
}

bool LayerRadialGradient::initWithColor(const Color4B& start, const Color4B& end, float radius,
                                        const Vec2& center, float expand) {
    if (!Layer::init())
        return false;
    _startColor = start;
    _endColor = end;
    _radius = radius;
    _center = center;
    _expand = expand;
    return true;
}

void LayerRadialGradient::setContentSize(const Size& contentSize) {
    Layer::setContentSize(contentSize);
    const Vec2 corners[] = {{0, 0}, {contentSize.width, 0}, {0, contentSize.height}, contentSize};
    // The corners stay untransformed, so moving the layer needs no new upload; the matrix set in
    // draw places them.
    _customCommand.updateVertexBuffer(corners, sizeof corners);
}

void LayerRadialGradient::draw(Renderer* renderer, const Mat4& transform, std::uint32_t) {
    _customCommand.init(_globalZOrder, _blendFunc);
    // The command is queued by address, so the uniforms set below still count when the renderer
    // runs it.
    renderer->addCommand(&_customCommand);

    backend::ProgramState* state = _customCommand.getPipelineDescriptor().programState;
    // Passes on the bytes of the value as they are, so its type must have the layout of the
    // uniform. That is why the byte colours are turned into Color4F first.
    const auto set = [state](const char* uniform, const auto& value) {
        state->setUniform(state->getUniformLocation(uniform), &value, sizeof value);
    };
    set("u_MVPMatrix", _director->getMatrix(PROJECTION_STACK) * transform);
    set("u_startColor", Color4F(_startColor));
    set("u_endColor", Color4F(_endColor));
    set("u_center", _center);
    set("u_radius", _radius);
    set("u_expand", _expand);
}

} // namespace engine
