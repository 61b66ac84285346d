/*
 * Passes fences and handlers to a thread through a deque under one mutex. The destructor sets
 * _isEnding and joins, and run leaves its loop only once the deque is empty.
 */
#include "platform/metal/CompletionThread.h"

#include <GLFW/glfw3.h>

namespace metal {

// _thread is the last member, so the others exist before run uses them.
CompletionThread::CompletionThread(GLFWwindow* context) : _thread([this, context] { run(context); }) {}

CompletionThread::~CompletionThread() {
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_one();
    _thread.join();
}

void CompletionThread::add(GLsync fence, Handlers handlers) {
    {
        const std::lock_guard lock(_mutex);
        _work.push_back({fence, std::move(handlers)});
    }
    _changed.notify_one();
}

void CompletionThread::run(GLFWwindow* context) {
    glfwMakeContextCurrent(context);
    std::unique_lock lock(_mutex);
    for (;;) {
        _changed.wait(lock, [this] { return _isEnding || !_work.empty(); });
        if (_work.empty())
            break;
        Work work = std::move(_work.front());
        _work.pop_front();

        // Without the lock, add need not wait for the GPU or a handler.
        lock.unlock();
        glClientWaitSync(work.fence, 0, GL_TIMEOUT_IGNORED);
        glDeleteSync(work.fence);
        for (const auto& handler : work.handlers)
            handler();
        // Otherwise what the handlers hold would be destroyed under the lock.
        work.handlers.clear();
        lock.lock();
    }
    glfwMakeContextCurrent(nullptr);
}

} // namespace metal
