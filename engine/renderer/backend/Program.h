#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

#include <string>
#include <unordered_map>

namespace engine::backend {

/// A vertex and a fragment shader that draw together.
class Program : public Ref {
public:
    using UniformInfos = std::unordered_map<std::string, UniformInfo>;
    using Attributes = std::unordered_map<std::string, AttributeBindInfo>;

    virtual const UniformInfos& getVertexUniformInfos() const = 0;
    virtual const UniformInfos& getFragmentUniformInfos() const = 0;

    /// Finds samplers too. The location is not valid when neither stage has the name.
    virtual UniformLocation getUniformLocation(const std::string& uniform) const = 0;

    /// One above the largest location of a uniform value, -1 without any.
    virtual int getMaxVertexLocation() const = 0;
    virtual int getMaxFragmentLocation() const = 0;

    virtual const Attributes& getActiveAttributes() const = 0;

protected:
    Program(const std::string& vertexShader, const std::string& fragmentShader)
        : _vertexShader(vertexShader), _fragmentShader(fragmentShader) {}

    std::string _vertexShader;
    std::string _fragmentShader;
};

} // namespace engine::backend
