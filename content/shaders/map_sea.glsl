// The sea of the cups' map, seen from straight above: lines of foam that come and go, over their shadows.
#pragma blend alpha
#pragma cull off
#pragma depth read
#include "common.glsl"

uniform sampler2D _MainTex;  // = textures/data/waves

#ifdef VERTEX
out highp vec4 v_web;  // two places on the texture
out float v_alpha;

void main() {
    gl_Position = toClip * vec4(toWorld(a_position), 1.0);
    highp float time = eye.w * 0.012;
    v_web = vec4(a_uv + vec2(sin(time * 9.0) * 0.02, fract(time)), a_uv * 0.37 + vec2(0.4, fract(time * 0.7)));
    v_alpha = a_color.a;
}
#endif

#ifdef FRAGMENT
in highp vec4 v_web;
in float v_alpha;
out vec4 result;

void main() {
    vec4 a = texture(_MainTex, v_web.xy);
    float calm = 1.0 - clamp(texture(_MainTex, v_web.zw).g * 5.0 - 1.9, 0.0, 1.0);
    float height = 1.0 - length(vec2(1.0 - a.r, 0.16 * calm));
    float line = clamp((height - 0.90) / max(0.03, fwidth(height)) + 0.5, 0.0, 1.0);
    float shadow = clamp(a.a * 8.0 - 6.6, 0.0, 1.0) * (1.0 - calm) * (1.0 - line);
    result = vec4(vec3(line * 0.62), line * 0.62 + shadow * 0.10) * v_alpha;
}
#endif
