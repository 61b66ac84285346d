#pragma once

#include "engine/images/PixelFormat.h"
#include "engine/renderer/backend/DepthStencilState.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

struct PipelineDescriptor;

namespace backend {
class Program;
class RenderPipeline;
} // namespace backend

/// The GPU's pipelines and depth-stencil states, made once for each combination that is drawn with.
class RenderPipelineCache {
public:
    struct AttachmentFormats {
        backend::PixelFormat color = backend::PixelFormat::AUTO;
        backend::PixelFormat depth = backend::PixelFormat::NONE;
        backend::PixelFormat stencil = backend::PixelFormat::NONE;
    };

    RenderPipelineCache() = default;
    ~RenderPipelineCache();
    RenderPipelineCache(const RenderPipelineCache&) = delete;
    RenderPipelineCache& operator=(const RenderPipelineCache&) = delete;

    backend::RenderPipeline* getRenderPipeline(const PipelineDescriptor& descriptor,
                                               const AttachmentFormats& formats);
    backend::DepthStencilState* getDepthStencilState(const backend::DepthStencilDescriptor& descriptor);

private:
    static constexpr std::size_t MAX_ATTRIBUTES = 32;

    /// Everything that tells one pipeline from another. It has no padding, so that its bytes can be hashed.
    struct Key {
        backend::Program* program = nullptr;
        /// One word for each attribute, at its location in the shader.
        std::array<std::uint32_t, MAX_ATTRIBUTES> attributes{};
        std::int32_t colorFormat = 0;
        std::int32_t depthFormat = 0;
        std::int32_t stencilFormat = 0;
        std::uint32_t blendEnabled = 0;
        std::uint32_t writeMask = 0;
        std::uint32_t rgbBlendOperation = 0;
        std::uint32_t alphaBlendOperation = 0;
        std::uint32_t sourceRGBBlendFactor = 0;
        std::uint32_t destinationRGBBlendFactor = 0;
        std::uint32_t sourceAlphaBlendFactor = 0;
        std::uint32_t destinationAlphaBlendFactor = 0;
        std::uint32_t reserved = 0;

        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        std::size_t operator()(const Key& key) const;
    };

    static Key makeKey(const PipelineDescriptor& descriptor, const AttachmentFormats& formats);

    std::unordered_map<Key, backend::RenderPipeline*, KeyHash> _pipelines;
    std::vector<std::pair<backend::DepthStencilDescriptor, backend::DepthStencilState*>> _depthStencilStates;
};

} // namespace engine
