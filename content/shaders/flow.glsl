// Running water on a slide, see engine/picture/SlideMesh.h: sharp white lines that thin out where it calms down, the same
// web beneath in the deep colour, streaks that show speed, a ragged foaming shore. "water" draws the middle, which
// hides what is below; "shore" the edges.
#pragma joins
#include "common.glsl"

uniform sampler2D _WavesTex;      // = textures/data/waves
uniform vec4 _LightColor;         // = #5FE3FF
uniform vec4 _DeepColor;          // = #0787D8
uniform vec4 _FoamColor;          // = #FFFFFF
uniform vec4 _StreakColor;        // = #B4F2FF
uniform vec4 _BodyColor;          // = #12B4EE
uniform highp vec4 _ScrollSpeed;  // = 0 -1 0 0     times the usual speed; downhill is negative
uniform highp vec4 _HalfWidth;    // = 3.93 0 0 0   metres

#ifdef VERTEX
out highp vec4 v_web;  // two places on the texture
out vec4 v_side;       // across, how much of the web is seen, where its white lines begin, how much is seen of them
out vec3 v_light;      // what is left of the water's colour, and what lies over it: sky at flat angles, fog
out vec3 v_haze;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    float aside = (a_color.a * 255.0 - 127.0) / 80.0;  // where lanes share their water
    float across = (a_uv.x + aside) * _HalfWidth.x * sign(a_along.y), along = a_along.x + a_uv.y * a_along.y;
    float time = eye.w * -_ScrollSpeed.y;
    // Whole turns of the texture are left out: numbers stay small however long the slide and the day.
    v_web = vec4(across / 5.5, along / 10.0 - fract(time * 0.9), across / 9.0 + 0.4, along / 21.0 - fract(time * 0.6));
    vec3 n = normalToWorld(a_normal), toEye = eye.xyz - place;
    float distance = length(toEye);
    // Right before the eye they would be as broad as riders.
    float close = clamp(1.15 - distance / 13.0, 0.0, 1.0);
    // Calm and lively stretches are longer than the web's cells: else there would be more ends of lines than lines.
    float lively = smoothstep(0.1, 1.6, sin(6.2832 * v_web.y + 1.2 * sin(across * 0.7)) + 0.7 * sin(6.2832 * v_web.w + across * 0.6));
    float near = clamp(1.10 - distance / 110.0, 0.0, 1.0);
    v_side = vec4(a_uv.x, near, 1.0 - (0.21 - 0.19 * close) * (0.1 + 0.9 * lively), near * min(lively * 3.0, 1.0));
    float ramp = smoothstep(0.15, 0.85, dot(n, toSun.xyz) * 0.5 + 0.5);
    float facing = 1.0 - abs(dot(n, toEye / distance));
    facing *= facing;
    float slant = facing * facing * 0.22, fog = fogAt(place);
    v_light = mix(mix(shade.rgb, sun.rgb, ramp * 0.75 + 0.25), vec3(0.8), cloudLight.w * 0.55);  // lamps light it
    v_light *= ((1.0 - slant) * (1.0 - fog));
    v_light *= decode(a_color.rgb) * a_tint.rgb;
    v_haze = mix(skyLow.rgb * slant + vec3(0.035, 0.0, 0.0), fogColor.rgb, fog);  // a little of the wall shines through
}
#endif

#ifdef FRAGMENT
in highp vec4 v_web;
in vec4 v_side;
in vec3 v_light;
in vec3 v_haze;
out vec4 result;

void main() {
#ifdef THIN_NEARBY
    thinOut(shareNearby());
#endif
    vec4 a = texture(_WavesTex, v_web.xy);
    vec3 b = texture(_WavesTex, v_web.zw).rgb;
    float side = abs(v_side.x), near = v_side.y;
    float shore = 1.032 - side - b.g * 0.16;
    float lively = clamp(b.g * 11.0 - 4.9, 0.0, 1.0);
    // Light, deep, streaks: how much of each. Only foam needs edges as sharp as pixels are.
    vec3 much = clamp(vec3(b.r, a.a, b.b) * vec3(16.0, 16.0, 8.0) - vec3(13.4, 12.5, 5.4), 0.0, 1.0);
    much *= vec3(0.40, 0.50 * lively, 0.42) * near;
    much.xy = clamp(much.xy + vec2(side * side * 0.80 + b.g * 0.25 - 0.10, a.g * 0.8 - 0.4), 0.0, 0.9);
    vec3 c = mix(_BodyColor.rgb, _LightColor.rgb, much.x);
    c = mix(mix(c, _DeepColor.rgb, much.y), _StreakColor.rgb, much.z);
    float web = clamp((a.r - v_side.z) / max(0.04, fwidth(a.r)) + 0.5, 0.0, 1.0) * v_side.w;
    float foam = max(clamp(3.0 - shore * 50.0, 0.0, 1.0), web);
    c = mix(c, _FoamColor.rgb, foam) * v_light + v_haze;
    result = vec4(encode(c), 1.0);
#ifndef SOLID
    result *= crisp(0.0, 0.02, shore);
#endif
}
#endif
