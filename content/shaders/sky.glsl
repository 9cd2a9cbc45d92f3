// The sky, drawn after all solid things, where nothing stands. "victory" adds rays that turn round a place ahead.
#pragma turn 5
#pragma cull off
#pragma depth read
#include "common.glsl"
#include "skylight.glsl"

#ifdef VERTEX
out highp vec3 v_ray;

void main() {
    gl_Position = vec4(a_position.xy, 1.0, 1.0);
    v_ray = cameraForward.xyz + cameraRight.xyz * a_position.x + cameraUp.xyz * a_position.y;
}
#endif

#ifdef FRAGMENT
in highp vec3 v_ray;
out vec4 result;

#ifdef RAYS
float rayAt(highp vec3 d) {
    highp vec3 ahead = normalize(vec3(cameraForward.x, 0.0, cameraForward.z));
    highp vec2 at = vec2(dot(d, cross(vec3(0.0, 1.0, 0.0), ahead)), d.y - _Rays.w);
    highp float turn = (atan(at.y, at.x) / 6.2831853 + fract(eye.w * _Rays.z)) * _Rays.x;
    highp float wedge = abs(fract(turn) - 0.5) - 0.25, soft = max(_Rays.x * 0.0006 / max(length(at), 0.01), 0.002);
    float seen = clamp(1.0 - length(at) * 0.9, 0.0, 1.0) * smoothstep(0.0, 0.08, d.y);  // none where the sea begins
    return clamp(wedge / soft + 0.5, 0.0, 1.0) * seen * _Rays.y;
}
#else
float rayAt(highp vec3 d) { return 0.0; }
#endif

void main() {
    highp vec3 d = normalize(v_ray);
    vec3 sky = skyAt(d);
    float brightest = max(max(sky.r, sky.g), sky.b);  // white rays would be grey on a night sky: they take its hue
    vec3 light = mix(sky / max(brightest, 0.001), vec3(1.0), smoothstep(0.05, 0.4, brightest));
    result = vec4(encode(mix(sky, light, rayAt(d))), 1.0);
}
#endif
