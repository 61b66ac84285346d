#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

namespace engine::backend {

/// One compiled stage of a program.
class ShaderModule : public Ref {
public:
    ShaderStage getShaderStage() const { return _stage; }

protected:
    explicit ShaderModule(ShaderStage stage) : _stage(stage) {}

    ShaderStage _stage;
};

} // namespace engine::backend
