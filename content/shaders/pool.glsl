// Calm water in a pool. u: 0 in the middle to 1 at the rim. Rings spread from who swims in it.
#pragma cull off
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves
uniform vec4 _BodyColor;      // = #18BDEB
uniform vec4 _RimColor;       // = #7DF0F6
uniform vec4 _DeepColor;      // = #0787D8
uniform highp vec4 _TouchPos;
uniform vec4 _TouchStrength;  // = 0 0 0 0
uniform vec4 _Waves;          // = 1 1 0 0    x: their size; y: how strong their lines are

#ifdef VERTEX
out highp vec4 v_at;
out highp vec2 v_uv;  // and fog
out highp vec2 v_fromTouch;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    float drift = eye.w * 0.01;
    vec2 at = place.xz / _Waves.x;
    v_at = vec4(at / 7.0 + fract(drift), at / 15.0 + vec2(0.2 - fract(drift), 0.4));
    v_uv = vec2(a_uv.x, fogAt(place));
    v_fromTouch = place.xz - _TouchPos.xz;
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
in highp vec2 v_uv;
in highp vec2 v_fromTouch;
out vec4 result;

// Two each 3 metres, moving outwards; broken where the waves are high.
float rings(float wave) {
    if (_TouchStrength.x == 0.0) return 0.0;  // nobody swims there, as in most pools
    highp float away = length(v_fromTouch);
    highp float turn = abs(fract(away * 0.67 - fract(eye.w * 0.6) + wave * 0.2) - 0.5);
    float seen = smoothstep(0.5, 1.5, away) * (1.0 - smoothstep(2.0, 8.0, away)) * _TouchStrength.x;
    return crisp(0.45, 0.48, turn + (wave - 0.5) * 0.08) * seen;
}

void main() {
    vec3 a = texture(_WavesTex, v_at.xy).rgb;
    vec3 b = texture(_WavesTex, v_at.zw).rgb;
    highp float r = v_uv.x + (b.g - 0.5) * 0.05;
    vec3 c = mix(_BodyColor.rgb, _RimColor.rgb, smoothstep(0.45, 1.0, r));
    c = mix(c, _DeepColor.rgb, smoothstep(0.45, 0.8, a.g) * 0.16);
    float web = crisp(0.80, 0.84, a.r - (1.0 - smoothstep(0.30, 0.62, b.g)) * 0.205) * 0.80 * _Waves.y;
    web *= mix(0.35, 1.0, smoothstep(5.0, 13.0, 1.0 / gl_FragCoord.w));  // calm right before the camera
    c = mix(c, vec3(0.38, 0.92, 0.96), crisp(0.89, 0.93, b.r) * 0.35);
    if (!gl_FrontFacing) c = mix(c, vec3(0.45, 1.0, 1.1), 0.9 - 0.5 * r);  // from below the sky shines through
    c = mix(c, vec3(1.0), max(max(web, rings(a.g)), crisp(0.935, 0.95, r))) * mix(mix(shade.rgb, sun.rgb, 0.85), vec3(0.9), cloudLight.w * 0.7);
    result = vec4(encode(mix(c, fogColor.rgb, v_uv.y)), 1.0);
}
#endif
