#pragma once

#include "platform/metal/Types.h"

#include <string>

namespace metal {

/// Asks whether a shader was compiled or a program linked, with the functions of its kind, and says why not.
inline bool isBuilt(GLuint name, GLenum status, PFNGLGETSHADERIVPROC getValue,
                    PFNGLGETSHADERINFOLOGPROC getLog, std::string& error) {
    GLint value = GL_FALSE;
    getValue(name, status, &value);
    if (value)
        return true;
    char log[4096] = "";
    getLog(name, sizeof log, nullptr, log);
    error = *log ? log : "no reason given";
    return false;
}

} // namespace metal
