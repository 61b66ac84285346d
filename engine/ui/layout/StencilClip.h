#pragma once

#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/StencilStateManager.h"

#include <cstdint>

namespace engine {
class DrawNode;
class Mat4;
class Renderer;
class Size;
} // namespace engine

namespace engine::ui {

/// Confines what a node queues between begin and end to its rectangle, however that is turned.
class StencilClip {
public:
    StencilClip();
    ~StencilClip();

    /// Draws the rectangle. It is nobody's child: the owner keeps it in step with itself.
    DrawNode* getStencil() const { return _stencil; }
    void setSize(const Size& size);

    void begin(Renderer* renderer, const Mat4& transform, std::uint32_t flags);
    void end(Renderer* renderer);

private:
    DrawNode* _stencil;
    StencilStateManager _state;
    CallbackCommand _afterStencilCommand;
    CallbackCommand _restoreCommand;
};

} // namespace engine::ui
