/*
 * Passes the projection and the textures to a program state. locate has to run before the setters,
 * since they use the locations it stores.
 */
#include "engine/sprites/TextureUniforms.h"

#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/ProgramState.h"

namespace engine {

void TextureUniforms::locate(const backend::ProgramState& programState) {
    _mvpMatrix = programState.getUniformLocation("u_MVPMatrix");
    _texture = programState.getUniformLocation("u_texture");
    _alphaTexture = programState.getUniformLocation("u_texture1");
}

void TextureUniforms::setProjection(backend::ProgramState& programState) const {
    const Mat4& projection = Director::getInstance()->getMatrix(PROJECTION_STACK);
    programState.setUniform(_mvpMatrix, projection.m, sizeof projection.m);
}

void TextureUniforms::setTexture(backend::ProgramState& programState, const Texture2D* texture) const {
    // Without a backend texture nothing is set, so the program state keeps what it had.
    if (!texture || !texture->getBackendTexture())
        return;
    programState.setTexture(_texture, 0, texture->getBackendTexture());
    // The alpha texture takes slot 1, beside the colours in slot 0.
    if (texture->getAlphaTextureName())
        programState.setTexture(_alphaTexture, 1, texture->getAlphaTexture()->getBackendTexture());
}

} // namespace engine
