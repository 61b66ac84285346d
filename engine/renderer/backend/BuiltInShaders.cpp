/*
 * Supplies the GLSL ES text that ProgramCache joins into programs, a vertex source with a fragment
 * source. The two halves meet through their varyings, so a name or type changed in one half has to
 * change in each partner. Fragment sources start with PRECISION, while vertex sources do without
 * it. Including the header matters here: its extern declarations give these constexpr pointers
 * external linkage, and without them the pointers would be private to this unit and other units
 * could not link to them.
 */
#include "engine/renderer/backend/BuiltInShaders.h"

// GLSL ES gives floats in a fragment shader no default precision, so a source without this would
// not compile there. Desktop GLSL leaves GL_ES undefined and skips the line. The literal joins
// with the raw string behind it at compile time.
#define PRECISION                                                                                            \
    "#ifdef GL_ES\n"                                                                                         \
    "precision highp float;\n"                                                                               \
    "#endif\n"

namespace engine {

constexpr const char* positionTextureColor_vert = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform mat4 u_MVPMatrix;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
}
)";

constexpr const char* positionTextureColor_frag = PRECISION R"(
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() { gl_FragColor = v_color * texture2D(u_texture, v_texCoord); }
)";

// The test looks at the texel's own alpha, before the vertex colour is applied, so fading an
// object does not change its cut-out shape. With u_alpha_value at 0.5, a texel of alpha 0.5 is
// discarded and one of 0.6 stays, even if v_color then lowers it to 0.06.
constexpr const char* positionTextureColorAlphaTest_frag = PRECISION R"(
uniform float u_alpha_value;
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    vec4 color = texture2D(u_texture, v_texCoord);
    if (color.a <= u_alpha_value)
        discard;
    gl_FragColor = color * v_color;
}
)";

// Multiplies the colour by the alpha it fetched, so the texel comes out premultiplied: a red of
// 0.8 with an alpha of 0.5 gives 0.4. Both textures are read at the same coordinate and need the
// same layout.
constexpr const char* etc1_frag = PRECISION R"(
uniform sampler2D u_texture;
uniform sampler2D u_texture1;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    float alpha = texture2D(u_texture1, v_texCoord).r;
    gl_FragColor = v_color * vec4(texture2D(u_texture, v_texCoord).rgb * alpha, alpha);
}
)";

// The grey is taken after the alpha is multiplied in, so the result stays premultiplied.
constexpr const char* etc1Gray_frag = PRECISION R"(
uniform sampler2D u_texture;
uniform sampler2D u_texture1;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    float alpha = texture2D(u_texture1, v_texCoord).r;
    vec4 color = v_color * vec4(texture2D(u_texture, v_texCoord).rgb * alpha, alpha);
    gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.2126, 0.7152, 0.0722))), color.a);
}
)";

// The weights add up to 1, so white stays white and brightness keeps its range; pure green becomes
// a grey of 0.7152. Alpha passes through unchanged.
constexpr const char* grayScale_frag = PRECISION R"(
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    vec4 color = v_color * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.2126, 0.7152, 0.0722))), color.a);
}
)";

// Reads coverage from the texture's alpha and ignores its colour. The coverage scales alpha alone,
// not rgb as in etc1_frag, so a blend that expects premultiplied colour would draw the glyph edges
// too bright.
constexpr const char* label_normal_frag = PRECISION R"(
uniform vec4 u_textColor;
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    gl_FragColor = v_color * vec4(u_textColor.rgb, u_textColor.a * texture2D(u_texture, v_texCoord).a);
}
)";

// A distance of 0.5 is the glyph's edge, which is blurred over 0.04 to each side.

constexpr const char* label_distanceNormal_frag = PRECISION R"(
uniform vec4 u_textColor;
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    float alpha = smoothstep(0.46, 0.54, texture2D(u_texture, v_texCoord).a) * u_textColor.a;
    gl_FragColor = v_color * vec4(u_textColor.rgb, alpha);
}
)";

// The texture carries the glyph in alpha and the glyph with its outline in red. Type 1 cuts the
// glyph out of the outline, so that the two can be drawn one after the other without covering each
// other: an outline of 1.0 over a glyph of 0.25 leaves 0.75. Other values than 0 and 1 take the
// last branch, which keeps the full silhouette.
constexpr const char* labelOutline_frag = PRECISION R"(
uniform vec4 u_effectColor;
uniform vec4 u_textColor;
uniform int u_effectType;
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    vec4 coverage = texture2D(u_texture, v_texCoord);
    float glyph = coverage.a;
    float outline = coverage.r;
    vec4 color;
    if (u_effectType == 0)
        color = vec4(u_textColor.rgb, u_textColor.a * glyph);
    else if (u_effectType == 1)
        color = vec4(u_effectColor.rgb, u_effectColor.a * outline * (1.0 - glyph));
    else
        color = vec4(u_effectColor.rgb, u_effectColor.a * outline);
    gl_FragColor = v_color * color;
}
)";

// The square root widens the glow outwards: it starts at a distance of 0.25, whose root is 0.5,
// well outside the glyph's edge. At 0.36 the root is 0.6, so glow is about 0.1 while glyph is
// still 0, and the colour is purely u_effectColor.
constexpr const char* labelDistanceFieldGlow_frag = PRECISION R"(
uniform vec4 u_effectColor;
uniform vec4 u_textColor;
uniform sampler2D u_texture;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    float distance = texture2D(u_texture, v_texCoord).a;
    float glyph = smoothstep(0.46, 0.54, distance);
    float glow = smoothstep(0.5, 1.0, sqrt(distance));
    vec4 color = mix(u_effectColor, u_textColor, glyph);
    gl_FragColor = v_color * vec4(color.rgb, max(glyph, glow) * color.a);
}
)";

// Premultiplies the vertex colour and then scales all four channels by u_alpha. A colour of (1,
// 0.5, 0, 0.5) with u_alpha at 0.5 leaves as (0.25, 0.125, 0, 0.25).
constexpr const char* positionColorLengthTexture_vert = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform float u_alpha;
uniform mat4 u_MVPMatrix;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_color = vec4(a_color.rgb * a_color.a, a_color.a) * u_alpha;
    v_texCoord = a_texCoord;
}
)";

// The step is 1 up to a length of 1 and 0 beyond, which gives a hard edge. Fragments outside
// become transparent black but are not discarded, so depth or stencil writes would still cover the
// whole primitive.
constexpr const char* positionColorLengthTexture_frag = PRECISION R"(
varying vec4 v_color;
varying vec2 v_texCoord;

void main() { gl_FragColor = v_color * step(0.0, 1.0 - length(v_texCoord)); }
)";

// Uses the coordinate as a size in pixels and passes none on, so its partner must not read
// v_texCoord. The colour is premultiplied here as for the discs.
constexpr const char* positionColorTextureAsPointsize_vert = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform float u_alpha;
uniform mat4 u_MVPMatrix;
varying vec4 v_color;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    gl_PointSize = a_texCoord.x;
    v_color = vec4(a_color.rgb * a_color.a, a_color.a) * u_alpha;
}
)";

constexpr const char* positionColor_vert = R"(
attribute vec4 a_position;
attribute vec4 a_color;
uniform mat4 u_MVPMatrix;
varying vec4 v_color;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_color = a_color;
}
)";

// Also serves the point, uniform colour and line programs, whose vertex shaders therefore all
// write a vec4 v_color.
constexpr const char* positionColor_frag = PRECISION R"(
varying vec4 v_color;

void main() { gl_FragColor = v_color; }
)";

// Hands on the position before the matrix is applied, so the gradient is measured in the object's
// own units and turns and scales with it.
constexpr const char* position_vert = R"(
attribute vec4 a_position;
uniform mat4 u_MVPMatrix;
varying vec4 v_position;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_position = a_position;
}
)";

// Scales the distance so that 1 lies on the radius, which must not be zero. With a radius of 100
// and u_expand at 0.2, a point 60 away has d = 0.6 and mixes the colours by 0.4 / 0.8 = 0.5. If
// u_expand is 1, the first branch takes everything up to the edge, so the division by zero is not
// reached.
constexpr const char* layer_radialGradient_frag = PRECISION R"(
uniform vec4 u_startColor;
uniform vec4 u_endColor;
uniform vec2 u_center;
uniform float u_radius;
uniform float u_expand;
varying vec4 v_position;

void main() {
    float d = distance(v_position.xy, u_center) / u_radius;
    if (d <= u_expand)
        gl_FragColor = u_startColor;
    else if (d <= 1.0)
        gl_FragColor = mix(u_startColor, u_endColor, (d - u_expand) / (1.0 - u_expand));
    else
        gl_FragColor = vec4(0.0);
}
)";

constexpr const char* positionTexture_vert = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
uniform mat4 u_MVPMatrix;
varying vec2 v_texCoord;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_texCoord = a_texCoord;
}
)";

constexpr const char* positionTexture_frag = PRECISION R"(
uniform sampler2D u_texture;
varying vec2 v_texCoord;

void main() { gl_FragColor = texture2D(u_texture, v_texCoord); }
)";

// One uniform colours the whole draw, so the vertices need no colour attribute.
constexpr const char* positionUColor_vert = R"(
attribute vec4 a_position;
uniform vec4 u_color;
uniform mat4 u_MVPMatrix;
varying vec4 v_color;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_color = u_color;
}
)";

constexpr const char* positionUColor_frag = positionColor_frag;

// Takes three components and sets w to 1 itself, so that the matrix's translation applies.
constexpr const char* lineColor3D_vert = R"(
attribute vec3 a_position;
attribute vec4 a_color;
uniform mat4 u_MVPMatrix;
varying vec4 v_color;

void main() {
    gl_Position = u_MVPMatrix * vec4(a_position, 1.0);
    v_color = a_color;
}
)";

constexpr const char* lineColor3D_frag = positionColor_frag;

} // namespace engine
