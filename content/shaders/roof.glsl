// The clear roof of closed slides: a breath of the slide's colour, whiter towards the edge, with two reflections along
// it. u: -1 to 1 from side to side. The colour's alpha says how much of it is seen.
#pragma blend alpha
#include "common.glsl"

#ifdef VERTEX
out vec4 v_color;
out vec4 v_normal;  // w: fog
out vec4 v_toEye;   // w: u

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_color = vec4(mix(vec3(0.86, 0.97, 1.0), a_tint.rgb, 0.12), a_tint.a);
    v_normal = vec4(normalToWorld(a_normal), fogAt(place));
    v_toEye = vec4(normalize(eye.xyz - place), a_uv.x);
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
in vec4 v_normal;
in vec4 v_toEye;
out vec4 result;

void main() {
    vec3 n = normalize(v_normal.xyz), v = normalize(v_toEye.xyz);
    float edge = pow(clamp(1.0 - abs(dot(n, v)), 0.0, 1.0), 2.0);
    float u = v_toEye.w, soft = max(fwidth(u), 0.0001);
    float painted = clamp((0.030 - abs(u - 0.42)) / soft, 0.0, 1.0) * 0.38 + clamp((0.010 - abs(u - 0.50)) / soft, 0.0, 1.0) * 0.30;
    float alpha = clamp((0.16 + edge * 0.36) * v_color.a * 2.0 + painted, 0.0, 1.0);
    vec3 c = mix(v_color.rgb, vec3(1.0), clamp(edge * 0.4 + painted, 0.0, 1.0)) * mix(shade.rgb, sun.rgb, 0.8);
    result = vec4(encode(mix(c, fogColor.rgb, v_normal.w)) * alpha, alpha);
}
#endif
