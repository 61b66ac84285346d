#pragma once

#include "platform/metal/ShaderTranslation.h"

namespace metal {

/// One compiled shader.
class Function {
public:
    /// error stays empty when the shader compiles.
    Function(const ShaderTranslation& shader, std::string& error);
    ~Function();
    Function(const Function&) = delete;
    Function& operator=(const Function&) = delete;

private:
    friend class Program;

    ShaderStage _stage;
    std::vector<ShaderVariable> _inputs;
    std::vector<ShaderVariable> _uniforms;
    std::vector<ShaderVariable> _textures;
    unsigned int _name;
};

} // namespace metal
