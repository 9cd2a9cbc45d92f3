// The shell of a slide, see engine/picture/SlideMesh.h: two-tone bands that show speed, a stripe below the rim, round
// lips, and the outside. Colours are picked by place, so that their edges stay sharp on any mesh.
#pragma turn 2
#include "common.glsl"
#include "lighting.glsl"

uniform vec4 _BandColor;     // = #FF7A5C
uniform vec4 _LipColor;      // = #FFF3DC
uniform vec4 _StripeColor;   // = #FFC91F
uniform vec4 _OutsideColor;  // = #E23A4A
uniform vec4 _Bands;         // = 6 0.784 0.896 0    metres; the stripe's edges, as shares of the way to the rim
uniform vec4 _Along;         // = 0 1 0 0    where on the track this piece begins, and which way it runs

#ifdef VERTEX
out vec4 v_color;  // of the lane; a: how open to light
out vec3 v_main;
out vec2 v_uv;
out vec4 v_normal; // w: fog
out vec3 v_toEye;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_color = vec4(decode(a_color.rgb), a_color.a);
    v_main = a_tint.rgb;
    v_uv = vec2(a_uv.x, (_Along.x + a_uv.y * _Along.y) / _Bands.x * 0.5);
    v_normal = vec4(normalToWorld(a_normal), fogAt(place));
    v_toEye = normalize(eye.xyz - place);
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
in vec3 v_main;
in highp vec2 v_uv;
in vec4 v_normal;
in vec3 v_toEye;
out vec4 result;

void main() {
    float u = abs(v_uv.x);
    float soft = max(fwidth(u), 0.0001);
    highp float band = abs(fract(v_uv.y) - 0.5);  // 0 to 0.5 and back, once for two bands
    float bandSoft = max(fwidth(v_uv.y), 0.0001);
    vec3 c = mix(v_main, _BandColor.rgb, clamp((band - 0.25) / bandSoft + 0.5, 0.0, 1.0));
    float stripe = clamp((u - _Bands.y) / soft + 0.5, 0.0, 1.0) * clamp((_Bands.z - u) / soft + 0.5, 0.0, 1.0);
    c = mix(c, _StripeColor.rgb, stripe);
    c = u > 1.0 ? _LipColor.rgb : c;
    c = v_uv.x > 2.0 ? _OutsideColor.rgb : c;
    c = lit(c * v_color.rgb, v_color.a, normalize(v_normal.xyz), normalize(v_toEye), 0.30, 0.12);
    result = vec4(encode(mix(c, fogColor.rgb, v_normal.w)), 1.0);
}
#endif
