// Whatever flies in a race, from the cells of one picture. Its alpha is the distance from a shape's edge: shapes are
// sharp at any size, and as they fade they grow thinner instead of pale. White water takes the colour of the hour.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _MainTex;  // = textures/data/effects
uniform vec4 _Glow;          // = 0.35 0 0 0    1: as bright at night as by day
uniform vec4 _Nearest;       // = 0 0.1 0 0     metres before the camera at which shapes begin, and are whole

#ifdef VERTEX
out highp vec2 v_uv;
out vec4 v_color;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_uv = a_uv;
    float whole = a_color.a * a_tint.a * smoothstep(_Nearest.x, _Nearest.y, gl_Position.w);
    v_color = vec4(encode(decode(a_color.rgb) * a_tint.rgb * mix(min(sun.rgb, 1.0), vec3(1.0), _Glow.x)), mix(1.0, 0.5, whole));
}
#endif

#ifdef FRAGMENT
in highp vec2 v_uv;
in vec4 v_color;  // alpha: where the shape is cut; at 1 nothing is left
out vec4 result;

void main() {
    vec4 c = texture(_MainTex, v_uv);
    float alpha = clamp((c.a - v_color.a) / max(fwidth(c.a), 0.015) + 1.0 - v_color.a, 0.0, 1.0);
    result = vec4(c.rgb * v_color.rgb * alpha, alpha);
}
#endif
