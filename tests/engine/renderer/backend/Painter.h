#pragma once

#include "engine/renderer/backend/BlendState.h"
#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/CommandBuffer.h"
#include "engine/renderer/backend/DepthStencilState.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/renderer/backend/RenderPassDescriptor.h"
#include "engine/renderer/backend/Texture2DBackend.h"

#include <array>
#include <future>
#include <memory>
#include <string>
#include <vector>

namespace engine::backend {

struct Release {
    void operator()(Ref* object) const { object->release(); }
};
template <class T>
using Owned = std::unique_ptr<T, Release>;

using Pixel = std::array<unsigned char, 4>;

/// Pixels that are delivered from another thread, the top row first.
class Picture {
public:
    PixelCallback receiver();
    const std::vector<Pixel>& pixels();
    /// A letter for each pixel: R, G or B after its first channel that is not 0, else a dot.
    std::vector<std::string> rows();

private:
    std::promise<void> _delivered;
    std::future<void> _isDelivered = _delivered.get_future();
    std::vector<Pixel> _pixels;
    std::size_t _width = 0;
};

Owned<Texture2DBackend> newTexture(PixelFormat format, std::uint32_t width, std::uint32_t height,
                                   TextureUsage usage = TextureUsage::READ);

/// A program state with the identity as its matrix.
Owned<ProgramState> newProgramState(const char* vertexShader, const char* fragmentShader);
void setUniform(ProgramState& state, const char* name, const std::vector<float>& value);
Owned<ProgramState> newColorState(const std::vector<float>& color);

/// Draws one rectangle with each call, with what is set here.
class Painter {
public:
    struct Vertex {
        float x, y;
        float u, v;
        Pixel color{255, 255, 255, 255};
    };

    Painter();

    void draw(ProgramState& programState);

    Owned<CommandBuffer> commands;
    RenderPassDescriptor pass;
    std::array<int, 4> viewport{0, 0, 4, 4};
    std::array<float, 4> scissor{0, 0, 4, 4};
    DepthStencilDescriptor depthStencil;
    /// Four corners in clip space, which fill the viewport at first.
    Owned<Buffer> vertices;
};

} // namespace engine::backend
