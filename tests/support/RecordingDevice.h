/*
 * Puts a graphics device that works in memory in place of the engine's current one. The engine
 * asks it for buffers, pipelines and command buffers as usual; a command buffer remembers which
 * buffers are set, and each draw call adds a Draw to the list of the device. A test then reads
 * that list and, through its pointers, the bytes of the buffers. The list and the pipeline count
 * only grow here, so a test that looks at a single frame has to clear them itself.
 */
#pragma once

#include "engine/renderer/backend/BlendState.h"
#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/CommandBuffer.h"
#include "engine/renderer/backend/DepthStencilState.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ProgramCache.h"
#include "engine/renderer/backend/RenderPipeline.h"
#include "engine/renderer/backend/ShaderModule.h"
#include "engine/renderer/backend/Texture2DBackend.h"

#include <cstring>
#include <string>
#include <utility>
#include <vector>

namespace engine {

/// Stands in for the GPU while it lives: keeps buffers in memory, draws nothing and writes down what it was
/// to draw.
class RecordingDevice : public backend::Device {
public:
    struct Buffer : backend::Buffer {
        Buffer(std::size_t size, backend::BufferType type, backend::BufferUsage usage)
            : backend::Buffer(size, type, usage), bytes(size) {}

        void updateData(const void* data, std::size_t size) override { updateSubData(data, 0, size); }
        void updateSubData(const void* data, std::size_t offset, std::size_t size) override {
            // The offset and size must stay within the size the buffer was made with, as memcpy
            // does not check. Bytes not yet written are zero.
            std::memcpy(bytes.data() + offset, data, size);
        }
        void usingDefaultStoredData(bool) override {}

        std::vector<unsigned char> bytes;
    };

    // One recorded draw call. It points to the buffers and copies nothing, so it is valid only
    // while they live, and a later update changes the bytes seen through it. The width of an index
    // is not recorded; the reader has to know it to turn the byte offset into an index number.
    struct Draw {
        const Buffer* vertices;
        const Buffer* indices;
        std::size_t start; ///< a byte offset when there are indices
        std::size_t count;
    };

    // The exchange installs this device and keeps the former one. The program cache is emptied
    // after that, so that programs made by the former device are not used with this one.
    RecordingDevice() : _replaced(std::exchange(_instance, this)) {
        backend::ProgramCache::destroyInstance();
    }
    ~RecordingDevice() override {
        // The programs of this device go before the former device returns, or it would be handed
        // them from the cache. Devices that overlap must end in the reverse order of their making,
        // since each puts back what it found.
        backend::ProgramCache::destroyInstance();
        _instance = _replaced;
    }

    // The command buffer writes into the list by reference, so it must not be used after the
    // device is gone. Several command buffers share the one list.
    backend::CommandBuffer* newCommandBuffer() override { return new CommandBuffer(draws); }
    backend::Buffer* newBuffer(std::size_t size, backend::BufferType type,
                               backend::BufferUsage usage) override {
        return new Buffer(size, type, usage);
    }
    backend::TextureBackend* newTexture(const backend::TextureDescriptor& descriptor) override {
        return new Texture(descriptor);
    }
    backend::DepthStencilState*
    createDepthStencilState(const backend::DepthStencilDescriptor& descriptor) override {
        // The create functions return autoreleased objects, which a caller must retain to keep;
        // the new functions leave the first reference to the caller.
        return autoreleased(new DepthStencilState(descriptor));
    }
    backend::BlendState* createBlendState(const backend::BlendDescriptor&) override {
        return autoreleased(new BlendState);
    }
    backend::RenderPipeline* newRenderPipeline(const backend::RenderPipelineDescriptor&) override {
        ++pipelines;
        return new RenderPipeline;
    }
    void setFrameBufferOnly(bool) override {}

    std::vector<Draw> draws;
    int pipelines = 0;

protected:
    // Nothing is compiled: the programs made below only pass their sources to the base class and
    // need no module.
    backend::ShaderModule* newShaderModule(backend::ShaderStage, const std::string&) override {
        return nullptr;
    }
    backend::Program* newProgram(const std::string& vertexShader,
                                 const std::string& fragmentShader) override {
        return new Program(vertexShader, fragmentShader);
    }

private:
    struct BlendState : backend::BlendState {};
    struct RenderPipeline : backend::RenderPipeline {};
    struct DepthStencilState : backend::DepthStencilState {
        explicit DepthStencilState(const backend::DepthStencilDescriptor& descriptor)
            : backend::DepthStencilState(descriptor) {}
    };

    // Reports no uniforms or attributes: both stages share one container that is never filled, and
    // -1 as the highest location agrees with that.
    struct Program : backend::Program {
        Program(const std::string& vertexShader, const std::string& fragmentShader)
            : backend::Program(vertexShader, fragmentShader) {}
        const UniformInfos& getVertexUniformInfos() const override { return uniforms; }
        const UniformInfos& getFragmentUniformInfos() const override { return uniforms; }
        backend::UniformLocation getUniformLocation(const std::string&) const override { return {}; }
        int getMaxVertexLocation() const override { return -1; }
        int getMaxFragmentLocation() const override { return -1; }
        const Attributes& getActiveAttributes() const override { return attributes; }

        UniformInfos uniforms;
        Attributes attributes;
    };

    struct Texture : backend::Texture2DBackend {
        explicit Texture(const backend::TextureDescriptor& descriptor)
            : backend::Texture2DBackend(descriptor) {}
        void updateSamplerDescriptor(const backend::SamplerDescriptor&) override {}
        // The callback is never called, so code that waits for the pixels gets none.
        void getBytes(int, int, int, int, bool, backend::PixelCallback) override {}
        void generateMipmaps() override {}
        void updateData(const std::uint8_t*, std::uint32_t, std::uint32_t, std::uint32_t) override {}
        void updateCompressedData(const std::uint8_t*, std::uint32_t, std::uint32_t, std::size_t,
                                  std::uint32_t) override {}
        void updateSubData(std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t,
                           const std::uint8_t*) override {}
        void updateCompressedSubData(std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t, std::size_t,
                                     std::uint32_t, const std::uint8_t*) override {}
    };

    // Calls about passes, pipelines and state are ignored, so draws of different passes stand in
    // one list, in the order of the calls.
    struct CommandBuffer : backend::CommandBuffer {
        explicit CommandBuffer(std::vector<Draw>& draws) : draws(draws) {}
        void beginFrame() override {}
        void beginRenderPass(const backend::RenderPassDescriptor&) override {}
        void setRenderPipeline(backend::RenderPipeline*) override {}
        void setViewport(int, int, unsigned int, unsigned int) override {}
        void setCullMode(backend::CullMode) override {}
        void setWinding(backend::Winding) override {}
        void setVertexBuffer(unsigned int, backend::Buffer* buffer) override {
            // The cast holds only for buffers that came from newBuffer of a RecordingDevice. The
            // buffer stays set for all following draws until another replaces it.
            vertices = static_cast<Buffer*>(buffer);
        }
        void setProgramState(backend::ProgramState*) override {}
        void setIndexBuffer(backend::Buffer* buffer) override { indices = static_cast<Buffer*>(buffer); }
        void drawArrays(backend::PrimitiveType, std::size_t start, std::size_t count) override {
            // An index buffer may still be set from an earlier draw; null marks that this draw
            // does not use it.
            draws.push_back({vertices, nullptr, start, count});
        }
        void drawElements(backend::PrimitiveType, backend::IndexFormat, std::size_t count,
                          std::size_t offset) override {
            // The engine passes the count first, a Draw has the start first: a count of 6 at
            // offset 12 is stored as start 12, count 6.
            draws.push_back({vertices, indices, offset, count});
        }
        void endRenderPass() override {}
        void endFrame() override {}
        void setLineWidth(float) override {}
        void setScissorRect(bool, float, float, float, float) override {}
        void setDepthStencilState(backend::DepthStencilState*) override {}
        void captureScreen(backend::PixelCallback) override {}

        std::vector<Draw>& draws;
        Buffer* vertices = nullptr;
        Buffer* indices = nullptr;
    };

    template <class T>
    static T* autoreleased(T* object) {
        object->autorelease();
        return object;
    }

    // Not owned, only put back at the end.
    backend::Device* _replaced;
};

} // namespace engine
