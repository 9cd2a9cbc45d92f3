// Paper chips: plain colours that never darken.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

#ifdef VERTEX
out vec4 v_color;

void main() {
    gl_Position = toClip * vec4(toWorld(a_position), 1.0);
    v_color = vec4(a_color.rgb * encode(a_tint.rgb) * a_color.a, a_color.a);
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
out vec4 result;

void main() { result = v_color; }
#endif
