// A ghost: pale and thin where it faces the eye, with a dark violet edge that shows on light water as against the sky.
#pragma blend alpha
#pragma bones
#include "common.glsl"

#ifdef VERTEX
out vec3 v_normal;
out vec4 v_toEye;  // w: how light the thing itself is

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_normal = normalToWorld(a_normal);
    v_toEye = vec4(normalize(eye.xyz - place), dot(a_color.rgb, vec3(0.33)));
}
#endif

#ifdef FRAGMENT
in vec3 v_normal;
in vec4 v_toEye;
out vec4 result;

void main() {
    float edge = smoothstep(0.3, 0.8, 1.0 - abs(dot(normalize(v_normal), normalize(v_toEye.xyz))));
    vec3 c = mix(mix(vec3(0.72, 0.64, 1.0), vec3(0.95, 0.92, 1.0), v_toEye.w), vec3(0.36, 0.16, 0.82), edge);
    float alpha = 0.50 + 0.42 * edge;
    result = vec4(c * alpha, alpha);
}
#endif
