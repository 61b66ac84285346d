#pragma once

#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ShaderModule.h"

#include <memory>
#include <vector>

namespace metal {
class Device;
class Function;
struct ShaderTranslation;
} // namespace metal

namespace engine::backend {

class ShaderModuleMTL : public ShaderModule {
public:
    using UniformBytes = std::shared_ptr<std::vector<char>>;

    ShaderModuleMTL(metal::Device& mtlDevice, ShaderStage stage, const std::string& source);

    /// Null when the source has faults, which the log tells.
    const std::shared_ptr<metal::Function>& getMTLFunction() const { return _mtlFunction; }

    /// Room for the values of one draw. Null without uniforms.
    const UniformBytes& getUniformBuffer() const { return _uniformBuffer; }

    /// Samplers are among them.
    const Program::UniformInfos& getUniforms() const { return _uniformInfos; }
    const Program::Attributes& getAttributeInfo() const { return _attributeInfo; }
    int getMaxLocation() const { return _maxLocation; }

private:
    void parseAttribute(const metal::ShaderTranslation& shader);
    void parseUniform(const metal::ShaderTranslation& shader);
    void parseTexture(const metal::ShaderTranslation& shader);

    std::shared_ptr<metal::Function> _mtlFunction;
    UniformBytes _uniformBuffer;
    Program::UniformInfos _uniformInfos;
    Program::Attributes _attributeInfo;
    int _maxLocation = -1;
};

} // namespace engine::backend
