#pragma once

#include "engine/renderer/RenderCommand.h"
#include "engine/renderer/backend/Types.h"

namespace engine {

/// Reads the finished frame back.
class CaptureScreenCallbackCommand : public RenderCommand {
public:
    CaptureScreenCallbackCommand() : RenderCommand(Type::CAPTURE_SCREEN_COMMAND) {}

    /// Makes the frame readable from now on, so it is called before the frame is drawn.
    void init(float globalZOrder);

    /// Receives the pixels (RGBA, top row first), width and height once the GPU has drawn the frame, and not
    /// on the main thread. The pixels are null when they could not be read.
    backend::PixelCallback func;
};

} // namespace engine
