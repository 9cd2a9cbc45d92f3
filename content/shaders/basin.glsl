// What lies under a pool's water: deeper is bluer, and the waves above throw moving webs of light on it.
#pragma cull off
#define THIN_NEARBY 3.0, 4.5
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves

#ifdef VERTEX
out vec3 v_color;
out highp vec4 v_at;
out vec3 v_water;  // depth, fog, garden

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    vec2 at = a_position.xz + a_position.y * vec2(0.62, 0.78);
    float drift = fract(eye.w * 0.03);
    v_at = vec4(at / 15.0 + drift, at / 23.0 - drift);
    v_color = decode(a_color.rgb);
    float isGarden = step(0.01, a_surface.x), depth = clamp(-a_position.y / 18.0, 0.0, 1.0);
    v_color *= 1.0 + 0.45 * isGarden * dot(normalToWorld(a_normal), vec3(0.40, 0.80, 0.45));
    v_water = vec3(depth, fogAt(place), isGarden);
}
#endif

#ifdef FRAGMENT
in vec3 v_color;
in highp vec4 v_at;
in vec3 v_water;
out vec4 result;

void main() {
    thinOut(max(shareNearby(), 1.0 - v_water.z));  // the camera swims through leaves
    float webs = smoothstep(0.70, 0.95, texture(_WavesTex, v_at.xy).r) + smoothstep(0.74, 0.98, texture(_WavesTex, v_at.zw).r);
    vec3 c = v_color * mix(vec3(0.85, 1.0, 1.0), vec3(0.20, 0.66, 0.92), v_water.x * (1.0 - 0.85 * v_water.z));
    c += vec3(0.30, 0.42, 0.36) * webs * (0.75 - 0.35 * v_water.x) * (1.0 - 0.5 * v_water.z);
    result = vec4(encode(mix(c * (1.0 - 0.25 * cloudLight.w), fogColor.rgb, v_water.y)), 1.0);
}
#endif
