// Running water on a slide, see engine/picture/SlideMesh.h: sharp white lines that thin out in calm patches, the same
// web beneath in the deep colour, streaks that show speed, a ragged foaming shore. "water" draws the middle, which
// hides what is below; "shore" the edges.
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves
uniform vec4 _LightColor;     // = #5FE3FF
uniform vec4 _DeepColor;      // = #0787D8
uniform vec4 _FoamColor;      // = #FFFFFF
uniform vec4 _StreakColor;    // = #B4F2FF
uniform vec4 _BodyColor;      // = #12B4EE
uniform vec4 _ScrollSpeed;    // = 0 1 0 0      times the usual speed
uniform vec4 _HalfWidth;      // = 3.93 0 0 0   metres
uniform vec4 _Along;          // = 0 1 0 0      where on the track this piece begins, and which way it runs

#ifdef VERTEX
out highp vec4 v_web;   // two places on the texture
out vec4 v_side;        // across, near, light, fog
out vec3 v_tint;
out float v_edge;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    float across = a_uv.x * _HalfWidth.x * _Along.y, along = _Along.x + a_uv.y * _Along.y, time = eye.w * _ScrollSpeed.y;
    // Whole turns of the texture are left out: numbers stay small however long the slide and the day.
    v_web = vec4(across / 5.5, along / 10.0 - fract(time * 0.9), across / 9.0 + 0.4, along / 21.0 - fract(time * 0.6));
    vec3 n = normalToWorld(a_normal), toEye = eye.xyz - place;
    float distance = length(toEye);
    float ramp = smoothstep(0.15, 0.85, dot(n, toSun.xyz) * 0.5 + 0.5);
    v_side = vec4(a_uv.x, clamp(1.10 - distance / 110.0, 0.0, 1.0), ramp * 0.75 + 0.25, fogAt(place));
    v_tint = decode(a_color.rgb) * a_tint.rgb;
    float facing = 1.0 - abs(dot(n, toEye / distance));
    facing *= facing;
    v_edge = facing * facing * 0.22;
}
#endif

#ifdef FRAGMENT
in highp vec4 v_web;
in vec4 v_side;
in vec3 v_tint;
in float v_edge;
out vec4 result;

void main() {
    vec4 a = texture(_WavesTex, v_web.xy);
    vec3 b = texture(_WavesTex, v_web.zw).rgb;
    float side = abs(v_side.x), near = v_side.y;
    float shore = 1.0 - side - (b.g - 0.2) * 0.16;
    float lively = smoothstep(0.30, 0.62, b.g);
    float web = crisp(0.80, 0.84, a.r - (1.0 - lively) * 0.205);
    vec3 c = mix(_BodyColor.rgb, _LightColor.rgb, clamp(side * side * 0.80 + b.g * 0.25 - 0.10, 0.0, 1.0));
    c = mix(c, _LightColor.rgb, crisp(0.84, 0.90, b.r) * 0.45 * near);
    float deep = crisp(0.78, 0.84, a.a) * 0.50 * near * lively + smoothstep(0.5, 0.8, a.g) * 0.25;
    c = mix(c, _DeepColor.rgb, min(deep, 1.0));
    c = mix(c, _StreakColor.rgb, crisp(0.70, 0.76, b.b) * 0.50 * near) * v_tint;
    float foam = max(1.0 - crisp(0.040, 0.060, shore), web * near);
    c = mix(c, _FoamColor.rgb, foam) * mix(shade.rgb, sun.rgb, v_side.z);
    c = mix(c, skyLow.rgb, v_edge) + vec3(0.035, 0.0, 0.0);  // a little of the wall shines through
    float alpha = crisp(0.0, 0.02, shore);
    result = vec4(encode(mix(c, fogColor.rgb, v_side.w)) * alpha, alpha);
}
#endif
