#pragma once

#include "engine/base/Ref.h"

namespace engine::backend {

/// A program with its vertex layouts and blending, made ready to draw.
class RenderPipeline : public Ref {
protected:
    RenderPipeline() = default;
};

} // namespace engine::backend
