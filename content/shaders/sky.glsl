// The sky, drawn after all solid things, where nothing stands.
#pragma turn 4
#pragma cull off
#pragma depth read
#include "common.glsl"
#include "skylight.glsl"

uniform vec4 _Disc;       // = 0 0 0 0      of the sun or moon: cosines of its outer and inner edge; zero: none
uniform vec4 _DiscColor;  // = #FFFDE8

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
    vec3 d = normalize(v_ray);
    vec3 c = skyAt(d);
    if (_Disc.y > 0.0) c = mix(c, _DiscColor.rgb, smoothstep(_Disc.x, _Disc.y, dot(d, glowAt.xyz)));
    result = vec4(encode(c), 1.0);
}
#endif
