#pragma once

#include "engine/renderer/backend/Types.h"

#include <vector>

namespace engine::backend {

/// The value of one uniform, as the GPU stores it.
struct UniformBuffer {
    UniformBuffer() = default;
    explicit UniformBuffer(const UniformInfo& info) : uniformInfo(info), data(info.bufferSize) {}

    bool isValid() const { return uniformInfo.location != -1; }

    UniformInfo uniformInfo;
    std::vector<char> data;
};

} // namespace engine::backend
