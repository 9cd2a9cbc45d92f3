// What a ring does to the water: a soft shadow below it, a ragged foam ring, and behind it two lines that spread and
// fade. Drawn on a SurfaceDecal of 3.4 by 7.3 metres whose centre lies 2.15 behind the ring.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

uniform sampler2D _WavesTex;  // = textures/data/waves
uniform vec4 _ShadowColor;    // = #063C8C
uniform vec4 _Wake;           // = 0.8 1 0.55 0    strength of wake, foam and shadow; the decal's colour multiplies them

#ifdef VERTEX
out highp vec4 v_at;  // metres from the ring, and moving noise
out float v_fog;
out vec3 v_wake;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    // Slides bend and water waves: compared with them it lies a little nearer.
    vec4 nearer = toClip * vec4(place + normalize(eye.xyz - place) * 0.1, 1.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
    vec2 at = a_uv * vec2(1.7, 3.65) - vec2(0.0, 2.15);
    v_wake = _Wake.xyz * a_color.rgb;
    float flow = v_wake.x > 0.0 ? 0.7 : 0.05;
    v_at = vec4(at, at / vec2(2.4, 6.0) + vec2(0.0, fract(eye.w * flow)));
    v_fog = fogAt(place);
}
#endif

#ifdef FRAGMENT
in highp vec4 v_at;
in float v_fog;
in vec3 v_wake;
out vec4 result;

void main() {
    vec2 waves = texture(_WavesTex, v_at.zw).rg;
    float noise = waves.g;
    highp float r = length(v_at.xy) / 1.45;
    float shadow = (1.0 - smoothstep(0.35, 1.0, r)) * v_wake.z;
    float bays = (noise - 0.5) * 0.30 + (waves.r - 0.5) * 0.10;
    if (v_wake.x == 0.0) bays /= 1.0 + 5.0 * abs(bays);  // a deep one would bare the belly of a ring that lies still
    highp float ragged = r + bays, sharp = 1.0 / max(fwidth(r), 0.03);
    // The ring must never be covered. Where it lies still one sees below its belly.
    float outside = clamp((r - 0.52 - min(v_wake.x * 0.5, 0.11)) * sharp + 0.5, 0.0, 1.0);
    float foam = clamp((0.79 + min(v_wake.x, 0.05) - ragged) * sharp + 0.5, 0.0, 1.0) * v_wake.y;
    highp float behind = (v_at.y + 2.6) / 3.2;  // 1 at the ring to -1
    highp float off = abs(abs(v_at.x / 1.5) - (0.84 - behind * 0.24));
    float near = clamp(behind * 0.5 + 0.5, 0.0, 1.0);  // they get slim, soft and pale
    float width = near * 0.11 + (noise - 0.5) * 0.05;
    float wake = clamp((width - off) / (0.12 - near * 0.08), 0.0, 1.0) * near * min(v_wake.x * 1.3, 1.0) * clamp(1.0 - v_at.y * 2.0, 0.0, 1.0);
    float white = max(foam, wake) * outside;
    float alpha = max(white, shadow);
    vec3 lit = sun.rgb * mix(vec3(0.50, 0.74, 0.92), vec3(1.0), smoothstep(0.60, 0.80, r));  // the ring shades its foam
    vec3 c = mix(_ShadowColor.rgb, lit, white / max(alpha, 0.001));
    result = vec4(encode(mix(c, fogColor.rgb, v_fog)) * alpha, alpha);
}
#endif
