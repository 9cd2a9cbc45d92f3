// A picture thrown onto what stands in a projector's box, which it darkens: white leaves things as they are. The second
// picture says, from left to right, how much of that is left along the way.
#pragma blend multiply
#pragma bones
#include "common.glsl"

uniform sampler2D _ShadowTex;
uniform sampler2D _FalloffTex;
uniform highp mat4 _FLW_WorldToCookie;   // x and y to 0..1 across the picture
uniform highp mat4 _FLW_WorldToFalloff;  // x to 0..1 along the way

#ifdef VERTEX
out highp vec3 v_at;

void main() {
    vec4 place = vec4(toWorld(a_position), 1.0);
    gl_Position = toClip * place;
    v_at = vec3((_FLW_WorldToCookie * place).xy, (_FLW_WorldToFalloff * place).x);
}
#endif

#ifdef FRAGMENT
in highp vec3 v_at;
out vec4 result;

void main() {
    highp vec3 away = abs(v_at - 0.5);
    float inside = max(away.x, max(away.y, away.z)) <= 0.5 ? 1.0 : 0.0;
    vec4 cookie = texture(_ShadowTex, v_at.xy);
    float strength = inside * cookie.a * texture(_FalloffTex, vec2(v_at.z, 0.5)).a;
    result = vec4(mix(vec3(1.0), cookie.rgb, strength), 1.0);
}
#endif
