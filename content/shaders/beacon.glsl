// A soft light round a pickup, on a sprite: it always faces the eye, is as wide as its object's x axis is long, and
// fades into the fog.
#pragma blend alpha
#pragma cull off
#define THIN_NEARBY 4.5, 9.0
#include "common.glsl"

uniform vec4 _TintColor;  // = 1 1 1 0

#ifdef VERTEX
out highp vec2 v_uv;
out float v_clear;

void main() {
    vec3 middle = toWorld(vec3(0.0));
    float size = length(vec3(a_place0.x, a_place1.x, a_place2.x));
    v_uv = a_uv * 2.0 - 1.0;
    vec3 aside = normalize(cameraRight.xyz) * v_uv.x + normalize(cameraUp.xyz) * v_uv.y;
    gl_Position = toClip * vec4(middle + aside * size, 1.0);
    v_clear = 1.0 - fogAt(middle);
}
#endif

#ifdef FRAGMENT
in highp vec2 v_uv;
in float v_clear;
out vec4 result;

void main() {
    float glow = min((1.0 - smoothstep(0.0, 1.0, length(v_uv))) * _TintColor.a * 2.0, 1.0);
    float alpha = glow * v_clear * shareNearby();
    result = vec4(encode(_TintColor.rgb) * alpha, alpha * 0.6);
}
#endif
