// A picture thrown onto what stands in a projector's box (engine/picture/Projector.h): markers. Figures stand before it.
#pragma blend alpha
#pragma bones
#include "common.glsl"

uniform sampler2D _ShadowTex;
uniform highp mat4 _WorldToCookie;  // to 0..1 across the picture and along the way

#ifdef VERTEX
out highp vec3 v_at;
out vec4 v_color;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_at = (_WorldToCookie * vec4(place, 1.0)).xyz;
    v_color = vec4(encode(a_tint.rgb), a_tint.a);
#ifdef SKINNED
    gl_Position = vec4(2.0, 2.0, 2.0, 1.0);  // outside
#endif
}
#endif

#ifdef FRAGMENT
in highp vec3 v_at;
in vec4 v_color;
out vec4 result;

void main() {
    highp vec3 away = abs(v_at - 0.5);
    float inside = max(away.x, max(away.y, away.z)) <= 0.5 ? 1.0 : 0.0;
    result = texture(_ShadowTex, v_at.xy) * vec4(v_color.rgb * v_color.a, v_color.a) * inside;
}
#endif
