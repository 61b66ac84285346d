/*
 * Checks what a program state keeps and shares: the bytes of its uniforms, the locations behind
 * their names, references to textures, and the program behind the shaders. Most tests build a
 * state from shader text, change it by location and then look at the stored data or at reference
 * counts. Where the outcome can only be seen on the GPU, a Painter draws into a small render
 * target inside one frame. The program cache is a single shared object, so programs can be shared
 * by states that were built apart.
 */
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ProgramCache.h"
#include "tests/engine/renderer/backend/Painter.h"

#include <gmock/gmock.h>

#include <cstring>

using namespace engine::backend;
using testing::ElementsAre;

namespace {

// Has no uniforms of its own, so every uniform in a state built with it belongs to the fragment
// stage.
constexpr char plainVertex[] =
    "attribute vec2 a_position; void main() { gl_Position = vec4(a_position, 0.0, 1.0); }";

// Gives the raw memory of the values as a string, so that gtest can compare it whole.
template <class T>
std::string bytes(const std::vector<T>& values) {
    // The length is passed along because the bytes contain zeros: Floats{1, 2, 3} gives 12 bytes,
    // not a text that ends at the first zero.
    return {reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T)};
}

TEST(ProgramStateTest, StoresValuesAsTheGPUReadsThem) {
    using Floats = std::vector<float>;
    using Bytes = std::vector<char>;
    // A vec3 takes the room of four components, so six floats for vec3 u[2] become eight, with a
    // zero after the third and the sixth. An element that arrives incomplete is left out whole: of
    // five floats only the first vec3 is stored. A mat3 is padded column by column in the same
    // way.
    const struct {
        std::string declaration;
        // What the caller passes, packed without gaps.
        std::string value;
        // What the state must hold, padding included. For bvec3 the input 2, 3, 0 becomes 0, 1, 0,
        // so the lowest bit counts and not whether the byte is zero.
        std::string stored;
    } cases[] = {
        {"float u;", bytes(Floats{1}), bytes(Floats{1})},
        {"vec3 u[2];", bytes(Floats{1, 2, 3, 4, 5, 6}), bytes(Floats{1, 2, 3, 0, 4, 5, 6, 0})},
        {"vec3 u[2];", bytes(Floats{1, 2, 3, 4, 5}), bytes(Floats{1, 2, 3, 0, 0, 0, 0, 0})},
        {"mat3 u;", bytes(Floats{1, 2, 3, 4, 5, 6, 7, 8, 9}),
         bytes(Floats{1, 2, 3, 0, 4, 5, 6, 0, 7, 8, 9, 0})},
        {"ivec3 u;", bytes(std::vector<int>{1, 2, 3}), bytes(std::vector<int>{1, 2, 3, 0})},
        {"bvec3 u;", bytes(Bytes{2, 3, 0}), bytes(Bytes{0, 1, 0, 0})},
        {"vec2 u;", bytes(Floats{1, 2, 3}), bytes(Floats{1, 2})}, // cut to its room
    };
    for (const auto& [declaration, value, stored] : cases) {
        SCOPED_TRACE(declaration);
        // The uniform is declared but main never reads it; the test needs it to have a location
        // and storage all the same.
        const std::string source = "uniform " + declaration + " void main() { gl_FragColor = vec4(1.0); }";
        const auto state = newProgramState(plainVertex, source.c_str());
        const UniformLocation location = state->getUniformLocation("u");
        state->setUniform(location, value.data(), value.size());
        // The location's number serves as the index into the uniforms of its stage.
        const std::vector<char>& data = state->getFragmentUniformInfos()[location.location].data;
        // Compares the size too: vec3 u[2] must occupy 32 bytes even when fewer were passed.
        EXPECT_EQ(std::string(data.data(), data.size()), stored);
    }
}

TEST(ProgramStateTest, GivesEachStageAUniformThatBothDeclare) {
    const auto state = newProgramState(
        "attribute vec2 a_position; uniform vec4 u_offset; uniform vec4 u_color; varying vec4 v_color;"
        "void main() { gl_Position = vec4(a_position, 0.0, 1.0) + u_offset; v_color = u_color; }",
        "uniform vec4 u_color; varying vec4 v_color; void main() { gl_FragColor = u_color * v_color; }");
    // Both uniforms have the number 0, so a number means something only together with its stage.
    EXPECT_EQ(state->getUniformLocation("u_color"), (UniformLocation{0, ShaderStage::VERTEX_AND_FRAGMENT}));
    EXPECT_EQ(state->getUniformLocation("u_offset"), (UniformLocation{0, ShaderStage::VERTEX}));
    EXPECT_FALSE(state->getUniformLocation("u_other"));
    // The vertex stage passes the colour on and the fragment stage multiplies it by its own copy,
    // so green times green stays green. If either copy stayed zero, the product would be zero and
    // rows() would show dots.
    setUniform(*state, "u_color", {0, 1, 0, 1});

    Painter painter;
    Picture picture;
    const auto target = newTexture(PixelFormat::RGBA8888, 2, 2, TextureUsage::RENDER_TARGET);
    painter.pass.colorAttachmentsTexture[0] = target.get();
    painter.viewport = {0, 0, 2, 2};
    painter.commands->beginFrame();
    painter.draw(*state);
    painter.commands->endFrame();
    target->getBytes(0, 0, 2, 2, true, picture.receiver());
    EXPECT_THAT(picture.rows(), ElementsAre("GG", "GG"));
}

TEST(ProgramStateTest, IgnoresWhatOnlyTheStagesOfAnotherProgramShare) {
    const auto state =
        newProgramState("attribute vec2 a_position; uniform vec4 u_offset;"
                        "void main() { gl_Position = vec4(a_position, 0.0, 1.0) + u_offset; }",
                        "uniform vec4 u_color; uniform sampler2D u_texture;"
                        "void main() { gl_FragColor = u_color * texture2D(u_texture, vec2(0.5)); }");
    // Made by hand, with the value that u_color has in the test above. Here each stage has a
    // uniform with the number 0, but no uniform is in both.
    const UniformLocation shared{0, ShaderStage::VERTEX_AND_FRAGMENT};
    const auto texture = newTexture(PixelFormat::RGBA8888, 1, 1);
    state->setTexture(shared, 0, texture.get());
    EXPECT_TRUE(state->getVertexTextureInfos().empty());
    // Four letters are four bytes that are not 0, so they would show up in u_offset, whose 16
    // bytes must remain zero.
    state->setUniform(shared, "value", 4);
    EXPECT_EQ(state->getVertexUniformInfos()[0].data, std::vector<char>(16));
}

// Follows the counts: each texture starts with the one reference of its Owned, and each state that
// binds it adds one.
TEST(ProgramStateTest, HoldsTheTexturesThatAreBound) {
    const auto first = newTexture(PixelFormat::RGBA8888, 1, 1);
    const auto second = newTexture(PixelFormat::RGBA8888, 1, 1);
    auto state =
        newProgramState(plainVertex, "uniform sampler2D u_texture; uniform sampler2D u_texture1;"
                                     "void main() { gl_FragColor = texture2D(u_texture1, vec2(0.5)); }");
    const UniformLocation location = state->getUniformLocation("u_texture1");
    // Samplers are numbered in the order of declaration, and u_texture counts although main does
    // not read it.
    EXPECT_EQ(location, (UniformLocation{1, ShaderStage::FRAGMENT}));
    state->setTexture(location, 0, first.get());
    {
        const Owned<ProgramState> clone(state->clone());
        // One reference each for the test, the state and the clone, which must hold the texture by
        // itself.
        EXPECT_EQ(first->getReferenceCount(), 3);
        // Binding another texture at the same location must give up the reference to the one
        // before.
        clone->setTexture(location, 0, second.get());
        EXPECT_EQ(first->getReferenceCount(), 2);
        EXPECT_EQ(second->getReferenceCount(), 2);
    }
    state = nullptr;
    EXPECT_EQ(first->getReferenceCount(), 1);
    EXPECT_EQ(second->getReferenceCount(), 1);
}

TEST(ProgramStateTest, SharesAProgramUntilNobodyUsesIt) {
    const std::string fragment = "void main() { gl_FragColor = vec4(1.0); }";
    auto first = newProgramState(plainVertex, fragment.c_str());
    const auto second = newProgramState(plainVertex, fragment.c_str());
    Program* program = first->getProgram();
    EXPECT_EQ(program, second->getProgram());
    // Two states and the cache.
    EXPECT_EQ(program->getReferenceCount(), 3);

    first = nullptr;
    // The second state still uses the program, so it has to stay in the cache and the next line
    // gets the same object.
    ProgramCache::getInstance()->removeUnusedProgram();
    EXPECT_EQ(ProgramCache::getInstance()->newProgram(plainVertex, fragment), program);
    ProgramCache::getInstance()->removeProgram(program);
    // Of the three references, those of the first state and the cache are gone. The last one
    // belongs to the second state, which also keeps the raw pointer valid here.
    EXPECT_EQ(program->getReferenceCount(), 1);
}

// Expects no result; it passes when creating the state and drawing a whole frame with it do not
// crash.
TEST(ProgramStateTest, SurvivesSourcesThatDoNotCompile) {
    Painter painter;
    const auto target = newTexture(PixelFormat::RGBA8888, 1, 1, TextureUsage::RENDER_TARGET);
    painter.pass.colorAttachmentsTexture[0] = target.get();
    for (const char* source : {"", "void main() { nonsense }", "uniform Unknown u; void main() {}"}) {
        const auto state = newProgramState(source, source);
        painter.commands->beginFrame();
        painter.draw(*state);
        painter.commands->endFrame();
    }
}

} // namespace
