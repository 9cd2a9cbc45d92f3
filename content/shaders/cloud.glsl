// Heaps of puffs that always show the same side, so that the puffs, which their meshes have from back to front, melt into
// each other and into the sky. Normals are bent towards the heap's middle: it is shaded as one. The puffs' own normals
// stand in the surface channel (see Model.cpp). Who flies through one sees it thin out, and nobody sees one from above.
#pragma blend alpha
#pragma joins
#include "common.glsl"

#ifdef VERTEX
out vec4 v_color;  // a: fog
out vec3 v_normal;
out vec3 v_toEye;
out float v_thick;

void main() {
    vec3 middle = toWorld(vec3(0.0));
    vec3 away = normalize(middle - eye.xyz + vec3(0.0, 0.0, 0.001));
    vec3 right = normalize(vec3(away.z, 0.0, -away.x));
    vec3 size = sqrt(a_place0.xyz * a_place0.xyz + a_place1.xyz * a_place1.xyz + a_place2.xyz * a_place2.xyz);
    mat3 turn = mat3(right, cross(away, right), away);
    vec3 place = middle + turn * (a_position * size);
    vec3 n = turn * normalize(a_normal / size);
    gl_Position = toClip * vec4(place, 1.0);
    float ramp = smoothstep(0.12, 0.92, dot(n, toSun.xyz) * 0.30 + n.y * 0.26 + 0.45);
    v_color = vec4(mix(cloudShade.rgb, cloudLight.rgb, ramp), fogAt(place) * 0.30);
    v_normal = turn * ((a_surface.xyz * 2.0 - 1.0) / size * size.x);
    v_toEye = normalize(eye.xyz - place);
    v_thick = smoothstep(20.0, 70.0, distance(eye.xyz, place)) * (1.0 - smoothstep(0.6, 0.8, -away.y));
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
in vec3 v_normal;
in vec3 v_toEye;
in float v_thick;
out vec4 result;

void main() {
    // Puffs thin out from their edges: else one would see those behind through the ones in front.
    float thin = 1.0 - v_thick;
    float alpha = smoothstep(0.02 + 0.5 * thin, 0.42 + 1.0 * thin, dot(normalize(v_normal), normalize(v_toEye)));
    alpha *= min(v_thick * 2.0, 1.0);
    result = vec4(encode(mix(v_color.rgb, fogColor.rgb, v_color.a)) * alpha, alpha);
}
#endif
