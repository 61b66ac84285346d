/*
 * Collects work as functions and runs it once the buffer is at the front of its queue. Work given
 * to the first in line runs at once, while that of the others waits in _work. Commit finishes the
 * leading committed buffers in order, and finish then decides whether the device's frame has to be
 * drawn and shown at all.
 */
#include "platform/metal/CommandBuffer.h"

#include "platform/metal/CAMetalLayer.h"
#include "platform/metal/CommandQueue.h"
#include "platform/metal/Device.h"
#include "platform/metal/Texture.h"

namespace metal {

void CommandBuffer::enqueue() {
    if (!_isEnqueued)
        _queue._enqueued.push_back(shared_from_this());
    _isEnqueued = true;
}

void CommandBuffer::generateMipmaps(std::shared_ptr<Texture> texture) {
    perform([texture = std::move(texture)] { texture->generateMipmaps(); });
}

void CommandBuffer::copy(std::shared_ptr<const Texture> source, std::shared_ptr<Texture> destination) {
    perform([source = std::move(source), destination = std::move(destination)] {
        destination->copyFrom(*source);
    });
}

void CommandBuffer::presentDrawable(std::shared_ptr<CAMetalLayer> layer, std::shared_ptr<Texture> drawable) {
    _layer = std::move(layer);
    _drawable = std::move(drawable);
}

void CommandBuffer::perform(std::function<void()> work) {
    _work.push_back(std::move(work));
    if (_isEnqueued && _queue._enqueued.front().get() == this)
        doWork();
}

void CommandBuffer::doWork() {
    for (const auto& work : _work)
        work();
    _work.clear();
}

void CommandBuffer::commit() {
    enqueue();
    _isCommitted = true;
    auto& line = _queue._enqueued;
    // If the second in line commits first, nothing happens yet; the first one's commit then
    // finishes both.
    while (!line.empty() && line.front()->_isCommitted) {
        // Keeps the buffer alive through finish, since the queue may have held the last reference.
        const std::shared_ptr<CommandBuffer> first = std::move(line.front());
        line.pop_front();
        first->finish();
    }
}

void CommandBuffer::finish() {
    Device* device = Device::systemDefault();
    doWork();
    Frame& frame = *device->_frame;
    const bool isOnShow = frame.isFor(_drawable) && frame.looksLike(_layer->_shown);
    // The handlers' fence comes next, so it has to follow these draws.
    if (!isOnShow)
        frame.carryOut();
    device->runWhenFinished(std::move(_handlers));
    if (isOnShow)
        frame = {};
    else if (_drawable)
        _layer->show(_drawable);
    device->deleteDiscarded();
}

} // namespace metal
