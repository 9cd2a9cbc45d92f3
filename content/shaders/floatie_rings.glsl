// Rings that spread from a swimming ring at rest (game/presentation/FloatieRings.h), on whatever flat thing has this
// material.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _WavesTex;             // = textures/data/waves
uniform vec4 _FLOATIE_RINGS;             // 1: there are any
uniform highp vec4 _FloatieRingsCenter;  // x, z, the furthest ring squared, how strong
uniform highp vec4 _FloatieRingsPulse;   // rounds a second, way, 1 / width, how many
uniform highp vec4 _FloatieRingsShape;   // where they begin, 1 / share in which they appear, age in seconds, 1 / how many
uniform highp vec4 _FloatieRingsNoise;   // how fine, metres that it moves them, how much it breaks them up, its speed
uniform highp vec4 _FloatieRingsEdge;    // from where a ring is seen, 1 / softness, the furthest point
uniform vec4 _FloatieRingsColor;

#ifdef VERTEX
out highp vec4 v_at;  // metres from the middle, and moving noise

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    vec2 at = place.xz - _FloatieRingsCenter.xy;
    v_at = vec4(at, at * _FloatieRingsNoise.x * 0.1 + vec2(0.0, fract(eye.w * _FloatieRingsNoise.w * 0.02)));
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
out vec4 result;

void main() {
    float noise = texture(_WavesTex, v_at.zw).g;
    highp float r = length(v_at.xy) + (noise - 0.5) * _FloatieRingsNoise.y;
    float white = 0.0;
    for (float i = 0.0; i < _FloatieRingsPulse.w; ++i) {
        highp float rounds = _FloatieRingsShape.z * _FloatieRingsPulse.x - i * _FloatieRingsShape.w;
        if (rounds < 0.0) break;
        highp float part = fract(rounds);
        highp float off = abs(r - _FloatieRingsShape.x - part * _FloatieRingsPulse.y) * _FloatieRingsPulse.z;
        float seen = min(part * _FloatieRingsShape.y, 1.0) * (1.0 - part * part);
        white = max(white, (1.0 - off) * seen + (noise - 0.5) * 0.5 * _FloatieRingsNoise.z);
    }
    float sharp = min(_FloatieRingsEdge.y, 1.0 / max(fwidth(white), 0.001));
    float alpha = clamp((white - _FloatieRingsEdge.x) * sharp, 0.0, 1.0) * _FloatieRingsCenter.w * _FLOATIE_RINGS.x;
    alpha *= step(r, _FloatieRingsEdge.z);
    result = vec4(encode(_FloatieRingsColor.rgb) * alpha, alpha);
}
#endif
