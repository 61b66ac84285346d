/*
 * Turns a GLSL ES shader into GLSL 3.30 for desktop OpenGL and lists its attributes, uniforms and
 * samplers with their locations. The constructor blanks the comments, splits the text into words
 * and lets DeclarationReader fill the lists from the declarations outside braces. If that logged
 * an error, no output is made; otherwise the same words are copied one by one, some of them
 * replaced, and a new main() is appended that calls the shader's own, renamed one. Words are views
 * into the constructor's local text, so nothing that holds them may outlive it.
 */
#include "platform/metal/ShaderTranslation.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <string_view>
#include <unordered_map>

namespace metal {

namespace {

using BaseType = ShaderVariable::BaseType;
using Words = std::vector<std::string_view>;

// What a type name stands for; matrixSize is 1 for anything but a matrix, whose vectorSize is the
// length of a column.
struct Type {
    BaseType baseType;
    int vectorSize;
    int matrixSize;
};

const std::unordered_map<std::string_view, Type> types = {
    {"float", {BaseType::Float, 1, 1}},         {"vec2", {BaseType::Float, 2, 1}},
    {"vec3", {BaseType::Float, 3, 1}},          {"vec4", {BaseType::Float, 4, 1}},
    {"mat2", {BaseType::Float, 2, 2}},          {"mat3", {BaseType::Float, 3, 3}},
    {"mat4", {BaseType::Float, 4, 4}},          {"int", {BaseType::Int, 1, 1}},
    {"ivec2", {BaseType::Int, 2, 1}},           {"ivec3", {BaseType::Int, 3, 1}},
    {"ivec4", {BaseType::Int, 4, 1}},           {"bool", {BaseType::Bool, 1, 1}},
    {"bvec2", {BaseType::Bool, 2, 1}},          {"bvec3", {BaseType::Bool, 3, 1}},
    {"bvec4", {BaseType::Bool, 4, 1}},          {"sampler2D", {BaseType::Sampler, 1, 1}},
    {"samplerCube", {BaseType::Sampler, 1, 1}},
};

bool isWordCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

/// Comments become spaces; line breaks stay, so that compiler messages name the right line.
std::string withoutComments(std::string text) {
    for (std::size_t i = 0; i + 1 < text.size(); ++i) {
        if (text[i] != '/' || (text[i + 1] != '/' && text[i + 1] != '*'))
            continue;
        const bool isLine = text[i + 1] == '/';
        // A block comment's end is searched from i + 2, so that the opening star cannot serve as
        // the closing one. A line comment stops before its line break, and an unclosed block
        // comment runs to the end of the text.
        std::size_t end = isLine ? text.find('\n', i) : text.find("*/", i + 2);
        end = end == std::string::npos ? text.size() : end + (isLine ? 0 : 2);
        std::replace_if(
            text.begin() + static_cast<std::ptrdiff_t>(i), text.begin() + static_cast<std::ptrdiff_t>(end),
            [](char c) { return c != '\n'; }, ' ');
        // The loop's increment then lands on end itself.
        i = end - 1;
    }
    return text;
}

/// Identifiers, numbers, and every other character by itself.
Words split(std::string_view text) {
    // Whitespace is kept as words too, so joining the words gives the text again. The number 1.5
    // becomes 1, a dot and 5.
    Words words;
    for (std::size_t i = 0; i < text.size();) {
        std::size_t end = i + 1;
        if (isWordCharacter(text[i]))
            while (end < text.size() && isWordCharacter(text[end]))
                ++end;
        words.push_back(text.substr(i, end - i));
        i = end;
    }
    return words;
}

/// Finds the declarations outside of functions.
class DeclarationReader {
public:
    explicit DeclarationReader(ShaderTranslation& shader) : _shader(shader) {}

    // Gathers words into a statement until a semicolon at depth 0. A brace drops what was
    // gathered, so a function's header never reaches readStatement(). Directives are taken out
    // wherever they stand, but conditions are not evaluated: declarations under both #if and #else
    // are read.
    void read(const Words& words) {
        Words statement;
        int depth = 0;
        for (auto word = words.begin(); word != words.end(); ++word) {
            const char first = word->front();
            if (first == '#') {
                const auto line = word + 1;
                while (word + 1 != words.end() && word[1] != "\n")
                    ++word;
                readDirective({line, word + 1});
            } else if (first == '{' || first == '}') {
                depth += first == '{' ? 1 : -1;
                statement.clear();
            } else if (depth == 0 && first == ';') {
                readStatement(statement);
                statement.clear();
            } else if (depth == 0 && !std::isspace(static_cast<unsigned char>(first))) {
                statement.push_back(*word);
            }
        }
        _shader.uniformTotalSize = _blockSize;
    }

private:
    // Only a name with a value of one word counts: #define COUNT 8 leaves define, COUNT and 8.
    // With 1.5 as the value there are five words, and the line is ignored.
    void readDirective(Words line) {
        std::erase_if(
            line, [](std::string_view word) { return std::isspace(static_cast<unsigned char>(word[0])); });
        if (line.size() == 3 && line[0] == "define")
            _constants[line[1]] = line[2];
    }

    void readStatement(const Words& statement) {
        auto word = statement.begin();
        const auto next = [&] { return word == statement.end() ? std::string_view() : *word++; };

        const std::string_view storage = next();
        if (storage != "attribute" && storage != "uniform" && storage != "const")
            return;
        std::string_view typeName = next();
        if (typeName == "lowp" || typeName == "mediump" || typeName == "highp")
            typeName = next();
        if (storage == "const") {
            // For const int COUNT = 4 the words left are COUNT, the equals sign and 4; longer
            // expressions are not recorded.
            if (statement.end() - word == 3)
                _constants[word[0]] = word[2];
            return;
        }
        const auto type = types.find(typeName);
        if (type == types.end()) {
            fail("unsupported type of " + std::string(storage) + ": " + std::string(typeName));
            return;
        }

        // Each pass takes one name, its array length if there is one, and the comma after it, so
        // uniform vec4 a[2], b gives two variables.
        while (word != statement.end()) {
            ShaderVariable variable{std::string(next()), type->second.baseType, type->second.vectorSize,
                                    type->second.matrixSize};
            std::string_view separator = next();
            if (separator == "[") {
                variable.arraySize = number(next());
                // number() gives 0 for a word that is no number, so an unknown name fails here. So
                // does 2 * N, where no bracket follows the first word.
                if (variable.arraySize <= 0 || next() != "]") {
                    fail("unknown array length of " + variable.name);
                    return;
                }
                separator = next();
            }
            if (storage == "attribute")
                addInput(variable);
            else if (variable.baseType == BaseType::Sampler)
                addTexture(variable);
            else
                addUniform(variable);
        }
    }

    // Looks a name up just once: a constant defined as another constant's name gives 0.
    int number(std::string_view word) const {
        const auto constant = _constants.find(word);
        return std::atoi(std::string(constant == _constants.end() ? word : constant->second).c_str());
    }

    void addInput(ShaderVariable& variable) {
        variable.location = _inputCount;
        // A matrix takes one location for each column: after a mat4 at 0 comes 4.
        _inputCount += variable.columns();
        add(_shader.inputs, variable);
    }

    void addTexture(ShaderVariable& variable) {
        variable.location = _textureCount;
        _textureCount += std::max(variable.arraySize, 1);
        add(_shader.textures, variable);
    }

    /// Every uniform begins at a multiple of its column's length.
    void addUniform(ShaderVariable& variable) {
        const int length = variable.columnLength();
        // Rounds up to a multiple of length: with 20 bytes used and a column length of 16, 35 / 16
        // * 16 gives 32.
        variable.location = (_blockSize + length - 1) / length * length;
        _blockSize = variable.location + length * variable.columns();
        add(_shader.uniforms, variable);
    }

    /// Alternatives under preprocessor conditions declare a name more than once.
    static void add(std::vector<ShaderVariable>& variables, const ShaderVariable& variable) {
        // The first declaration wins. The counters have already moved on for a repeated one, so
        // later locations leave a gap.
        if (std::none_of(variables.begin(), variables.end(),
                         [&](const ShaderVariable& other) { return other.name == variable.name; }))
            variables.push_back(variable);
    }

    void fail(const std::string& message) { _shader.log += message + '\n'; }

    ShaderTranslation& _shader;
    std::unordered_map<std::string_view, std::string_view> _constants;
    int _inputCount = 0;
    int _textureCount = 0;
    int _blockSize = 0;
};

/// The picture is drawn upside down, since OpenGL counts its rows from the bottom; depth runs from 0 to 1 in
/// clip space, where OpenGL expects -1 to 1.
constexpr char vertexMain[] = R"(
void main() {
    gl_PointSize = 1.0;
    xlatMtlMain1();
    gl_Position.y = -gl_Position.y;
    gl_Position.z = 2.0 * gl_Position.z - gl_Position.w;
}
)";

constexpr char fragmentMain[] = R"(
void main() { xlatMtlMain2(); }
)";

/// Mesa's software renderer has a faster way for simple shaders, on which it confuses the components of
/// uniforms. This changes no colour, but is not simple.
constexpr char fragmentMainWithUniforms[] = R"(
void main() {
    xlatMtlMain2();
    fragmentColor[0] = max(fragmentColor[0], 0.0);
}
)";

} // namespace

// Uniforms of both stages share one set of names in a linked program, so color becomes vscolor and
// fscolor and can hold a value for each. Varyings must match between the stages and are not in the
// lists that get this prefix.
std::string ShaderTranslation::outputName(ShaderStage stage, const std::string& variable) {
    return (stage == ShaderStage::Vertex ? "vs" : "fs") + variable;
}

ShaderTranslation::ShaderTranslation(ShaderStage stage, const std::string& source) : stage(stage) {
    const std::string text = withoutComments(source);
    const Words words = split(text);
    DeclarationReader(*this).read(words);
    if (!log.empty())
        return;

    const bool isVertex = stage == ShaderStage::Vertex;
    // GLSL reserves macro names that begin with GL_, so tests for GL_ES are turned to
    // TRANSLATED_ES, which the output defines.
    std::unordered_map<std::string_view, std::string> replacements = {
        {"GL_ES", "TRANSLATED_ES"},
        {"attribute", "in"},
        {"varying", isVertex ? "out" : "in"},
        {"gl_FragColor", "fragmentColor[0]"},
        {"gl_FragData", "fragmentColor"},
        {"main", isVertex ? "xlatMtlMain1" : "xlatMtlMain2"},
        {"texture2D", "texture"},
        {"textureCube", "texture"},
    };
    // GLSL ES leaves these names to the shader, the output does not.
    for (const std::string_view name :
         {"active", "case", "centroid", "common", "filter", "fragmentColor", "layout", "noperspective",
          "partition", "row_major", "smooth", "texture", "uint"})
        replacements[name] = std::string(name) + '_';
    std::unordered_map<std::string_view, std::string> variableNames;
    for (const auto* variables : {&inputs, &uniforms, &textures})
        for (const ShaderVariable& variable : *variables)
            variableNames[variable.name] = outputName(stage, variable.name);

    output = "#version 330 core\n#define TRANSLATED_ES 1\n";
    if (!isVertex)
        output += "out vec4 fragmentColor[1];\n";
    output += "#line 1\n";
    std::string_view previous;
    bool isInStruct = false;
    for (const std::string_view word : words) {
        // The output has a version of its own, in which the extensions of GLSL ES are built in.
        if (previous == "#" && (word == "version" || word == "extension"))
            output += "pragma ";
        // A struct's fields end at the next closing brace, since braces do not nest there.
        if (word == "struct" || word == "}")
            isInStruct = word == "struct";
        // Fields and components may have the name of a variable.
        const bool isMember = isInStruct || previous == ".";
        // Members still go through replacements, so a field called filter becomes filter_ both
        // where it is declared and where it is read.
        const auto& names = !isMember && variableNames.contains(word) ? variableNames : replacements;
        const auto name = names.find(word);
        output += name == names.end() ? word : name->second;
        if (!std::isspace(static_cast<unsigned char>(word.front())))
            previous = word;
    }
    // Samplers are not in uniforms, so a fragment shader with nothing but textures takes the plain
    // main.
    output += isVertex ? vertexMain : uniforms.empty() ? fragmentMain : fragmentMainWithUniforms;
}

} // namespace metal
