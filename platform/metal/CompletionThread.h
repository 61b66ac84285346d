#pragma once

#include "platform/metal/Types.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

struct GLFWwindow;

namespace metal {

/// Waits for the GPU and runs what is to happen when it has finished, in the order of the work. The context
/// is the thread's own, so that handlers can read textures.
class CompletionThread {
public:
    using Handlers = std::vector<std::function<void()>>;

    explicit CompletionThread(GLFWwindow* context);
    /// Runs all handlers first.
    ~CompletionThread();

    /// The handlers run once the GPU has passed the fence, which the thread deletes.
    void add(GLsync fence, Handlers handlers);

private:
    struct Work {
        GLsync fence;
        Handlers handlers;
    };

    void run(GLFWwindow* context);

    std::mutex _mutex; ///< guards the two below
    std::deque<Work> _work;
    bool _isEnding = false;
    std::condition_variable _changed;
    std::thread _thread;
};

} // namespace metal
