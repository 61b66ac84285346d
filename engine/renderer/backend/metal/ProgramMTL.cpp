/*
 * Joins a vertex and a fragment shader module from the shader cache into one program and answers
 * questions about uniforms and attributes from their tables. The modules may be shared with other
 * programs, so this one holds a reference to each for its whole life.
 */
#include "engine/renderer/backend/metal/ProgramMTL.h"

#include "engine/renderer/backend/ShaderCache.h"
#include "engine/renderer/backend/metal/ShaderModuleMTL.h"

namespace engine::backend {

ProgramMTL::ProgramMTL(const std::string& vertexShader, const std::string& fragmentShader)
    : Program(vertexShader, fragmentShader),
      _vertexShaderModule(
          static_cast<ShaderModuleMTL*>(ShaderCache::getInstance()->newVertexShaderModule(vertexShader))),
      _fragmentShaderModule(static_cast<ShaderModuleMTL*>(
          ShaderCache::getInstance()->newFragmentShaderModule(fragmentShader))) {
    // Paired with the releases in the destructor. Both modules are used without a null check, so
    // the cache has to deliver them.
    _vertexShaderModule->retain();
    _fragmentShaderModule->retain();
}

ProgramMTL::~ProgramMTL() {
    _vertexShaderModule->release();
    _fragmentShaderModule->release();
}

const Program::UniformInfos& ProgramMTL::getVertexUniformInfos() const {
    return _vertexShaderModule->getUniforms();
}

const Program::UniformInfos& ProgramMTL::getFragmentUniformInfos() const {
    return _fragmentShaderModule->getUniforms();
}

// A name found in both stages gets the fragment stage's location and the mark VERTEX_AND_FRAGMENT;
// the vertex stage's own location is in getVertexUniformInfos. A name found in neither gives a
// default UniformLocation.
UniformLocation ProgramMTL::getUniformLocation(const std::string& uniform) const {
    const auto vertex = getVertexUniformInfos().find(uniform);
    const auto fragment = getFragmentUniformInfos().find(uniform);
    const bool isInVertex = vertex != getVertexUniformInfos().end();
    if (fragment != getFragmentUniformInfos().end())
        return {fragment->second.location,
                isInVertex ? ShaderStage::VERTEX_AND_FRAGMENT : ShaderStage::FRAGMENT};
    if (isInVertex)
        return {vertex->second.location, ShaderStage::VERTEX};
    return {};
}

int ProgramMTL::getMaxVertexLocation() const {
    return _vertexShaderModule->getMaxLocation();
}

int ProgramMTL::getMaxFragmentLocation() const {
    return _fragmentShaderModule->getMaxLocation();
}

// Only the vertex module is asked, since vertex attributes are inputs of that stage.
const Program::Attributes& ProgramMTL::getActiveAttributes() const {
    return _vertexShaderModule->getAttributeInfo();
}

} // namespace engine::backend
