// Paper chips: plain colours that never darken.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

#ifdef VERTEX
out vec4 v_color;

void main() {
    vec3 middle = toWorld(vec3(0.0)), place = toWorld(a_position);
    place = mix(middle, place, smoothstep(3.0, 6.0, distance(middle, eye.xyz)));  // none flies across the lens
    gl_Position = toClip * vec4(place, 1.0);
    v_color = vec4(a_color.rgb * encode(a_tint.rgb) * a_color.a, a_color.a);
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
out vec4 result;

void main() { result = v_color; }
#endif
