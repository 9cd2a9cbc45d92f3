// Clear plastic: thin in the middle, solid towards the edge, with painted reflections where u says so: 0 to 1 round a
// tube, 0 for none. "roof" is the same over closed slides: u runs from -1 to 1 from side to side. One looks through many
// of them at once, so they are clear but for white edges and the reflections, and the colour's alpha says how much of
// them is seen; above a half they turn to milk. Only where the watched rider is, up there, water runs along them.
#pragma blend alpha
#pragma joins
#include "common.glsl"

#ifdef ROOF
uniform sampler2D _WavesTex;  // = textures/data/waves
#endif

#ifdef VERTEX
out vec4 v_color;
out vec4 v_normal;  // w: fog
out vec3 v_toEye;
out highp vec2 v_at;  // u, and metres along
#ifdef ROOF
out highp vec2 v_film;  // where on the texture
out float v_wet;
#endif

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
#ifdef ROOF
    v_color = vec4(mix(shade.rgb, sun.rgb, 0.8), a_tint.a);
    v_film = vec2(a_uv.x * 1.1, a_uv.y / 16.0 - fract(eye.w * 0.8));
    vec3 ahead = normalize(cameraForward.xyz), off = place - eye.xyz - ahead * 7.0 + normalize(cameraUp.xyz) * 1.6;
    v_wet = 1.0 - smoothstep(0.8, 5.5, length(off - ahead * dot(off, ahead) * 0.5));  // round the rider
    v_wet *= step(dot(normalToWorld(a_normal), off), 0.0);  // inside: who lands there is seen through the outside
#else
    v_color = vec4(decode(a_color.rgb) * a_tint.rgb, 1.0);
#endif
    v_normal = vec4(normalToWorld(a_normal), fogAt(place));
    v_toEye = normalize(eye.xyz - place);
    v_at = a_uv;
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
in vec4 v_normal;
in vec3 v_toEye;
in highp vec2 v_at;
#ifdef ROOF
in highp vec2 v_film;
in float v_wet;
#endif
out vec4 result;

float stripe(float from, float width) {  // along the plastic
    return clamp((width - abs(v_at.x - from)) / max(fwidth(v_at.x), 0.0001), 0.0, 1.0);
}

void main() {
    vec3 n = normalize(v_normal.xyz), v = normalize(v_toEye);
    float slant = clamp(1.0 - abs(dot(n, v)), 0.0, 1.0);
#ifdef ROOF
    float edge = slant * slant * slant, white = stripe(0.42, 0.030) * 0.38 + stripe(0.50, 0.010) * 0.30;
    vec3 waves = texture(_WavesTex, v_film).rgb;
    float film = 0.46 + 0.24 * clamp(waves.b * 8.0 - 4.6, 0.0, 1.0) + 0.40 * clamp(waves.r * 16.0 - 13.6, 0.0, 1.0);
    float seen = v_color.a * 2.0, milk = max(seen - 1.0, 0.0);
    float alpha = clamp((0.01 + edge * 0.24) * seen + milk + white + film * v_wet, 0.0, 1.0);
    vec3 c = mix(v_color.rgb, vec3(0.36, 0.80, 1.0), 0.6 * v_wet);
#else
    vec3 mirror = normalize(v + toSun.xyz), off = n - mirror * sign(dot(n, mirror));  // a dot close to 1 would be coarse
    float edge = pow(slant, 1.6), shine = 1.0 - smoothstep(0.006, 0.015, 0.5 * dot(off, off));
    float white = stripe(0.66, 0.028) * 0.55 + stripe(0.72, 0.010) * 0.45 + shine;
    float alpha = clamp(0.20 + edge * 0.60 + white, 0.0, 1.0);
    alpha = 1.0 - (1.0 - alpha) * sqrt(1.0 - alpha);  // as light adds up, not as numbers do
    vec3 c = mix(v_color.rgb, vec3(1.0), clamp(edge * 0.55 + white, 0.0, 1.0));
#endif
    result = vec4(encode(mix(c, fogColor.rgb, v_normal.w)) * alpha, alpha);
}
#endif
