// A sheet of foam over the whole picture, as when the camera goes through a splash. Any square from -1 to 1 will do.
#pragma blend alpha
#pragma cull off
#pragma depth off
#include "common.glsl"

uniform highp vec4 _Sheet;  // = 0 0 0 0    its lower and upper edge, in heights of the picture; how far its scallops ran

#ifdef VERTEX
out highp vec2 v_at;

void main() {
    v_at = sign(a_position.xy) * 0.5 + 0.5;
    gl_Position = vec4(sign(a_position.xy), 0.0, 1.0);
    v_at.x *= screen.x * screen.w;
}
#endif

#ifdef FRAGMENT
in highp vec2 v_at;
out vec4 result;

highp float scallops(highp float x) {
    return 0.085 * abs(sin(x * 7.0 + _Sheet.z)) + 0.045 * abs(sin(x * 15.0 - _Sheet.z * 1.7));
}

void main() {
    highp float below = v_at.y - _Sheet.x + scallops(v_at.x + 0.3), above = _Sheet.y + scallops(v_at.x) - v_at.y;
    highp float inside = min(below, above);
    highp float row = fract(v_at.y * 2.6 - _Sheet.z * 0.8 + scallops(v_at.x * 1.3 + _Sheet.z * 0.2) * 3.0);
    vec3 c = mix(vec3(0.20, 0.74, 0.96), vec3(0.37, 0.87, 1.0), crisp(0.0, 0.01, row) - crisp(0.34, 0.35, row));
    c = mix(vec3(1.0), c, crisp(0.11, 0.115, inside));
    c = mix(vec3(0.62, 0.93, 1.0), c, crisp(0.035, 0.04, inside));
    result = vec4(c, 1.0) * crisp(0.0, 0.004, inside);
}
#endif
