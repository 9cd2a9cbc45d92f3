// The shell of a slide, see engine/picture/SlideMesh.h: two-tone bands that show speed, a stripe below the rim, round
// lips, and the outside. Colours are picked by place, so that their edges stay sharp on any mesh.
#pragma turn 2
#pragma joins
#include "common.glsl"
#include "lighting.glsl"

uniform vec4 _BandColor;     // = #FF7A5C
uniform vec4 _LipColor;      // = #FFF3DC
uniform vec4 _StripeColor;   // = #FFC91F
uniform vec4 _OutsideColor;  // = #E23A4A
uniform highp vec4 _Bands;   // = 6 0.784 0.896 0    metres; the stripe's edges, as shares of the way to the rim

#ifdef VERTEX
out vec3 v_color;  // of the lane
out vec3 v_main;
out highp vec2 v_uv;
out vec3 v_times;  // the light, fog included
out vec3 v_plus;
out vec2 v_rest;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    // From far away depths are too coarse to tell the floor from the water right above it: so the floor, not its rims,
    // counts as further off by a few steps of theirs.
    gl_Position.z += 3e-6 * gl_Position.w * max(1.0 - a_uv.x * a_uv.x, 0.0);
    v_color = decode(a_color.rgb);
    v_main = a_tint.rgb * v_color;
    v_uv = vec2(a_uv.x, (a_along.x + a_uv.y * a_along.y) / _Bands.x * 0.5);
    Light light = lightAt(a_color.a, normalToWorld(a_normal), normalize(eye.xyz - place), 0.12);
    float lamps = lamplightAt(distance(eye.xyz, place) * 0.6) * 0.55;
    light.times = mix(light.times, vec3(0.95, 0.80, 0.66), lamps);
    light.plus *= 1.0 - lamps;
    float fog = fogAt(place), clear = 1.0 - fog;
    v_times = light.times * clear;
    v_plus = light.plus * clear + fogColor.rgb * fog;
    v_rest = vec2(light.rich, light.warm) * clear;
}
#endif

#ifdef FRAGMENT
in vec3 v_color;
in vec3 v_main;
in highp vec2 v_uv;
in vec3 v_times;
in vec3 v_plus;
in vec2 v_rest;
out vec4 result;

void main() {
#ifdef THIN_NEARBY
    thinOut(shareNearby());
#endif
    highp float u = abs(v_uv.x);
    highp float band = abs(fract(v_uv.y) - 0.5);  // 0 to 0.5 and back, once for two bands
    highp vec2 sharp = 1.0 / max(fwidth(v_uv), 0.0001);
    float other = clamp((band - 0.25) * sharp.y + 0.5, 0.0, 1.0);
    vec3 c = mix(v_main, _BandColor.rgb * v_color, other);
    highp float middle = (_Bands.y + _Bands.z) * 0.5;
    highp float keel = v_uv.x - 2.5;  // of the outside: darkest there, so that it looks as round as it is
    // In a single tone, bends that lead away from the camera would look like sharp corners.
    float tone = (0.78 + 1.6 * keel * keel) * (1.12 - 0.34 * other);
    vec3 trim = v_uv.x > 2.0 ? _OutsideColor.rgb * tone : u > 1.0 ? _LipColor.rgb : _StripeColor.rgb;
    c = mix(c, trim * v_color, u > 1.0 ? 1.0 : clamp((_Bands.z - middle - abs(u - middle)) * sharp.x + 0.5, 0.0, 1.0));
    result = vec4(encode(lit(c, Light(v_times, v_plus, v_rest.x, v_rest.y))), 1.0);
}
#endif
