// Puffs whose normals are bent towards the heap's middle, so that it is shaded as one. Their own outline melts into
// the sky.
#include "common.glsl"

#ifdef VERTEX
out vec4 v_color;  // a: fog

void main() {
    vec3 place = toWorld(a_position), n = normalToWorld(a_normal);
    gl_Position = toClip * vec4(place, 1.0);
    float ramp = smoothstep(0.12, 0.92, dot(n, toSun.xyz) * 0.30 + n.y * 0.26 + 0.45);
    v_color = vec4(mix(cloudShade.rgb, cloudLight.rgb, ramp), fogAt(place) * 0.30);
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
out vec4 result;

void main() { result = vec4(encode(mix(v_color.rgb, fogColor.rgb, v_color.a)), 1.0); }
#endif
