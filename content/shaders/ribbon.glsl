// A ribbon of water or air behind what flies: streaks that tear apart towards its old end, always with sharp edges.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _WavesTex;      // = textures/data/waves
uniform highp vec4 _WavesTex_ST;  // = 1 1 0 0        more streaks along and across; z adds to the streaming
uniform vec4 _Tear;               // = 0.2 1.3 0 0    how much is torn away at the new and at the old end
uniform vec4 _Glow;               // = 0.35 0 0 0     1: as bright at night as by day
uniform vec4 _Nearest;            // = 0 0.1 0 0      metres before the camera at which it begins, and is whole

#ifdef VERTEX
out highp vec4 v_at;  // along, and the same in the texture; across, and half the width there
out vec4 v_color;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    float wide = max(a_surface.r, 0.004);
    v_at = vec4(a_uv.x, a_uv.x * 1.6 * _WavesTex_ST.x - fract(eye.w * 0.8) + _WavesTex_ST.z, (a_uv.y * 2.0 - 1.0) * wide, wide);
    v_color = vec4(encode(decode(a_color.rgb) * a_tint.rgb * mix(min(sun.rgb, 1.0), vec3(1.0), _Glow.x)), a_color.a * a_tint.a * smoothstep(_Nearest.x, _Nearest.y, gl_Position.w));
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
in vec4 v_color;
out vec4 result;

void main() {
    highp float side = v_at.z / v_at.w;
    float noise = smoothstep(0.30, 0.66, texture(_WavesTex, vec2((side + 1.0) * 0.225 * _WavesTex_ST.y + 0.1, v_at.y)).g);
    float left = 1.0 - abs(side) - noise * mix(_Tear.x, _Tear.y, v_at.x) - (1.0 - v_color.a);
    float alpha = crisp(0.0, 0.04, left);
    result = vec4(v_color.rgb * alpha, alpha);
}
#endif
