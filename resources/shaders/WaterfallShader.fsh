// The density image of the heat map. The four nearest cells are blended by their opacity, so that the black of
// an empty cell does not darken its neighbours as it would with a linear filter.
#ifdef GL_ES
precision highp float;
#endif

uniform sampler2D u_texture;
uniform vec2 textureSize;
varying vec4 v_color;
varying vec2 v_texCoord;

vec4 premultipliedCell(vec2 cell) {
    vec4 color = texture2D(u_texture, (clamp(cell, vec2(0.0), textureSize - 1.0) + 0.5) / textureSize);
    return vec4(color.rgb * color.a, color.a);
}

void main() {
    vec2 place = v_texCoord * textureSize - 0.5;
    vec2 cell = floor(place);
    vec2 weight = place - cell;
    vec4 upper = mix(premultipliedCell(cell), premultipliedCell(cell + vec2(1.0, 0.0)), weight.x);
    vec4 lower = mix(premultipliedCell(cell + vec2(0.0, 1.0)), premultipliedCell(cell + 1.0), weight.x);
    vec4 color = mix(upper, lower, weight.y);
    gl_FragColor = v_color * vec4(color.rgb / max(color.a, 0.0001), color.a);
}
