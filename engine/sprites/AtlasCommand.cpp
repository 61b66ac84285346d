/*
 * Keeps a program state, its uniform locations and one quad command together, and queues that
 * command for an atlas. A program state has to be set before draw, which writes the projection and
 * texture into it.
 */
#include "engine/sprites/AtlasCommand.h"

#include "engine/base/Assert.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/backend/ProgramState.h"

#include <algorithm>

namespace engine {

AtlasCommand::~AtlasCommand() {
    if (_programState)
        _programState->release();
}

backend::ProgramState* AtlasCommand::setShaders(const char* vertexSource, const char* fragmentSource) {
    auto* programState = new backend::ProgramState(vertexSource, fragmentSource);
    setProgramState(programState);
    // Gives up the reference from new; the one taken by setProgramState remains, so the caller
    // gets a pointer it does not own.
    programState->release();
    return _programState;
}

void AtlasCommand::setProgramState(backend::ProgramState* programState) {
    ENGINE_ASSERT(programState != nullptr, "argument should not be nullptr");
    replaceHeld(_programState, programState);
    // Locations belong to one program, so they are looked up again with each new state.
    _uniforms.locate(*programState);
    PipelineDescriptor& pipeline = _quadCommand.getPipelineDescriptor();
    pipeline.programState = programState;
    pipeline.setSpriteVertexLayout();
}

void AtlasCommand::draw(Renderer* renderer, TextureAtlas* atlas, std::int64_t quads,
                        const BlendFunc& blendFunc, float globalZOrder, const Mat4& transform,
                        std::uint32_t flags) {
    // Asking for 10 quads of an atlas that uses 6 draws 6; zero or fewer queue nothing.
    quads = std::min(quads, atlas->getTotalQuads());
    if (quads <= 0)
        return;
    _uniforms.setProjection(*_programState);
    _uniforms.setTexture(*_programState, atlas->getTexture());
    _quadCommand.init(globalZOrder, atlas->getTexture(), blendFunc, atlas->getQuads(), quads, transform,
                      flags);
    renderer->addCommand(&_quadCommand);
}

} // namespace engine
