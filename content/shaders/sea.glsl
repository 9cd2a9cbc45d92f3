// The open sea: three colours by distance, and two webs of light lines that fade out. From further up, and so from
// further away, wider webs take the place of finer ones.
#pragma turn 4
#include "common.glsl"
#include "skylight.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves
uniform highp vec4 _Scale;    // = 1 0 0 0    of all distances: smaller for stages seen from close by

#ifdef VERTEX
out highp vec3 v_place;
out highp vec4 v_webs;  // on the texture: the finer web, and one twice as wide

void main() {
    v_place = toWorld(a_position);
    gl_Position = toClip * vec4(v_place, 1.0);
    float number = floor(log2(fogRange.z) + 0.3), width = 52.0 * exp2(number) * _Scale.x;
    vec2 drift = vec2(eye.w * 0.004, 0.37);
    v_webs = vec4(v_place.xz / width + drift * (1.0 + number), v_place.xz / (width * 2.0) + drift * (2.0 + number));
}
#endif

#ifdef FRAGMENT
in highp vec3 v_place;
in highp vec4 v_webs;
out vec4 result;

void main() {
    highp float metres = distance(v_place, eye.xyz), d = metres / (_Scale.x * fogRange.z);
    // Seen at a flat angle, lines would blur too early.
    float fine = texture(_WavesTex, v_webs.xy, -1.0).r;
    vec2 wide = texture(_WavesTex, v_webs.zw, -1.0).rg;  // g: where the water is deep and calm
    // How far off it is, for each of the colours.
    vec3 far = vec3(d, d, max(d, metres / _Scale.x * 0.4)) * vec3(0.0025, 0.0004, 0.00032);
    far = clamp(far - vec3(0.22, 0.16, 0.5), 0.0, 1.0);
    vec3 c = mix(seaNear.rgb, seaMiddle.rgb, far.x * (1.0 - clamp(wide.y - 0.45, 0.0, 0.4)));
    c = mix(c, seaFar.rgb, far.y);
    vec2 webs = vec2(fine, wide.x), lines = clamp((webs - 0.84) / max(vec2(0.08), fwidth(webs)) + 0.5, 0.0, 1.0);
    float wider = fract(log2(fogRange.z) + 0.3);
    float line = max(lines.x * (1.0 - wider), lines.y * wider) * (0.08 + clamp(wide.y * 4.0 - 1.6, 0.0, 1.0) * 0.45);
    c = mix(c, seaLine.rgb, line * clamp(1.0 - d / 1100.0, 0.0, 1.0));
    highp vec3 mirrored = (v_place - eye.xyz) * vec3(1.0, -1.0, 1.0) / metres;
    vec3 haze = fogColor.rgb + glowTowards(mirrored);
    result = vec4(encode(mix(c, haze, 1.0 - (1.0 - far.z) * (1.0 - fogAfter(metres) * 0.5))), 1.0);
}
#endif
