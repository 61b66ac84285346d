#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <unordered_map>

namespace engine::backend {

class Program;

/// Links each pair of sources once, the engine's own pairs at the start. Programs are handed out without a
/// reference for the caller.
class ProgramCache : public Ref {
public:
    static ProgramCache* getInstance();
    static void destroyInstance();
    ~ProgramCache() override;

    Program* newProgram(const std::string& vertexShaderSource, const std::string& fragmentShaderSource);

    void removeProgram(Program* program);
    /// Drops the programs that nothing else holds.
    void removeUnusedProgram();
    void removeAllPrograms();

private:
    void addBuiltInPrograms();

    static ProgramCache* _sharedProgramCache;
    std::unordered_map<std::string, Program*> _cachedPrograms;
};

} // namespace engine::backend
