/*
 * Translates small GLSL sources and checks the declarations that are found, whether the Metal
 * device compiles the result, and how a refusal shows. The constructor of ShaderTranslation does
 * all the work, so the tests only read its fields afterwards.
 */
#include "platform/metal/ShaderTranslation.h"

#include "platform/metal/Device.h"

#include <gmock/gmock.h>

using namespace metal;
using testing::ElementsAre;
using testing::FieldsAre;

namespace {

using BaseType = ShaderVariable::BaseType;

TEST(ShaderTranslationTest, ListsDeclarationsWithTheirPlaces) {
    // The source also holds what must stay out of the lists: uniforms inside both kinds of
    // comment, a parameter, a local variable and a varying.
    const ShaderTranslation shader(ShaderStage::Vertex, R"(
        #version 100
        #define LIGHTS 2
        #ifdef GL_ES
        precision mediump float; // uniform float u_comment;
        #endif
        const int COUNT = 3;
        attribute mat4 a_instance;
        attribute highp vec2 a_texCoord;
        uniform float u_alpha; /* uniform float u_comment; */
        uniform lowp vec3 u_lights[LIGHTS], u_last;
        uniform bvec3 u_flags;
        uniform mat3 u_normals;
        uniform sampler2D u_textures[COUNT];
        uniform samplerCube u_sky;
        varying vec4 v_color;
        float half(float value) { float result; return value; }
        void main() { gl_Position = vec4(0.0); })");
    EXPECT_EQ(shader.log, "");
    // The last two numbers are the array length, 0 for what is no array, and the place. A mat4
    // takes four places, so the next attribute starts at 4.
    EXPECT_THAT(shader.inputs, ElementsAre(FieldsAre("a_instance", BaseType::Float, 4, 4, 0, 0),
                                           FieldsAre("a_texCoord", BaseType::Float, 2, 1, 0, 4)));
    // Places are byte offsets here. Two lights of 16 bytes each run from 16 to 48, and the three
    // columns of u_normals from 80 to 128, which is the total size.
    EXPECT_THAT(shader.uniforms, ElementsAre(FieldsAre("u_alpha", BaseType::Float, 1, 1, 0, 0),
                                             FieldsAre("u_lights", BaseType::Float, 3, 1, 2, 16),
                                             FieldsAre("u_last", BaseType::Float, 3, 1, 0, 48),
                                             FieldsAre("u_flags", BaseType::Bool, 3, 1, 0, 64),
                                             FieldsAre("u_normals", BaseType::Float, 3, 3, 0, 80)));
    EXPECT_EQ(shader.uniformTotalSize, 128);
    EXPECT_THAT(shader.textures, ElementsAre(FieldsAre("u_textures", BaseType::Sampler, 1, 1, 3, 0),
                                             FieldsAre("u_sky", BaseType::Sampler, 1, 1, 0, 3)));
}

TEST(ShaderTranslationTest, WritesWhatTheGPUCompiles) {
    // Members and uniforms share their names, so replacing by name alone would confuse light.r
    // with r.
    const std::string declarations =
        "struct Light { float r; float filter; }; uniform float r; uniform float filter;";
    for (const std::string statements : {
             "vec4 color = vec4(1.0); color. r = r; gl_FragColor = color;",
             "Light light; light.r = r; light.filter = filter; gl_FragColor = vec4(light.r);",
             "float smooth = r; float fragmentColor = smooth; gl_FragColor = vec4(fragmentColor);",
             "gl_FragData[0] = vec4(r);",
         }) {
        const ShaderTranslation shader(ShaderStage::Fragment,
                                       declarations + "void main() { " + statements + " }");
        std::string error;
        Device::systemDefault()->newFunction(shader, error);
        EXPECT_EQ(error, "") << statements;
    }
}

TEST(ShaderTranslationTest, SaysWhatItCanNotTranslate) {
    // Light is declared nowhere, and LIGHTS lacks the #define that the first test gives it.
    for (const char* source : {"uniform Light u_light;", "uniform float u_values[LIGHTS];"}) {
        const ShaderTranslation shader(ShaderStage::Fragment, source);
        EXPECT_EQ(shader.output, "");
        EXPECT_NE(shader.log, "");
    }
}

} // namespace
