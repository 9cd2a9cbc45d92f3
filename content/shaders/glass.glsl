// Clear plastic: thin in the middle, solid towards the edge, one highlight. u, 0 to 1 round a tube, places two
// painted reflections; 0 for none.
#pragma blend alpha
#include "common.glsl"

#ifdef VERTEX
out vec3 v_color;
out vec4 v_normal;  // w: fog
out vec4 v_toEye;   // w: u

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_color = decode(a_color.rgb) * a_tint.rgb;
    v_normal = vec4(normalToWorld(a_normal), fogAt(place));
    v_toEye = vec4(normalize(eye.xyz - place), a_uv.x);
}
#endif

#ifdef FRAGMENT
in vec3 v_color;
in vec4 v_normal;
in vec4 v_toEye;
out vec4 result;

void main() {
    vec3 n = normalize(v_normal.xyz), v = normalize(v_toEye.xyz);
    float edge = pow(clamp(1.0 - abs(dot(n, v)), 0.0, 1.0), 1.6);
    float shine = smoothstep(0.955, 0.985, abs(dot(n, normalize(v + toSun.xyz))));
    float painted = smoothstep(0.0, 0.008, 0.028 - abs(v_toEye.w - 0.66)) * 0.55;
    painted += smoothstep(0.0, 0.006, 0.010 - abs(v_toEye.w - 0.72)) * 0.45;
    vec3 c = mix(v_color, vec3(1.0), clamp(edge * 0.55 + shine + painted, 0.0, 1.0));
    float alpha = clamp(0.20 + edge * 0.60 + shine * 0.8 + painted, 0.0, 1.0);
    alpha = 1.0 - (1.0 - alpha) * sqrt(1.0 - alpha);  // as light adds up, not as numbers do
    result = vec4(encode(mix(c, fogColor.rgb, v_normal.w)) * alpha, alpha);
}
#endif
