// Shallow water round land: turquoise, a foam line at the shore and a thin one further out. u: 0 at the shore to 1
// outside, v: round it.
#pragma blend alpha
#pragma turn -1
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves

#ifdef VERTEX
out highp vec4 v_at;
out vec2 v_uv;
out float v_fog;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_at = vec4(place.xz / 26.0, a_uv.y * 2.0, 0.2 + fract(eye.w * 0.02));
    v_uv = a_uv;
    v_fog = fogAt(place) * 0.9;
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
in vec2 v_uv;
in float v_fog;
out vec4 result;

void main() {
    float web = texture(_WavesTex, v_at.xy).r;
    float r = v_uv.x + (texture(_WavesTex, v_at.zw).g - 0.5) * 0.10;
    float line = crisp(0.02, 0.05, r) * (1.0 - crisp(0.07, 0.12, r));
    float outer = crisp(0.24, 0.27, r) * (1.0 - crisp(0.28, 0.32, r)) * 0.55;
    web = crisp(0.82, 0.88, web - smoothstep(0.1, 0.8, r) * 0.14) * 0.55;
    vec3 c = mix(lagoon.rgb, vec3(1.0), clamp(max(line, outer) + web, 0.0, 1.0));
    float alpha = (1.0 - smoothstep(0.35, 1.0, r)) * 0.92;
    result = vec4(encode(mix(c, fogColor.rgb, v_fog)) * alpha, alpha);
}
#endif
