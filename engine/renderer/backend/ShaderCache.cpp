/*
 * Keeps one compiled module per source text in a singleton that is created on first use. The
 * vertex and fragment entry points share one lookup, which is keyed by the text alone and compiles
 * on a miss. The map holds one reference of each module until the cache is destroyed or a sweep
 * finds no other holder.
 */
#include "engine/renderer/backend/ShaderCache.h"

#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/ShaderModule.h"

#include <utility>

namespace engine::backend {

ShaderCache* ShaderCache::_sharedShaderCache = nullptr;

ShaderCache* ShaderCache::getInstance() {
    if (!_sharedShaderCache)
        _sharedShaderCache = new ShaderCache;
    return _sharedShaderCache;
}

void ShaderCache::destroyInstance() {
    if (ShaderCache* cache = std::exchange(_sharedShaderCache, nullptr))
        cache->release();
}

ShaderCache::~ShaderCache() {
    for (auto& [source, shader] : _cachedShaders)
        shader->release();
}

ShaderModule* ShaderCache::newVertexShaderModule(const std::string& shaderSource) {
    return newShaderModule(ShaderStage::VERTEX, shaderSource);
}

ShaderModule* ShaderCache::newFragmentShaderModule(const std::string& shaderSource) {
    return newShaderModule(ShaderStage::FRAGMENT, shaderSource);
}

ShaderModule* ShaderCache::newShaderModule(ShaderStage stage, const std::string& shaderSource) {
    // For a new text, operator[] inserts a null entry, and the reference to it lets the compiled
    // module be stored in place.
    ShaderModule*& shader = _cachedShaders[shaderSource];
    if (!shader)
        shader = Device::getInstance()->newShaderModule(stage, shaderSource);
    return shader;
}

void ShaderCache::removeUnusedShader() {
    std::erase_if(_cachedShaders, [](const auto& entry) {
        // The count is read before the release, which may delete the module. A count of 1 is the
        // cache's own reference.
        const bool isUnused = entry.second->getReferenceCount() == 1;
        if (isUnused)
            entry.second->release();
        return isUnused;
    });
}

} // namespace engine::backend
