/*
 * Fills a command with the geometry and state of one draw and derives a material number from
 * texture, program and blend function. The number is recomputed only when one of these differs
 * from the previous init, so a command that is reused with the same material skips the hashing.
 */
#include "engine/renderer/TrianglesCommand.h"

#include "engine/base/Log.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/ProgramState.h"

#include <xxhash.h>

namespace engine {

void TrianglesCommand::init(float globalZOrder, Texture2D* texture, const BlendFunc& blendType,
                            const Triangles& triangles, const Mat4& mv, unsigned int flags) {
    RenderCommand::init(globalZOrder, mv, flags);

    _triangles = triangles;
    // Only whole triangles are kept: 10 indices leave an excess of 1 and become 9.
    if (const unsigned int excess = _triangles.indexCount % 3) {
        _triangles.indexCount -= excess;
        log("Resize indexCount from %d to %d, size must be multiple times of 3", triangles.indexCount,
            _triangles.indexCount);
    }
    _mv = mv;

    backend::Program* program = _pipelineDescriptor.programState->getProgram();
    backend::TextureBackend* backendTexture = texture->getBackendTexture();
    if (program == _program && backendTexture == _texture && blendType == _blendType)
        return;

    _program = program;
    _texture = backendTexture;
    _blendType = blendType;
    _pipelineDescriptor.setBlendFunc(blendType);
    generateMaterialID();
}

void TrianglesCommand::generateMaterialID() {
    const struct {
        backend::TextureBackend* texture;
        backend::Program* program;
        BlendFunc blendType;
    } material{_texture, _program, _blendType};
    // Padding bytes have no defined value, so equal materials could get different numbers.
    static_assert(sizeof(material) == 24, "padding would be hashed too");
    _materialID = XXH32(&material, sizeof(material), 0);
}

} // namespace engine
