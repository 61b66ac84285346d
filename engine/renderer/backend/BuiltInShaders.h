#pragma once

namespace engine {

// Sources of the engine's own programs, in GLSL ES. Vertex shaders take "a_position", "a_texCoord" and
// "a_color" as far as they need them, and "u_MVPMatrix".

extern const char* const positionTextureColor_vert;
extern const char* const positionTextureColor_frag;
/// Discards what is not more opaque than "u_alpha_value".
extern const char* const positionTextureColorAlphaTest_frag;

/// Colour from "u_texture", alpha from the red channel of "u_texture1".
extern const char* const etc1_frag;
extern const char* const etc1Gray_frag;
extern const char* const grayScale_frag;

extern const char* const label_normal_frag;
extern const char* const label_distanceNormal_frag;
/// "u_effectType" is 0 for the text, 1 for its outline and 2 for its shadow.
extern const char* const labelOutline_frag;
extern const char* const labelDistanceFieldGlow_frag;

/// Discs: the texture coordinate runs from the centre to a length of 1 at the edge.
extern const char* const positionColorLengthTexture_vert;
extern const char* const positionColorLengthTexture_frag;
/// Points as large as the texture coordinate's x.
extern const char* const positionColorTextureAsPointsize_vert;

extern const char* const positionColor_vert;
extern const char* const positionColor_frag;

extern const char* const position_vert;
extern const char* const layer_radialGradient_frag;

extern const char* const positionTexture_vert;
extern const char* const positionTexture_frag;

extern const char* const positionUColor_vert;
extern const char* const positionUColor_frag;

extern const char* const lineColor3D_vert;
extern const char* const lineColor3D_frag;

} // namespace engine
