#pragma once

#include "engine/math/Mat4.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/RenderCommand.h"

#include <cstdint>

namespace engine {

class Texture2D;
struct V3F_C4B_T2F;

namespace backend {
class Program;
class TextureBackend;
} // namespace backend

/// Textured triangles that the renderer draws together with their neighbours of the same material.
class TrianglesCommand : public RenderCommand {
public:
    /// Points into arrays of the command's owner.
    struct Triangles {
        V3F_C4B_T2F* verts = nullptr;
        const unsigned short* indices = nullptr;
        unsigned int vertCount = 0;
        unsigned int indexCount = 0;
    };

    TrianglesCommand() : RenderCommand(Type::TRIANGLES_COMMAND) {}

    /// The pipeline descriptor's program state is set before.
    void init(float globalZOrder, Texture2D* texture, const BlendFunc& blendType, const Triangles& triangles,
              const Mat4& mv, unsigned int flags);

    /// Equal for commands with the same texture, program and blend function.
    std::uint32_t getMaterialID() const { return _materialID; }
    const Triangles& getTriangles() const { return _triangles; }
    unsigned int getVertexCount() const { return _triangles.vertCount; }
    unsigned int getIndexCount() const { return _triangles.indexCount; }
    const V3F_C4B_T2F* getVertices() const { return _triangles.verts; }
    const unsigned short* getIndices() const { return _triangles.indices; }
    const Mat4& getModelView() const { return _mv; }

private:
    void generateMaterialID();

    std::uint32_t _materialID = 0;
    Triangles _triangles;
    Mat4 _mv;
    BlendFunc _blendType = BlendFunc::DISABLE;
    backend::Program* _program = nullptr;
    backend::TextureBackend* _texture = nullptr;
};

} // namespace engine
