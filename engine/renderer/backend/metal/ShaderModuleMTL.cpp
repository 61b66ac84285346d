/*
 * Translates shader source for Metal, records the attributes, uniforms and textures that the
 * translation reports, and compiles it into a Metal function. The tables are filled before
 * compiling, so they are there even when the compiler fails. Both kinds of failure are logged and
 * leave the function null.
 */
#include "engine/renderer/backend/metal/ShaderModuleMTL.h"

#include "engine/base/Log.h"
#include "platform/metal/Device.h"
#include "platform/metal/Function.h"

#include <algorithm>

namespace engine::backend {

ShaderModuleMTL::ShaderModuleMTL(metal::Device& mtlDevice, ShaderStage stage, const std::string& source)
    : ShaderModule(stage) {
    const metal::ShaderTranslation shader(
        stage == ShaderStage::VERTEX ? metal::ShaderStage::Vertex : metal::ShaderStage::Fragment, source);
    // No output means that the translation failed; the tables then stay empty.
    if (shader.output.empty()) {
        log("log %s", shader.log.c_str());
        log("Can not get metal shader:");
        log("%s", source.c_str());
        return;
    }
    parseAttribute(shader);
    parseUniform(shader);
    parseTexture(shader);

    std::string error;
    _mtlFunction = mtlDevice.newFunction(shader, error);
    if (!_mtlFunction) {
        log("Can not compile metal shader: %s", error.c_str());
        log("%s", shader.output.c_str());
    }
}

void ShaderModuleMTL::parseAttribute(const metal::ShaderTranslation& shader) {
    for (const metal::ShaderVariable& input : shader.inputs)
        _attributeInfo[input.name] = {input.name, input.location};
}

void ShaderModuleMTL::parseUniform(const metal::ShaderTranslation& shader) {
    // The bytes start as zeros. A stage without uniforms gets no buffer.
    if (shader.uniformTotalSize > 0)
        _uniformBuffer = std::make_shared<std::vector<char>>(shader.uniformTotalSize);
    int end = shader.uniformTotalSize;
    // Walks backwards, as each uniform's size is the distance to the start of the next, padding
    // included. This needs uniforms in ascending order of location. With a total of 96 and
    // locations 0, 64 and 80, the sizes are 96 - 80 = 16, then 80 - 64 = 16, then 64.
    for (auto uniform = shader.uniforms.rbegin(); uniform != shader.uniforms.rend(); ++uniform) {
        UniformInfo& info = _uniformInfos[uniform->name];
        info.count = std::max(uniform->arraySize, 1);
        info.location = uniform->location;
        info.type = static_cast<int>(uniform->baseType);
        info.isArray = true;
        info.bufferSize = static_cast<std::uint32_t>(end - uniform->location);
        info.isMatrix = uniform->matrixSize > 1;
        // Metal gives a three-component vector the room of four, so these are marked.
        info.needsWidening = uniform->vectorSize == 3;
        // One past the highest location: 81 for the locations above.
        _maxLocation = std::max(_maxLocation, info.location + 1);
        end = uniform->location;
    }
}

void ShaderModuleMTL::parseTexture(const metal::ShaderTranslation& shader) {
    for (const metal::ShaderVariable& texture : shader.textures) {
        UniformInfo& info = _uniformInfos[texture.name];
        // Textures share the map with uniforms. A single texture may report size 0, which makes
        // isArray false; an array of 4 gets count 4.
        info.count = texture.arraySize;
        info.location = texture.location;
        info.isArray = texture.arraySize > 0;
    }
}

} // namespace engine::backend
