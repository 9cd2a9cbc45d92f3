// Everything solid: vertex colours in toy light.
#pragma joins
#pragma bones
#include "common.glsl"
#include "lighting.glsl"

#ifdef SHARK_FORM
uniform vec4 _EmissionColor;  // = #000000    black: it has no form
#endif

#ifdef BENDS
uniform highp vec4 _Bend;  // = 0 0 0 0    how it rises: with the square and the cube of x, with z and its square
#endif

#ifdef VERTEX
out vec4 v_color;    // a: how open to light
out vec4 v_surface;  // gloss, glow, rim, fog
out vec3 v_normal;
out vec3 v_toEye;
out float v_lamps;
#ifdef MENU_LIGHT
out highp vec3 v_own;
#endif
#ifdef WHOLE_BELOW
out float v_below;  // the camera
#endif
#ifdef WHOLE_UP_TO
out float v_height;  // over the sea
#endif
#ifdef WITHOUT_BELOW
out float v_hangs;  // more than 0: deeper than that below the model's origin
#endif

void main() {
    vec3 place = toWorld(a_position);
#ifdef BENDS
    float rise = (_Bend.x + _Bend.y * a_position.x) * a_position.x * a_position.x;
    rise += (_Bend.z + _Bend.w * a_position.z) * a_position.z;
    place += vec3(placeRow(0).y, placeRow(1).y, placeRow(2).y) * rise;
#endif
    gl_Position = toClip * vec4(place, 1.0);
#ifdef NEARER
    vec4 nearer = toClip * vec4(place + normalize(eye.xyz - place) * NEARER, 1.0);  // metres
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
#endif
    v_color = vec4(decode(a_color.rgb) * a_tint.rgb, a_color.a);
    v_surface = vec4(a_surface.xyz, fogAt(place));
#ifdef SHARK_FORM
    vec3 own = decode(a_color.rgb), hue = a_tint.rgb / max(a_tint.r, max(a_tint.g, a_tint.b));
    float isSkin = smoothstep(0.15, 0.4, own.b - own.r) * step(0.01, dot(_EmissionColor.rgb, vec3(1.0)));
    v_color.rgb = mix(own, vec3(hue.r * mix(1.0, 0.6, hue.b), sqrt(hue.g) * mix(0.85, 0.1, hue.b * hue.b), hue.b) * own.b, isSkin);
#endif
    v_normal = normalToWorld(a_normal);
    v_toEye = normalize(eye.xyz - place);
    v_lamps = lamplightAt(distance(eye.xyz, place)) * 0.88;
#ifdef MENU_LIGHT
    v_own = a_position;
#endif
#ifdef WHOLE_BELOW
    v_below = eye.y - place.y;
#endif
#ifdef WHOLE_UP_TO
    v_height = place.y - cameraForward.w;
#endif
#ifdef WITHOUT_BELOW
    v_hangs = float(a_position.y < WITHOUT_BELOW);
#endif
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
in vec4 v_surface;
in vec3 v_normal;
in vec3 v_toEye;
in float v_lamps;
#ifdef MENU_LIGHT
in highp vec3 v_own;
#endif
#ifdef WHOLE_BELOW
in float v_below;
#endif
#ifdef WHOLE_UP_TO
in float v_height;
#endif
#ifdef WITHOUT_BELOW
in float v_hangs;
#endif
out vec4 result;

void main() {
#ifdef WITHOUT_BELOW
    if (v_hangs > 0.0) discard;
#endif
#ifdef THIN_NEARBY
    float share = shareNearby();
#ifdef WHOLE_BELOW
    share = max(share, smoothstep(WHOLE_BELOW, v_below));
#endif
#ifdef WHOLE_UP_TO
    share = max(share, step(v_height, WHOLE_UP_TO));
#endif
#ifdef SHARE_LEFT
    share *= SHARE_LEFT;
#endif
    thinOut(share);
#endif
    vec3 n = normalize(v_normal), toEye = normalize(v_toEye);
    vec3 c = lit(v_color.rgb, lightAt(v_color.a, n, toEye, v_surface.z));
    // The sun leaves white paint no form: it turns blue towards the outline and below, and its glint shows.
    float white = smoothstep(0.55, 0.9, min(v_color.r, min(v_color.g, v_color.b)));
    float turned = clamp(1.05 - 0.65 * dot(n, toEye) - 0.6 * n.y, 0.2, 1.0);
    c = mix(c, min(c, vec3(1.0)) * vec3(0.50, 0.64, 0.95), white * turned);
    if (v_lamps > 0.0) c = mix(c, lamplit(v_color.rgb, n, toEye, v_color.a), v_lamps);
#ifdef MENU_LIGHT
    c = menuLight(c, n, toEye, v_surface.x, v_color.a, v_own);
#endif
#ifdef SHARK_FORM
    c += _EmissionColor.rgb * (0.08 + 0.7 * pow(1.0 - clamp(dot(n, toEye), 0.0, 1.0), 3.0));
#endif
    c = mix(c, glint.rgb, shineAt(n, toEye) * v_surface.x);
    c = mix(c, v_color.rgb, v_surface.y);
    result = vec4(encode(mix(c, fogColor.rgb, v_surface.w)), 1.0);
}
#endif
