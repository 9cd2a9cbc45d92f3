// Thin broken rings on calm water, spreading slowly.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves
uniform vec4 _RingColor;      // = #FFFFFF
uniform vec4 _Strength;       // = 0.85 0 0 0

#ifdef VERTEX
out highp vec4 v_at;

void main() {
    gl_Position = toClip * vec4(toWorld(a_position), 1.0);
    v_at = vec4(a_uv, a_uv * 0.45 + 0.3);
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
out vec4 result;

float ring(highp float r, float at, float width, float noise) {
    return crisp(0.0, 0.006, width - abs(r - at) + (noise - 0.45) * 0.030);
}

void main() {
    float noise = texture(_WavesTex, v_at.zw).g;
    highp float r = length(v_at.xy) + (noise - 0.5) * 0.06;
    float rings = ring(r, 0.50, 0.016, noise) + ring(r, 0.70, 0.013, noise) + ring(r, 0.92, 0.010, noise);
    float alpha = rings * _Strength.x;
    result = vec4(encode(_RingColor.rgb) * alpha, alpha);
}
#endif
