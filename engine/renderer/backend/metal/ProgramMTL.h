/*
 * Declares a program as a pair of Metal shader modules, to which its queries are passed on.
 */
#pragma once

#include "engine/renderer/backend/Program.h"

namespace engine::backend {

class ShaderModuleMTL;

class ProgramMTL : public Program {
public:
    ProgramMTL(const std::string& vertexShader, const std::string& fragmentShader);
    ~ProgramMTL() override;

    const UniformInfos& getVertexUniformInfos() const override;
    const UniformInfos& getFragmentUniformInfos() const override;
    UniformLocation getUniformLocation(const std::string& uniform) const override;
    int getMaxVertexLocation() const override;
    int getMaxFragmentLocation() const override;
    const Attributes& getActiveAttributes() const override;

    // RenderPipelineMTL takes the compiled functions and uniform bytes from the modules through
    // these two getters.
    ShaderModuleMTL* getVertexShader() const { return _vertexShaderModule; }
    ShaderModuleMTL* getFragmentShader() const { return _fragmentShaderModule; }

private:
    // Both modules are retained by the constructor and released by the destructor, so a copy of
    // the raw pointer needs its own retain to last longer.
    ShaderModuleMTL* _vertexShaderModule;
    ShaderModuleMTL* _fragmentShaderModule;
};

} // namespace engine::backend
