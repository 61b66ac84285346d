#pragma once

#include "platform/metal/Draw.h"
#include "platform/metal/RenderPassDescriptor.h"

#include <variant>
#include <vector>

namespace metal {

/// What is drawn into a window's picture. It waits until somebody needs to see it, so that a frame like the
/// one on show is never carried out.
class Frame {
public:
    Frame() = default;
    /// exposures tells how often a window has lost its picture so far.
    Frame(std::shared_ptr<Texture> picture, unsigned int exposures)
        : _picture(std::move(picture)), _exposures(exposures) {}

    bool isFor(const std::shared_ptr<Texture>& picture) const { return picture && picture == _picture; }
    void add(RenderPassDescriptor pass);
    void add(Draw draw) { _work.emplace_back(std::move(draw)); }

    /// Due before anything changes that the waiting draws read.
    void carryOut();
    /// Due before something else is drawn, which may use the same depth and stencil.
    void interrupt();

    /// Whether a window that shows the other one would not change.
    bool looksLike(const Frame& other) const;

private:
    std::shared_ptr<Texture> _picture;
    unsigned int _exposures = 0;
    std::vector<std::variant<RenderPassDescriptor, Draw>> _work;
    std::size_t _done = 0; ///< how much of it has been carried out
    std::shared_ptr<const Texture> _clearedDepthStencil;
    bool _startsAnew = true; ///< it shows nothing that an earlier one has left
};

} // namespace metal
