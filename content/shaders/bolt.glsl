// Lightning along a line: two zigzags that jump about, white at the core, yellow and violet around it. It is seen from
// the rider on, whom the camera follows at the near end of `Begins`, never between the two.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

#ifdef VERTEX
out highp vec4 v_at;  // along, across, the number of the flash, and how far ahead

void main() {
    gl_Position = toClip * vec4(toWorld(a_position), 1.0);
    v_at = vec4(a_uv, mod(floor(eye.w * 16.0), 64.0), gl_Position.w);
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
out vec4 result;

const vec2 Begins = vec2(7.0, 11.0);  // metres before the camera

float corner(highp float number) { return fract(sin(number * 12.9898) * 437.5453); }

float awayFrom(highp float along, highp float seed) {
    highp float number = floor(along) + seed;
    return abs(v_at.y - mix(0.14, 0.86, mix(corner(number), corner(number + 1.0), fract(along))));
}

void main() {
    highp float flash = floor(v_at.z + 0.5);
    float away = min(awayFrom(v_at.x * 1.3, flash * 7.0), awayFrom(v_at.x * 2.1, flash * 11.0 + 40.0) * 1.8);
    away += 0.125 * (1.0 - smoothstep(Begins.x, Begins.y, v_at.w));  // it grows out of a point
    vec3 c = mix(vec3(1.0), vec3(1.0, 0.86, 0.1), smoothstep(0.02, 0.035, away));
    c = mix(c, vec3(0.62, 0.28, 1.0), smoothstep(0.07, 0.085, away));
    float alpha = 1.0 - smoothstep(0.11, 0.125, away);
    result = vec4(c * alpha, alpha);
}
#endif
