// The gradient sky with a glow round the sun. Drawn after all solid things, where nothing stands.
#pragma last
#pragma cull off
#pragma depth read
#include "common.glsl"

uniform vec4 _SunAt;    // = 0 0 0 0      where the glow is; zero: where the light comes from
uniform vec4 _Disc;     // = 0 0 0 0      cosines of its outer and inner edge; zero: no disc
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
    vec3 c = mix(skyLow.rgb, skyMiddle.rgb, smoothstep(0.0, 0.13, d.y));
    c = mix(c, skyTop.rgb, smoothstep(0.05, 0.48, d.y));
    c = mix(fogColor.rgb, c, smoothstep(-0.02, 0.05, d.y));
    float near = max(dot(d, dot(_SunAt.xyz, _SunAt.xyz) > 0.0 ? normalize(_SunAt.xyz) : toSun.xyz), 0.0);
    c += glow.rgb * (pow(near, 14.0) * glow.w);
    if (_Disc.y > 0.0) c = mix(c, _DiscColor.rgb, smoothstep(_Disc.x, _Disc.y, near));
    result = vec4(encode(c), 1.0);
}
#endif
