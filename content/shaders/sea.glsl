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

void main() {
    highp vec2 at = v_place.xz / _Scale.x;
    highp float d = distance(v_place, eye.xyz) / _Scale.x;
    highp float drift = eye.w * 0.004;
    vec3 a = texture(_WavesTex, at / 52.0 + drift).rgb;
    vec3 b = texture(_WavesTex, at / 131.0 + vec2(0.3 - drift, drift)).rgb;
    vec3 c = mix(seaNear.rgb, seaMiddle.rgb, smoothstep(60.0, 500.0, d));
    c = mix(c, seaFar.rgb, smoothstep(500.0, 2600.0, d));
    c = mix(c, seaNear.rgb, smoothstep(0.45, 0.85, b.g) * 0.40);
    float fade = clamp(1.0 - d / 1100.0, 0.0, 1.0);
    c = mix(c, seaLine.rgb, crisp(0.80, 0.88, a.r) * smoothstep(0.35, 0.60, b.g) * fade * 0.50);
    c = mix(c, seaLine.rgb, crisp(0.93, 0.97, b.r) * fade * 0.22);
    c = mix(c, fogColor.rgb, smoothstep(1500.0, 4800.0, d));
    float fog = clamp((d * _Scale.x - fogRange.x) * fogRange.y, 0.0, 1.0) * fogColor.w * 0.5;
    result = vec4(encode(mix(c, fogColor.rgb, fog)), 1.0);
}
#endif
