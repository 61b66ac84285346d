#pragma once

#include "platform/metal/CompletionThread.h"

#include <functional>
#include <memory>
#include <vector>

namespace metal {

class CAMetalLayer;
class CommandQueue;
class Texture;

/// Work that takes effect after that of the command buffers enqueued earlier, even when it is given while
/// they are still open. Drawing alone takes effect at once, so a frame is to be the first in line.
class CommandBuffer : public std::enable_shared_from_this<CommandBuffer> {
public:
    explicit CommandBuffer(CommandQueue& queue) : _queue(queue) {}

    /// Fixes the place in line; commit does it otherwise.
    void enqueue();

    void generateMipmaps(std::shared_ptr<Texture> texture);
    /// Copies level 0, slice 0. The textures have the same format and size.
    void copy(std::shared_ptr<const Texture> source, std::shared_ptr<Texture> destination);

    /// Shows the picture after all other work, unless the window shows one like it.
    void presentDrawable(std::shared_ptr<CAMetalLayer> layer, std::shared_ptr<Texture> drawable);
    /// The handler runs on a thread of its own when the GPU has finished.
    void addCompletedHandler(std::function<void()> handler) { _handlers.push_back(std::move(handler)); }

    /// Returns at once. Nothing can be added afterwards.
    void commit();

private:
    void perform(std::function<void()> work);
    void doWork();
    void finish();

    CommandQueue& _queue;
    std::vector<std::function<void()>> _work; ///< what waits for earlier command buffers
    std::shared_ptr<CAMetalLayer> _layer;
    std::shared_ptr<Texture> _drawable;
    CompletionThread::Handlers _handlers;
    bool _isEnqueued = false;
    bool _isCommitted = false;
};

} // namespace metal
