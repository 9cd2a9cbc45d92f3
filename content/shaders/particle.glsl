// Particles, trails and lines: a tinted picture that shines by itself and fades into the fog.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _MainTex;

#ifdef VERTEX
out highp vec2 v_uv;
out vec4 v_color;
out float v_fog;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_uv = a_uv;
    v_color = a_color * vec4(encode(a_tint.rgb), a_tint.a);
    v_fog = fogAt(place);
}
#endif

#ifdef FRAGMENT
in highp vec2 v_uv;
in vec4 v_color;
in float v_fog;
out vec4 result;

void main() {
    vec4 c = texture(_MainTex, v_uv) * vec4(v_color.rgb * v_color.a, v_color.a);
    result = vec4(mix(c.rgb, encode(fogColor.rgb) * c.a, v_fog), c.a);
}
#endif
