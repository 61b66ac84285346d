/*
 * Makes command buffers, which join the line only when enqueued or committed.
 */
#include "platform/metal/CommandQueue.h"

#include "platform/metal/CommandBuffer.h"

namespace metal {

std::shared_ptr<CommandBuffer> CommandQueue::commandBuffer() {
    return std::make_shared<CommandBuffer>(*this);
}

} // namespace metal
