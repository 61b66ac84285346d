/*
 * Records passes and draws, issues them on demand, and compares whole recordings to tell whether
 * two frames look alike.
 */
#include "platform/metal/Frame.h"

#include "platform/metal/Texture.h"

namespace metal {

void Frame::add(RenderPassDescriptor pass) {
    if (pass.clearColor && pass.clearDepth && pass.clearStencil)
        _clearedDepthStencil = pass.depthStencilTexture;
    else if (!_clearedDepthStencil ||
             (pass.depthStencilTexture && pass.depthStencilTexture != _clearedDepthStencil))
        _startsAnew = false;
    pass.colorTexture = nullptr; // the window's picture, another one in each frame
    _work.emplace_back(std::move(pass));
}

void Frame::carryOut() {
    // _done persists, so repeated calls issue each entry once.
    for (; _done < _work.size(); ++_done) {
        if (const auto* draw = std::get_if<Draw>(&_work[_done])) {
            draw->carryOut();
            continue;
        }
        // A copy, so that the recorded pass stays without a picture and comparable.
        auto pass = std::get<RenderPassDescriptor>(_work[_done]);
        pass.colorTexture = _picture;
        pass.begin();
    }
}

void Frame::interrupt() {
    carryOut();
    _clearedDepthStencil = nullptr;
}

bool Frame::looksLike(const Frame& other) const {
    return _startsAnew && _picture && other._picture && _picture->width() == other._picture->width() &&
           _picture->height() == other._picture->height() && _exposures == other._exposures &&
           _work == other._work;
}

} // namespace metal
