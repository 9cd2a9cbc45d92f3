// The figure on the main menu: toy light, with a sheen towards the sun, light from the water on its edges, and richer
// colours. Its values are the stage's.
#include "common.glsl"
#include "lighting.glsl"

uniform vec4 _MenuVibrance;     // = 0 0 0 0
uniform vec4 _MenuSheen;        // = 0 0 0 0
uniform vec4 _MenuSheenPower;   // = 4 0 0 0
uniform vec4 _MenuSheenColor;   // = #FFFFFF
uniform vec4 _MenuSunDir;       // = 0 1 0 0
uniform vec4 _MenuRimColor;     // = #FFFFFF
uniform vec4 _MenuRimStrength;  // = 0 0 0 0
uniform vec4 _MenuRimPower;     // = 3 0 0 0
uniform vec4 _MenuRimDir;       // = 0 -1 0 0

#ifdef VERTEX
out vec4 v_color;    // a: how open to light
out vec4 v_surface;  // gloss, glow, rim, fog
out vec3 v_normal;
out vec3 v_toEye;

void main() {
    vec3 place = toWorld(a_position);
    gl_Position = toClip * vec4(place, 1.0);
    v_color = vec4(decode(a_color.rgb) * a_tint.rgb, a_color.a);
    v_surface = vec4(a_surface.xyz, fogAt(place));
    v_normal = normalToWorld(a_normal);
    v_toEye = normalize(eye.xyz - place);
}
#endif

#ifdef FRAGMENT
in vec4 v_color;
in vec4 v_surface;
in vec3 v_normal;
in vec3 v_toEye;
out vec4 result;

void main() {
    vec3 n = normalize(v_normal), toEye = normalize(v_toEye);
    vec3 c = lit(v_color.rgb, lightAt(v_color.a, n, toEye, v_surface.z));
    float grey = dot(c, vec3(0.3, 0.6, 0.1)), spread = max(c.r, max(c.g, c.b)) - min(c.r, min(c.g, c.b));
    c = max(mix(vec3(grey), c, 1.0 + _MenuVibrance.x * (1.0 - clamp(spread, 0.0, 1.0))), 0.0);
    float towardsSun = max(dot(n, normalize(_MenuSunDir.xyz + toEye)), 0.0);
    c += _MenuSheenColor.rgb * (pow(towardsSun, _MenuSheenPower.x * 4.0) * _MenuSheen.x * 0.25 * v_surface.x);
    float edge = pow(1.0 - clamp(dot(n, toEye), 0.0, 1.0), _MenuRimPower.x);
    c += _MenuRimColor.rgb * (edge * clamp(dot(n, _MenuRimDir.xyz) + 0.3, 0.0, 1.0) * _MenuRimStrength.x * v_color.a);
    c = mix(c, glint.rgb, shineAt(n, toEye) * v_surface.x);
    c = mix(c, v_color.rgb, v_surface.y);
    result = vec4(encode(mix(c, fogColor.rgb, v_surface.w)), 1.0);
}
#endif
