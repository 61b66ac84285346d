#pragma once

#include "platform/metal/Types.h"

#include <algorithm>
#include <string>
#include <vector>

namespace metal {

/// An input, a uniform or a sampler that a shader declares.
struct ShaderVariable {
    enum class BaseType { Float, Int, Bool, Sampler };

    std::string name;
    BaseType baseType = BaseType::Float;
    int vectorSize = 1; ///< components, of a matrix those of a column
    int matrixSize = 1; ///< columns
    int arraySize = 0;  ///< 0 when it is no array
    /// Index of an input or a sampler, byte offset of a uniform in its stage's values.
    int location = 0;

    int columns() const { return matrixSize * std::max(arraySize, 1); }
    /// Three components take the room of four.
    int columnLength() const {
        return (baseType == BaseType::Bool ? 1 : 4) * (vectorSize == 3 ? 4 : vectorSize);
    }
};

/// A shader written in GLSL ES 1.00, as text for the GPU and with what it declares. A declaration counts
/// whether it is used or not, and whatever preprocessor condition it stands under.
struct ShaderTranslation {
    ShaderTranslation(ShaderStage stage, const std::string& source);

    /// The names in the output differ: a uniform of the vertex stage is not that of the fragment stage.
    static std::string outputName(ShaderStage stage, const std::string& variable);

    ShaderStage stage;
    std::string output; ///< empty when the source could not be translated
    std::string log;    ///< why not
    std::vector<ShaderVariable> inputs;
    std::vector<ShaderVariable> uniforms; ///< by rising location
    std::vector<ShaderVariable> textures;
    int uniformTotalSize = 0;
};

} // namespace metal
