#pragma once

#include "engine/renderer/backend/Types.h"

namespace engine {

class Texture2D;

namespace backend {
class ProgramState;
}

/// Fills what all programs for textured vertices take: the projection, the texture, and the texture that
/// holds its alpha channel.
class TextureUniforms {
public:
    void locate(const backend::ProgramState& programState);
    /// The projection is the director's current one.
    void setProjection(backend::ProgramState& programState) const;
    void setTexture(backend::ProgramState& programState, const Texture2D* texture) const;

private:
    backend::UniformLocation _mvpMatrix;
    backend::UniformLocation _texture;
    backend::UniformLocation _alphaTexture;
};

} // namespace engine
