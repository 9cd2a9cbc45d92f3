// The open sea: three colours by distance, and two webs of light lines that fade out.
#pragma turn 3
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves
uniform vec4 _Scale;          // = 1 0 0 0    of all distances: smaller for stages seen from close by

#ifdef VERTEX
out highp vec3 v_place;

void main() {
    v_place = toWorld(a_position);
    gl_Position = toClip * vec4(v_place, 1.0);
}
#endif

#ifdef FRAGMENT
in highp vec3 v_place;
out vec4 result;

// One of the webs, each twice as wide as the one before. y: where the water is deep and calm.
vec2 web(highp vec2 at, float number) {
    float drift = eye.w * 0.004;
    return texture(_WavesTex, at / (52.0 * exp2(number)) + vec2(drift, 0.37) * (1.0 + number)).rg;
}

// From further up, and so from further away, wider webs take the place of finer ones.
void main() {
    highp vec2 at = v_place.xz / _Scale.x;
    highp float metres = distance(v_place, eye.xyz) / _Scale.x, d = metres / fogRange.z;
    float level = log2(fogRange.z), wider = fract(level);
    vec2 fine = web(at, floor(level)), middle = web(at, floor(level) + 1.0), coarse = web(at, floor(level) + 2.0);
    float calm = mix(middle.y, coarse.y, wider);
    vec3 c = mix(seaNear.rgb, seaMiddle.rgb, smoothstep(60.0, 500.0, d));
    c = mix(c, seaFar.rgb, smoothstep(500.0, 2600.0, d));
    c = mix(c, seaNear.rgb, smoothstep(0.45, 0.85, calm) * 0.40);
    float fade = clamp(1.0 - d / 1100.0, 0.0, 1.0), where = smoothstep(0.35, 0.60, calm) * fade;
    c = mix(c, seaLine.rgb, crisp(0.80, 0.88, fine.x) * where * 0.50 * (1.0 - wider));
    c = mix(c, seaLine.rgb, crisp(mix(0.93, 0.80, wider), mix(0.97, 0.88, wider), middle.x) * mix(fade * 0.22, where * 0.50, wider));
    c = mix(c, seaLine.rgb, crisp(0.93, 0.97, coarse.x) * fade * 0.22 * wider);
    c = mix(c, fogColor.rgb, smoothstep(1500.0, 4800.0, max(d, metres * 0.4)));
    float fog = clamp((d * fogRange.z * _Scale.x - fogRange.x) * fogRange.y, 0.0, 1.0) * fogColor.w * 0.5;
    result = vec4(encode(mix(c, fogColor.rgb, fog)), 1.0);
}
#endif
