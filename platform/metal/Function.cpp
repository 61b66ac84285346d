/*
 * Compiles the translated source into an OpenGL shader object and keeps the variable lists that
 * Program needs to link it and set its uniforms.
 */
#include "platform/metal/Function.h"

#include "platform/metal/BuildStatus.h"
#include "platform/metal/Device.h"

namespace metal {

Function::Function(const ShaderTranslation& shader, std::string& error)
    : _stage(shader.stage),
      _inputs(shader.inputs),
      _uniforms(shader.uniforms),
      _textures(shader.textures),
      _name(glCreateShader(shader.stage == ShaderStage::Vertex ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER)) {
    const char* text = shader.output.c_str();
    glShaderSource(_name, 1, &text, nullptr);
    glCompileShader(_name);
    isBuilt(_name, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog, error);
}

Function::~Function() {
    // The name is captured by value, so the deletion does not depend on this object.
    Device::discard([name = _name] { glDeleteShader(name); });
}

} // namespace metal
