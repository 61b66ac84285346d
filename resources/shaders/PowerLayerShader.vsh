attribute vec2 a_position;
uniform mat4 u_MVPMatrix;

void main() {
    gl_Position = u_MVPMatrix * vec4(a_position, 0.0, 1.0);
    gl_PointSize = 2.0;
}
