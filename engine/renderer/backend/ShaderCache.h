#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/backend/Types.h"

#include <string>
#include <unordered_map>

namespace engine::backend {

class ShaderModule;

/// Compiles each source text once. Modules are handed out without a reference for the caller.
class ShaderCache : public Ref {
public:
    static ShaderCache* getInstance();
    static void destroyInstance();
    ~ShaderCache() override;

    ShaderModule* newVertexShaderModule(const std::string& shaderSource);
    ShaderModule* newFragmentShaderModule(const std::string& shaderSource);

    /// Drops the modules that nothing else holds.
    void removeUnusedShader();

private:
    ShaderModule* newShaderModule(ShaderStage stage, const std::string& shaderSource);

    static ShaderCache* _sharedShaderCache;
    std::unordered_map<std::string, ShaderModule*> _cachedShaders;
};

} // namespace engine::backend
