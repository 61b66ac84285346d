#pragma once

#include <deque>
#include <memory>

namespace metal {

class CommandBuffer;

/// Keeps command buffers in the order in which their work takes effect.
class CommandQueue {
public:
    std::shared_ptr<CommandBuffer> commandBuffer();

private:
    friend class CommandBuffer;

    /// Until they are committed, and those before them too.
    std::deque<std::shared_ptr<CommandBuffer>> _enqueued;
};

} // namespace metal
