#pragma once

#include "engine/renderer/RenderCommand.h"

#include <functional>

namespace engine {

/// Runs a function at its place in the order of drawing.
class CallbackCommand : public RenderCommand {
public:
    CallbackCommand() : RenderCommand(Type::CALLBACK_COMMAND) {}

    using RenderCommand::init;
    void init(float globalZOrder) { _globalOrder = globalZOrder; }

    void execute() const {
        if (func)
            func();
    }

    std::function<void()> func;
};

} // namespace engine
