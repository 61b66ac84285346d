#pragma once

#include "engine/math/Rect.h"
#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/Types.h"

namespace engine {

class Renderer;

/// Confines what a node queues between begin and end to a rectangle, and to the clip that is in force around
/// it. The node keeps one as a member. What has another global Z order is drawn at another time, and so is
/// not clipped, unless the node queues all of it in a group.
class ScissorClip {
public:
    ScissorClip() = default;
    ScissorClip(const ScissorClip&) = delete;
    ScissorClip& operator=(const ScissorClip&) = delete;

    /// The rectangle is in world points. Where it is empty or misses the enclosing clip, nothing is drawn.
    void begin(Renderer* renderer, const Rect& rect, float globalZOrder);
    void end(Renderer* renderer);

    /// What lies in both; without width or height when they do not meet.
    static Rect intersection(const Rect& a, const Rect& b);

private:
    void apply(Renderer* renderer);
    void restore(Renderer* renderer) const;

    Rect _rect;
    bool _enclosed = false;
    ScissorRect _enclosingPixels; // the way back through points could lose a pixel
    CallbackCommand _applyCommand;
    CallbackCommand _restoreCommand;
};

} // namespace engine
