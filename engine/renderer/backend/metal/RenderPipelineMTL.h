/*
 * Holds a finished Metal pipeline state together with the uniform bytes of its two shader stages,
 * so that drawing code can get all three from one object. There are no setters: another program,
 * layout or blend state takes another pipeline.
 */
#pragma once

#include "engine/renderer/backend/RenderPipeline.h"
#include "engine/renderer/backend/metal/ShaderModuleMTL.h"

namespace metal {
class RenderPipelineState;
}

namespace engine::backend {

struct RenderPipelineDescriptor;

class RenderPipelineMTL : public RenderPipeline {
public:
    RenderPipelineMTL(metal::Device& mtlDevice, const RenderPipelineDescriptor& descriptor);

    /// Null when it could not be made, which the log tells. Draws do nothing then.
    const std::shared_ptr<metal::RenderPipelineState>& getMTLRenderPipelineState() const {
        return _mtlRenderPipelineState;
    }
    // Taken from the vertex shader module at construction, as its neighbour is from the fragment
    // one.
    const ShaderModuleMTL::UniformBytes& getVertexUniformBuffer() const { return _vertexUniformBuffer; }
    const ShaderModuleMTL::UniformBytes& getFragmentUniformBuffer() const { return _fragmentUniformBuffer; }

private:
    std::shared_ptr<metal::RenderPipelineState> _mtlRenderPipelineState;
    ShaderModuleMTL::UniformBytes _vertexUniformBuffer;
    ShaderModuleMTL::UniformBytes _fragmentUniformBuffer;
};

} // namespace engine::backend
