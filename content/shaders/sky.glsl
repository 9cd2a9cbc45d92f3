// The sky, drawn after all solid things, where nothing stands.
#pragma turn 4
#pragma cull off
#pragma depth read
#include "common.glsl"
#include "skylight.glsl"

#ifdef VERTEX
out vec3 v_ray;

void main() {
    gl_Position = vec4(a_position.xy, 1.0, 1.0);
    v_ray = cameraForward.xyz + cameraRight.xyz * a_position.x + cameraUp.xyz * a_position.y;
}
#endif

#ifdef FRAGMENT
in vec3 v_ray;
out vec4 result;

void main() {
    result = vec4(encode(skyAt(normalize(v_ray))), 1.0);
}
#endif
