// The figure on the main menu: toy light, with a sheen towards the sun, light from the water on its edges, and richer
// colours. Its values are the stage's.
uniform vec4 _MenuVibrance;     // = 0 0 0 0
uniform vec4 _MenuSheen;        // = 0 0 0 0
uniform vec4 _MenuSheenPower;   // = 4 0 0 0
uniform vec4 _MenuSheenColor;   // = #FFFFFF
uniform vec4 _MenuSunDir;       // = 0 1 0 0
uniform vec4 _MenuRimColor;     // = #FFFFFF
uniform vec4 _MenuRimStrength;  // = 0 0 0 0
uniform vec4 _MenuRimPower;     // = 3 0 0 0
uniform vec4 _MenuRimDir;       // = 0 -1 0 0

vec3 menuLight(vec3 c, vec3 n, vec3 toEye, float gloss, float open) {
    float grey = dot(c, vec3(0.3, 0.6, 0.1)), spread = max(c.r, max(c.g, c.b)) - min(c.r, min(c.g, c.b));
    c = max(mix(vec3(grey), c, 1.0 + _MenuVibrance.x * (1.0 - clamp(spread, 0.0, 1.0))), 0.0);
    float towardsSun = max(dot(n, normalize(_MenuSunDir.xyz + toEye)), 0.0);
    c += _MenuSheenColor.rgb * (pow(towardsSun, _MenuSheenPower.x * 4.0) * _MenuSheen.x * 0.25 * gloss);
    float edge = pow(1.0 - clamp(dot(n, toEye), 0.0, 1.0), _MenuRimPower.x);
    return c + _MenuRimColor.rgb * (edge * clamp(dot(n, _MenuRimDir.xyz) + 0.3, 0.0, 1.0) * _MenuRimStrength.x * open);
}

#define MENU_LIGHT
#include "toy.glsl"
