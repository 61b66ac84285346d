/*
 * Marks the pixels inside or outside a shape with one bit of the stencil buffer, then lets drawing
 * through only where that bit and those of the enclosing clips are set. onBeforeVisit only queues
 * a quad while the scene is visited; the state changes come later, when the render queue reaches
 * the callbacks. The state saved before the quad gives the enclosing bits and is what onAfterVisit
 * puts back, so nested clips have to close in the reverse order of opening.
 */
#include "engine/renderer/StencilStateManager.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/math/Color.h"
#include "engine/math/Mat4.h"
#include "engine/math/Vec2.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"

#include <iterator>
#include <utility>

namespace engine {

namespace {

constexpr int STENCIL_BITS = 8;

Renderer& renderer() {
    return *Director::getInstance()->getRenderer();
}

} // namespace

int StencilStateManager::s_layer = -1;

StencilStateManager::StencilStateManager()
    : _programState(new backend::ProgramState(positionUColor_vert, positionUColor_frag)) {
    // With an identity matrix the corners at -1 and 1 are clip space coordinates already, so the
    // quad covers the viewport wherever the camera is.
    _programState->setUniform(_programState->getUniformLocation("u_MVPMatrix"), Mat4::IDENTITY.m,
                              sizeof(Mat4::IDENTITY.m));
    _programState->setUniform(_programState->getUniformLocation("u_color"), &Color4F::WHITE, sizeof(Color4F));

    PipelineDescriptor& pipeline = _quadCommand.getPipelineDescriptor();
    pipeline.programState = _programState;
    pipeline.setVertexAttribute("a_position", backend::VertexFormat::FLOAT2, 0);
    pipeline.vertexLayout.setLayout(sizeof(Vec2), backend::VertexStepMode::VERTEX);

    const Vec2 vertices[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    _quadCommand.createVertexBuffer(sizeof(Vec2), std::size(vertices), backend::BufferUsage::STATIC);
    _quadCommand.updateVertexBuffer(vertices, sizeof(vertices));
    const unsigned short indices[] = {0, 1, 2, 0, 2, 3};
    _quadCommand.createIndexBuffer(backend::IndexFormat::U_SHORT, std::size(indices),
                                   backend::BufferUsage::STATIC);
    _quadCommand.updateIndexBuffer(indices, sizeof(indices));
}

StencilStateManager::~StencilStateManager() {
    _programState->release();
}

void StencilStateManager::onBeforeVisit(float globalZOrder) {
    // The callback gets a copy, because s_layer may have changed through other clips by the time
    // the quad is drawn.
    const int layer = ++s_layer;
    _quadCommand.init(globalZOrder);
    _quadCommand.setBeforeCallback([this, layer] { onBeforeDrawQuadCmd(layer); });
    _quadCommand.setAfterCallback([this] { onAfterDrawQuadCmd(); });
    renderer().addCommand(&_quadCommand);
}

void StencilStateManager::onBeforeDrawQuadCmd(int layer) {
    Renderer& renderer = engine::renderer();
    _enclosingState = {renderer.getStencilTest(),
                       renderer.getStencilWriteMask(),
                       renderer.getStencilCompareFunction(),
                       renderer.getStencilReferenceValue(),
                       renderer.getStencilReadMask(),
                       renderer.getStencilFailureOperation(),
                       renderer.getStencilPassDepthFailureOperation(),
                       renderer.getStencilDepthPassOperation(),
                       renderer.getDepthWrite()};
    // While a clip is in force its reference value is its whole mask, which holds the bits of the
    // clips around it too.
    _enclosingMask = _enclosingState.stencilTest ? _enclosingState.reference : 0;

    if (layer < STENCIL_BITS) {
        _layerMask = 1u << layer;
    } else {
        // Earlier clips are done with their bits, except those around this one. Take the lowest that is free.
        _layerMask = ~_enclosingMask & (_enclosingMask + 1) & ((1u << STENCIL_BITS) - 1);
        static bool logged = false;
        if (_layerMask == 0 && !std::exchange(logged, true))
            log("engine: StencilStateManager: clips nested deeper than %d have no effect", STENCIL_BITS);
    }

    renderer.setStencilTest(true);
    renderer.setStencilWriteMask(_layerMask);
    renderer.setDepthWrite(false);
    writeLayer(_inverted);
}

void StencilStateManager::onAfterDrawQuadCmd() {
    // The quad has given the bit one value everywhere; the stencil node, drawn next, writes the
    // opposite one over its shape.
    writeLayer(!_inverted);
}

void StencilStateManager::writeLayer(bool value) {
    // NEVER fails the fragments, so no colour is drawn and only the first operation, for stencil
    // failure, takes place. REPLACE writes the reference value, of which the write mask lets this
    // layer's bit through.
    renderer().setStencilCompareFunction(backend::CompareFunction::NEVER, _layerMask, _layerMask);
    renderer().setStencilOperation(value ? backend::StencilOperation::REPLACE
                                         : backend::StencilOperation::ZERO,
                                   backend::StencilOperation::KEEP, backend::StencilOperation::KEEP);
}

void StencilStateManager::onAfterDrawStencil() {
    // Layer 1 inside layer 0 gives 2 | 1 = 3, and a pixel needs both bits. With no bit of its own,
    // a clip leaves just the enclosing mask.
    const unsigned int mask = _layerMask | _enclosingMask;
    renderer().setDepthWrite(_enclosingState.depthWrite);
    renderer().setStencilCompareFunction(backend::CompareFunction::EQUAL, mask, mask);
    renderer().setStencilOperation(backend::StencilOperation::KEEP, backend::StencilOperation::KEEP,
                                   backend::StencilOperation::KEEP);
}

void StencilStateManager::onAfterVisit() {
    // Depth writing isn't restored here because onAfterDrawStencil has done so already.
    const StencilState& state = _enclosingState;
    renderer().setStencilCompareFunction(state.compareFunction, state.reference, state.readMask);
    renderer().setStencilOperation(state.stencilFailure, state.depthFailure, state.pass);
    renderer().setStencilWriteMask(state.writeMask);
    renderer().setStencilTest(state.stencilTest);
    --s_layer;
}

} // namespace engine
