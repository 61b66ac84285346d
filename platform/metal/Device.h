#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

struct GLFWmonitor;
struct GLFWwindow;

namespace metal {

class Buffer;
class CompletionThread;
class Frame;
class Function;
class Program;
class RenderPipelineState;
class SamplerState;
class Texture;
struct RenderPipelineDescriptor;
struct SamplerDescriptor;
struct ShaderTranslation;
struct TextureDescriptor;

/// The GPU, reached through OpenGL 3.3. Its context belongs to a hidden window, so that what is made here
/// outlives any window shown. It stays current on the main thread, where all of this is used unless said
/// otherwise.
class Device {
public:
    /// Null where there is no display or no such OpenGL. The device lives as long as the process.
    static Device* systemDefault();

    /// Opens a window that a CAMetalLayer can show pictures in. GLFW's hints on the window itself are the
    /// caller's, to be set after the device was first asked for. Null on failure.
    GLFWwindow* newWindow(int width, int height, const char* title, GLFWmonitor* monitor);

    const std::string& name() const { return _name; }
    bool supportsFeatureSet(int featureSet) const;
    bool isDepth24Stencil8PixelFormatSupported() const { return true; }
    /// What the GPU offers, up to the longest side that pictures have.
    int maxTextureSize() const { return _maxTextureSize; }

    // Each of these returns null on failure.
    std::shared_ptr<Buffer> newBuffer(std::size_t length);
    std::shared_ptr<Texture> newTexture(const TextureDescriptor& descriptor);
    std::shared_ptr<SamplerState> newSamplerState(const SamplerDescriptor& descriptor);
    std::shared_ptr<Function> newFunction(const ShaderTranslation& shader, std::string& error);
    std::shared_ptr<RenderPipelineState> newRenderPipelineState(const RenderPipelineDescriptor& descriptor,
                                                                std::string& error);

    /// Runs a deletion on the main thread later, or never when the process is ending. Any thread may call it.
    static void discard(std::function<void()> deletion);

private:
    friend class CAMetalLayer;
    friend class CommandBuffer;
    friend class RenderCommandEncoder;
    friend class RenderPipelineState;
    friend class Texture;

    Device(GLFWwindow* context, GLFWwindow* completionContext);

    void runWhenFinished(std::vector<std::function<void()>> handlers);
    void deleteDiscarded();
    void close();

    GLFWwindow* _context;
    std::unique_ptr<CompletionThread> _completionThread;
    unsigned int _indexBuffer = 0; ///< holds the indices of one draw after the other
    std::unique_ptr<Frame> _frame; ///< what is drawn into a window's picture
    unsigned int _exposures = 0;   ///< how often a window has lost its picture
    std::string _name;
    int _maxTextureSize = 0;
    std::map<std::pair<const Function*, const Function*>, std::weak_ptr<Program>> _programs;
};

} // namespace metal
