/*
 * Keeps linked programs by the text of their sources, so that equal pairs share one program. The
 * cache holds one reference to each, and the remove functions give that reference back; whoever
 * retained a program keeps it alive beyond that. The first getInstance call links the built-in
 * pairs, and destroying the cache also takes down ShaderCache.
 */
#include "engine/renderer/backend/ProgramCache.h"

#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ShaderCache.h"

#include <algorithm>
#include <utility>

namespace engine::backend {

ProgramCache* ProgramCache::_sharedProgramCache = nullptr;

ProgramCache* ProgramCache::getInstance() {
    if (!_sharedProgramCache) {
        // The pointer is set before the built-in programs are added, so a nested getInstance call
        // during linking would find this cache rather than start another.
        _sharedProgramCache = new ProgramCache;
        _sharedProgramCache->addBuiltInPrograms();
    }
    return _sharedProgramCache;
}

void ProgramCache::destroyInstance() {
    // The pointer is cleared before the release, so a repeated call finds null and does nothing.
    if (ProgramCache* cache = std::exchange(_sharedProgramCache, nullptr))
        cache->release();
}

ProgramCache::~ProgramCache() {
    removeAllPrograms();
    ShaderCache::destroyInstance();
}

void ProgramCache::addBuiltInPrograms() {
    const std::pair<const char*, const char*> sources[] = {
        {positionTextureColor_vert, positionTextureColor_frag},
        {positionTextureColor_vert, etc1_frag},
        {positionTextureColor_vert, label_distanceNormal_frag},
        {positionTextureColor_vert, label_normal_frag},
        {positionTextureColor_vert, labelOutline_frag},
        {positionTextureColor_vert, labelDistanceFieldGlow_frag},
        {positionColorLengthTexture_vert, positionColorLengthTexture_frag},
        {positionColorTextureAsPointsize_vert, positionColor_frag},
        {positionColor_vert, positionColor_frag},
        {position_vert, layer_radialGradient_frag},
        {positionTexture_vert, positionTexture_frag},
        {positionTextureColor_vert, positionTextureColorAlphaTest_frag},
        {positionUColor_vert, positionUColor_frag},
        {positionTextureColor_vert, etc1Gray_frag},
        {positionTextureColor_vert, grayScale_frag},
        {lineColor3D_vert, lineColor3D_frag},
    };
    for (const auto& [vertexShader, fragmentShader] : sources)
        newProgram(vertexShader, fragmentShader);
}

Program* ProgramCache::newProgram(const std::string& vertexShaderSource,
                                  const std::string& fragmentShaderSource) {
    // The reference leads into the map, so the assignment below stores the new program without a
    // second lookup. Map elements stay in place when the table grows. Since text is the key, two
    // names for the same source, such as positionUColor_frag and positionColor_frag, count as one.
    Program*& program = _cachedPrograms[vertexShaderSource + fragmentShaderSource];
    if (!program)
        program = Device::getInstance()->newProgram(vertexShaderSource, fragmentShaderSource);
    return program;
}

void ProgramCache::removeProgram(Program* program) {
    // The map is keyed by source, so finding a program by its pointer means walking the entries. A
    // program that is not cached is left alone.
    const auto entry = std::find_if(_cachedPrograms.begin(), _cachedPrograms.end(),
                                    [program](const auto& cached) { return cached.second == program; });
    if (entry == _cachedPrograms.end())
        return;
    _cachedPrograms.erase(entry);
    program->release();
}

void ProgramCache::removeUnusedProgram() {
    std::erase_if(_cachedPrograms, [](const auto& entry) {
        // A count of 1 is the cache's own reference. A program retained by two ProgramState
        // objects has 3 and stays until both are gone. Built-in programs may go as well;
        // newProgram links them again on demand.
        const bool isUnused = entry.second->getReferenceCount() == 1;
        if (isUnused)
            entry.second->release();
        return isUnused;
    });
}

void ProgramCache::removeAllPrograms() {
    for (auto& [sources, program] : _cachedPrograms)
        program->release();
    _cachedPrograms.clear();
}

} // namespace engine::backend
