#pragma once

#include "platform/metal/DepthStencilState.h"
#include "platform/metal/Types.h"

#include <array>
#include <map>
#include <memory>
#include <vector>

namespace metal {

class RenderPipelineState;
class SamplerState;
class Texture;

/// One draw with all that its pixels depend on, so that it can wait, and be compared with another.
struct Draw {
    struct Sampled {
        std::shared_ptr<const Texture> texture;
        std::shared_ptr<const SamplerState> sampler;
        std::uint64_t version = 0; ///< of the texture's pixels
        bool operator==(const Sampled&) const = default;
    };
    struct Rectangle {
        int x, y;
        unsigned int width, height;
        bool operator==(const Rectangle&) const = default;
    };

    void carryOut() const;
    bool operator==(const Draw&) const = default;

    std::shared_ptr<const RenderPipelineState> pipeline;
    Rectangle viewport{};
    Rectangle scissor{};
    CullMode cullMode = CullMode::None;
    Winding frontFacingWinding = Winding::Clockwise;
    DepthStencilState depthStencil;
    std::uint32_t frontReference = 0;
    std::uint32_t backReference = 0;
    std::array<std::vector<char>, 2> uniforms; ///< by stage
    std::map<unsigned int, Sampled> textures;  ///< by unit

    PrimitiveType type = PrimitiveType::Triangle;
    std::size_t vertexCount = 0;
    std::vector<char> vertices;
    std::vector<std::uint32_t> indices; ///< none when the vertices are drawn as they stand
};

} // namespace metal
