/*
 * Links a vertex and a fragment function into one OpenGL program and sets its uniforms from raw
 * bytes. The constructor binds attribute locations, links, looks up the uniforms of both stages
 * and fixes the texture units of the samplers. Later, use() compares each stage's bytes with those
 * it was last given and uploads just the uniforms that differ. The Uniform entries point into the
 * functions' variable lists, which the program's shared pointers keep alive.
 */
#include "platform/metal/Program.h"

#include "platform/metal/BuildStatus.h"
#include "platform/metal/Device.h"
#include "platform/metal/Function.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <numeric>

namespace metal {

namespace {

/// Reads what is stored for a uniform, without the padding behind three components.
template <class Stored, class Value>
void gather(const ShaderVariable& variable, const char* bytes, std::vector<Value>& values) {
    // Values end up packed, as the glUniform calls expect: a mat3 gives nine floats, whatever
    // columnLength() skips after each three. memcpy copes with bytes that are not aligned for
    // Stored.
    values.clear();
    for (int column = 0; column < variable.columns(); ++column, bytes += variable.columnLength()) {
        for (int i = 0; i < variable.vectorSize; ++i) {
            Stored value;
            std::memcpy(&value, bytes + static_cast<std::size_t>(i) * sizeof value, sizeof value);
            values.push_back(value);
        }
    }
}

} // namespace

Program::Program(std::shared_ptr<const Function> vertex, std::shared_ptr<const Function> fragment,
                 std::string& error)
    : _vertexFunction(std::move(vertex)), _fragmentFunction(std::move(fragment)), _name(glCreateProgram()) {
    glAttachShader(_name, _vertexFunction->_name);
    glAttachShader(_name, _fragmentFunction->_name);
    // Bindings take effect only at the next link, so they come before glLinkProgram.
    for (const ShaderVariable& input : _vertexFunction->_inputs)
        glBindAttribLocation(_name, static_cast<GLuint>(input.location),
                             ShaderTranslation::outputName(ShaderStage::Vertex, input.name).c_str());
    glLinkProgram(_name);
    if (!isBuilt(_name, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog, error))
        return;
    // glUniform1iv in findUniforms acts on the program in use.
    glUseProgram(_name);
    findUniforms(*_vertexFunction, _vertex);
    findUniforms(*_fragmentFunction, _fragment);
}

Program::~Program() {
    Device::discard([name = _name] { glDeleteProgram(name); });
}

void Program::findUniforms(const Function& function, Stage& stage) {
    const auto locationOf = [&](const ShaderVariable& variable) {
        return glGetUniformLocation(_name,
                                    ShaderTranslation::outputName(function._stage, variable.name).c_str());
    };
    // A uniform that the linker dropped has location -1 and is left out.
    for (const ShaderVariable& uniform : function._uniforms)
        if (const GLint location = locationOf(uniform); location >= 0)
            stage.uniforms.push_back({&uniform, location});

    const int firstUnit = function._stage == ShaderStage::Vertex ? VERTEX_TEXTURE_UNITS : 0;
    for (const ShaderVariable& texture : function._textures) {
        // Array elements get consecutive units: a vertex sampler at location 2 begins at unit 18.
        std::vector<GLint> units(static_cast<std::size_t>(texture.columns()));
        std::iota(units.begin(), units.end(), firstUnit + texture.location);
        glUniform1iv(locationOf(texture), texture.columns(), units.data());
    }
}

void Program::use(std::span<const char> vertexBytes, std::span<const char> fragmentBytes) {
    glUseProgram(_name);
    update(_vertex, vertexBytes);
    update(_fragment, fragmentBytes);
}

void Program::update(Stage& stage, std::span<const char> bytes) {
    // A new size, as on first use when stage.bytes is empty, uploads everything and keeps memcmp
    // from reading past the old bytes.
    const bool isFirst = stage.bytes.size() != bytes.size();
    for (const Uniform& uniform : stage.uniforms) {
        const auto begin = static_cast<std::size_t>(uniform.variable->location);
        const auto length =
            static_cast<std::size_t>(uniform.variable->columnLength() * uniform.variable->columns());
        // The uniforms are in rising order of offset, so those after one that does not fit cannot
        // fit either.
        if (begin + length > bytes.size())
            break;
        if (isFirst || std::memcmp(&stage.bytes[begin], &bytes[begin], length) != 0)
            upload(uniform, &bytes[begin]);
    }
    stage.bytes.assign(bytes.begin(), bytes.end());
}

void Program::upload(const Uniform& uniform, const char* bytes) {
    const ShaderVariable& variable = *uniform.variable;
    const int count = std::max(variable.arraySize, 1);
    const auto size = static_cast<std::size_t>(variable.vectorSize);

    if (variable.baseType != ShaderVariable::BaseType::Float) {
        // Booleans are stored as one byte each and widened to GLint, since glUniform has no form
        // for bool.
        if (variable.baseType == ShaderVariable::BaseType::Bool)
            gather<char>(variable, bytes, _integers);
        else
            gather<GLint>(variable, bytes, _integers);
        const std::array set{glUniform1iv, glUniform2iv, glUniform3iv, glUniform4iv};
        set[size - 1](uniform.location, count, _integers.data());
        return;
    }
    gather<GLfloat>(variable, bytes, _floats);
    if (variable.matrixSize > 1) {
        // Index 0 is the 2x2 form, so a size of 4 takes glUniformMatrix4fv at index 2.
        const std::array set{glUniformMatrix2fv, glUniformMatrix3fv, glUniformMatrix4fv};
        set[size - 2](uniform.location, count, GL_FALSE, _floats.data());
    } else {
        const std::array set{glUniform1fv, glUniform2fv, glUniform3fv, glUniform4fv};
        set[size - 1](uniform.location, count, _floats.data());
    }
}

} // namespace metal
