// A soft light round a lamp, on any square from -1 to 1: it always faces the eye, and shines as the environment's
// lamps do.
#pragma blend alpha
#pragma cull off
#include "common.glsl"

#ifdef VERTEX
out highp vec2 v_uv;
out vec3 v_color;

void main() {
    vec3 middle = toWorld(vec3(0.0));
    float size = length(vec3(a_place0.x, a_place1.x, a_place2.x));
    vec3 right = normalize(cameraRight.xyz), up = normalize(cameraUp.xyz);
    vec3 place = middle + (right * a_position.x + up * a_position.y) * size;
    gl_Position = toClip * vec4(place, 1.0);
    // The lamp's own rim comes towards the eye below it, and must not cut it; but seen from below, the slide hides it.
    float nearness = mix(-1.2, 1.2 - a_position.y, a_place2.z / size);
    vec4 nearer = toClip * vec4(place + normalize(eye.xyz - middle) * size * nearness, 1.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
    v_uv = a_position.xy;
    v_color = a_tint.rgb * cloudLight.w * (1.0 - fogAt(middle));
}
#endif

#ifdef FRAGMENT
in highp vec2 v_uv;
in vec3 v_color;
out vec4 result;

void main() {
    float near = max(1.0 - length(v_uv), 0.0);
    near *= near * 0.8;
    result = vec4(encode(v_color) * near, near * 0.5);
}
#endif
