// Shallow water round land: turquoise, a foam line at the shore and a thin one further out. u: 0 at the shore to 1
// outside, v: round it.
#pragma blend alpha
#pragma turn -2
#pragma joins
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves

#ifdef VERTEX
out highp vec4 v_at;
out highp vec2 v_uv;
out float v_fog;

void main() {
    vec3 place = toWorld(a_position);
    // A little nearer along the line of sight: from high up its depth cannot be told from the sea's.
    gl_Position = toClip * vec4(mix(place, eye.xyz, 0.003), 1.0);
    v_at = vec4(place.xz / 26.0, a_uv.y * 2.0, 0.2 + fract(eye.w * 0.02));
    v_uv = a_uv;
    v_fog = fogAt(place) * 0.9;
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
in highp vec2 v_uv;
in float v_fog;
out vec4 result;

void main() {
    float web = texture(_WavesTex, v_at.xy).r;
    highp float r = v_uv.x + (texture(_WavesTex, v_at.zw).g - 0.5) * 0.10;
    vec2 sharp = 1.0 / max(fwidth(vec2(r, web)), vec2(0.03, 0.06));
    // Half as broad as they are far from the lines' middles.
    vec2 lines = clamp((vec2(0.030, 0.020) - abs(vec2(r) - vec2(0.065, 0.280))) * sharp.x + 0.5, 0.0, 1.0);
    web = clamp((web - 0.85 - clamp(r * 0.2 - 0.02, 0.0, 0.14)) * sharp.y + 0.5, 0.0, 1.0);
    float white = clamp(max(lines.x, lines.y * 0.55) + web * 0.55, 0.0, 1.0);
    float alpha = clamp(1.5 - r * 1.5, 0.0, 1.0) * 0.92;
    result = vec4(encode(mix(mix(lagoon.rgb, vec3(1.0), white), fogColor.rgb, v_fog)) * alpha, alpha);
}
#endif
