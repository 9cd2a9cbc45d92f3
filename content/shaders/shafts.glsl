// Beams of light under water. They only add; a corner's red says how much.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

#ifdef VERTEX
out float v_light;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    float flicker = 0.75 + 0.25 * sin(eye.w * 2.0 + a_position.x + a_position.z);
    v_light = a_color.r * flicker * smoothstep(1.0, 5.0, distance(place, eye.xyz));
}
#endif

#ifdef FRAGMENT
in float v_light;
out vec4 result;

void main() { result = vec4(vec3(0.42, 0.40, 0.24) * v_light * v_light, 0.0); }
#endif
