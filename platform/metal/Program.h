#pragma once

#include "platform/metal/Types.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace metal {

class Function;
struct ShaderVariable;

/// A vertex and a fragment function that draw together, with the uniform values that they were last given.
class Program {
public:
    /// Sampler i of the fragment stage reads texture unit i; those of the vertex stage follow.
    static constexpr unsigned int VERTEX_TEXTURE_UNITS = 16;

    /// error stays empty when the functions fit together.
    Program(std::shared_ptr<const Function> vertex, std::shared_ptr<const Function> fragment,
            std::string& error);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    /// Draws that follow use the program with these values, each stage's laid out as its translation says.
    void use(std::span<const char> vertexBytes, std::span<const char> fragmentBytes);

private:
    struct Uniform {
        const ShaderVariable* variable;
        GLint location;
    };

    struct Stage {
        std::vector<Uniform> uniforms;
        std::vector<char> bytes;
    };

    void findUniforms(const Function& function, Stage& stage);
    void update(Stage& stage, std::span<const char> bytes);
    void upload(const Uniform& uniform, const char* bytes);

    std::shared_ptr<const Function> _vertexFunction;
    std::shared_ptr<const Function> _fragmentFunction;
    unsigned int _name;
    Stage _vertex;
    Stage _fragment;
    std::vector<GLfloat> _floats;
    std::vector<GLint> _integers;
};

} // namespace metal
