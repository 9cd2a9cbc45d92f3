// Pictures of the interface: texture times colour, as they were painted.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _MainTex;
uniform highp vec4 _MainTex_ST;  // = 1 1 0 0

#ifdef VERTEX
out highp vec2 v_uv;
out vec4 v_color;

void main() {
    gl_Position = toClip * vec4(toWorld(a_position), 1.0);
    v_uv = a_uv * _MainTex_ST.xy + _MainTex_ST.zw;
    v_color = vec4(a_color.rgb * a_color.a, a_color.a) * vec4(encode(a_tint.rgb) * a_tint.a, a_tint.a);
}
#endif

#ifdef FRAGMENT
in highp vec2 v_uv;
in vec4 v_color;
out vec4 result;

void main() { result = texture(_MainTex, v_uv) * v_color; }
#endif
