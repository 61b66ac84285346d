#pragma once

#include "engine/renderer/QuadCommand.h"
#include "engine/sprites/TextureUniforms.h"

namespace engine {

class Renderer;
class TextureAtlas;

/// Draws the quads of a texture atlas in one call.
class AtlasCommand {
public:
    AtlasCommand() = default;
    ~AtlasCommand();
    AtlasCommand(const AtlasCommand&) = delete;
    AtlasCommand& operator=(const AtlasCommand&) = delete;

    /// Come before the first drawing. The first returns the program state that it has made.
    backend::ProgramState* setShaders(const char* vertexSource, const char* fragmentSource);
    void setProgramState(backend::ProgramState* programState);

    /// Queues the first quads of the atlas, as far as they are in use.
    void draw(Renderer* renderer, TextureAtlas* atlas, std::int64_t quads, const BlendFunc& blendFunc,
              float globalZOrder, const Mat4& transform, std::uint32_t flags);

private:
    backend::ProgramState* _programState = nullptr;
    TextureUniforms _uniforms;
    QuadCommand _quadCommand;
};

} // namespace engine
