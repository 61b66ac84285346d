/*
 * Sets up the hidden window's context and a second one that shares its objects for the completion
 * thread, then makes windows, textures, shaders and pipelines. The constructor leaves buffers and
 * settings in place that later draws rely on. Deletions come in through discard, wait under a
 * mutex, and run in deleteDiscarded when a texture is made or a command buffer finishes. At exit,
 * close first joins the completion thread, then drops the deletions still waiting and turns away
 * later ones.
 */
#include "platform/metal/Device.h"

#include "platform/metal/Buffer.h"
#include "platform/metal/CompletionThread.h"
#include "platform/metal/Display.h"
#include "platform/metal/Frame.h"
#include "platform/metal/Function.h"
#include "platform/metal/Program.h"
#include "platform/metal/RenderPipelineState.h"
#include "platform/metal/SamplerState.h"
#include "platform/metal/Texture.h"

#include <GLFW/glfw3.h>

#include <algorithm>
#include <cstdlib>
#include <mutex>

namespace metal {

namespace {

/// Deletions that wait for the main thread. Never destroyed, since static objects discard theirs last of all.
struct Discarded {
    std::mutex mutex; ///< guards the two below
    std::vector<std::function<void()>> deletions;
    bool isClosed = false;
};

Discarded& discarded() {
    static Discarded& instance = *new Discarded;
    return instance;
}

// Sets only hints on the context and its depth and stencil bits, so a caller's hints on the window
// itself still hold. The window needs no depth or stencil, as it only receives a finished colour
// picture.
GLFWwindow* newContext(int width, int height, const char* title, GLFWmonitor* monitor, GLFWwindow* share) {
    const int hints[][2] = {
        {GLFW_CLIENT_API, GLFW_OPENGL_API},
        {GLFW_CONTEXT_VERSION_MAJOR, 3},
        {GLFW_CONTEXT_VERSION_MINOR, 3},
        {GLFW_OPENGL_PROFILE, GLFW_OPENGL_CORE_PROFILE},
        {GLFW_OPENGL_FORWARD_COMPAT, GLFW_TRUE},
        {GLFW_DEPTH_BITS, 0},
        {GLFW_STENCIL_BITS, 0},
    };
    for (const auto& [hint, value] : hints)
        glfwWindowHint(hint, value);
    return glfwCreateWindow(width, height, title, monitor, share);
}

constexpr std::size_t MAX_BUFFER_LENGTH = std::size_t{1} << 30; // no GPU would hold more

/// Null when the GPU could not make the object, for want of memory in most cases.
template <class T, class... Arguments>
std::shared_ptr<T> make(Arguments&&... arguments) {
    // Clears errors left by earlier calls, so that the check below sees only those of the
    // constructor.
    while (glGetError() != GL_NO_ERROR) {
    }
    auto object = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    return glGetError() == GL_NO_ERROR ? object : nullptr;
}

} // namespace

// Runs the setup on the first call only. A null result is kept too, so later calls do not try
// again.
Device* Device::systemDefault() {
    static Device* const device = []() -> Device* {
        if (!connectToDisplay())
            return nullptr;
        glfwDefaultWindowHints();
        glfwWindowHint(GLFW_VISIBLE, GLFW_FALSE);
        GLFWwindow* context = newContext(1, 1, "", nullptr, nullptr);
        GLFWwindow* completionContext = context ? newContext(1, 1, "", nullptr, context) : nullptr;
        // GLFW keeps hints between windows; without this, the next window would be hidden as well.
        glfwDefaultWindowHints();
        return completionContext ? new Device(context, completionContext) : nullptr;
    }();
    return device;
}

Device::Device(GLFWwindow* context, GLFWwindow* completionContext)
    : _context(context), _frame(std::make_unique<Frame>()) {
    glfwMakeContextCurrent(context);
    _name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &_maxTextureSize);
    // A GPU that offers 32768 is reported as 16384, one that offers 8192 as 8192.
    _maxTextureSize = std::min(_maxTextureSize, 16384);

    // These two stay bound: what is drawn into, and the vertices of one draw after the other.
    GLuint framebuffer;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    GLuint vertexBuffer;
    glGenBuffers(1, &vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glGenBuffers(1, &_indexBuffer);
    // Lets the vertex shader set the size of points.
    glEnable(GL_PROGRAM_POINT_SIZE);
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    glDisable(GL_DITHER);
    // Pictures are drawn upside down, points too.
    glPointParameteri(GL_POINT_SPRITE_COORD_ORIGIN, GL_LOWER_LEFT);

    _completionThread = std::make_unique<CompletionThread>(completionContext);
    // Nothing deletes the device, so closing hangs on exit. Static objects completed before this
    // point are destroyed after close has run, and what they discard is then dropped.
    std::atexit([] { systemDefault()->close(); });
}

void Device::close() {
    // The driver ends with the process, and would do so under the thread's feet.
    _completionThread.reset();
    // Locked only after the join, because one of the last handlers may call discard, which needs
    // this mutex.
    const std::lock_guard lock(discarded().mutex);
    discarded().isClosed = true;
    discarded().deletions.clear();
}

GLFWwindow* Device::newWindow(int width, int height, const char* title, GLFWmonitor* monitor) {
    GLFWwindow* window = newContext(width, height, title, monitor, _context);
    if (window) {
        // The swap interval belongs to the current context, so the window's is made current for a
        // moment. The device's must be back before any other OpenGL call.
        glfwMakeContextCurrent(window);
        glfwSwapInterval(1);
        glfwMakeContextCurrent(_context);
        // A new count makes Frame::looksLike fail, so the next frame is drawn and shown even if
        // its content is the same.
        glfwSetWindowRefreshCallback(window, [](GLFWwindow*) { ++systemDefault()->_exposures; });
    }
    return window;
}

bool Device::supportsFeatureSet(int featureSet) const {
    return featureSet >= 10000 && featureSet <= 10005;
}

std::shared_ptr<Buffer> Device::newBuffer(std::size_t length) {
    // Exactly 2^30 bytes, 1 GiB, is still allowed; one more gives null.
    return length <= MAX_BUFFER_LENGTH ? std::make_shared<Buffer>(length) : nullptr;
}

std::shared_ptr<Texture> Device::newTexture(const TextureDescriptor& descriptor) {
    // What the waiting deletions free can then serve the new texture.
    deleteDiscarded();
    return make<Texture>(descriptor);
}

std::shared_ptr<SamplerState> Device::newSamplerState(const SamplerDescriptor& descriptor) {
    return make<SamplerState>(descriptor);
}

std::shared_ptr<Function> Device::newFunction(const ShaderTranslation& shader, std::string& error) {
    auto function = std::make_shared<Function>(shader, error);
    // Success is judged by the error text alone, so the caller has to pass in an empty string.
    return error.empty() ? function : nullptr;
}

std::shared_ptr<RenderPipelineState>
Device::newRenderPipelineState(const RenderPipelineDescriptor& descriptor, std::string& error) {
    if (!descriptor.vertexFunction || !descriptor.fragmentFunction) {
        error = "a function is missing";
        return nullptr;
    }
    // Pipelines with the same two functions share one program while any of them keeps it alive.
    // The map holds it weakly, so an expired entry is simply filled again.
    std::weak_ptr<Program>& known =
        _programs[{descriptor.vertexFunction.get(), descriptor.fragmentFunction.get()}];
    std::shared_ptr<Program> program = known.lock();
    if (!program) {
        program = std::make_shared<Program>(descriptor.vertexFunction, descriptor.fragmentFunction, error);
        if (!error.empty())
            return nullptr;
        // Stored only after success, so a failed pair is tried anew next time.
        known = program;
    }
    return std::make_shared<RenderPipelineState>(std::move(program), descriptor);
}

void Device::runWhenFinished(std::vector<std::function<void()>> handlers) {
    if (handlers.empty())
        return;
    if (!_completionThread) {
        for (const auto& handler : handlers)
            handler();
        return;
    }
    const GLsync fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    // The fence is waited for in another context, which cannot flush this one; unflushed, it might
    // never be reached.
    glFlush();
    _completionThread->add(fence, std::move(handlers));
}

void Device::discard(std::function<void()> deletion) {
    const std::lock_guard lock(discarded().mutex);
    if (!discarded().isClosed)
        discarded().deletions.push_back(std::move(deletion));
}

void Device::deleteDiscarded() {
    std::vector<std::function<void()>> deletions;
    {
        const std::lock_guard lock(discarded().mutex);
        // Takes the list out so that the deletions run without the lock. One that calls discard
        // would otherwise lock the mutex twice; its deletion now waits for the next round.
        deletions.swap(discarded().deletions);
    }
    for (const auto& deletion : deletions)
        deletion();
}

} // namespace metal
