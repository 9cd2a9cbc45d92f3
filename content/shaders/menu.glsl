// The figure on the main menu: toy light with the stage's own tones of light and shade, a sheen towards the sun, light
// from the water on its edges, a shadow where it sits in its ring, and a fine outline. Its values are the stage's.
uniform vec4 _MenuShadingOverride;        // = 0 0 0 0
uniform vec4 _MenuLightColor;             // = 1 1 1 1
uniform vec4 _MenuShadowColor;            // = 1 1 1 1
uniform vec4 _MenuShadowStrength;         // = 0 0 0 0
uniform vec4 _MenuShadeThreshold;         // = 0.5 0 0 0
uniform vec4 _MenuShadeSoftness;          // = 0.25 0 0 0
uniform vec4 _MenuAmbientUp;              // = 0 0 0 0
uniform vec4 _MenuAmbientDown;            // = 0 0 0 0
uniform vec4 _MenuAmbientStrength;        // = 0 0 0 0
uniform vec4 _MenuWhiteRolloff;           // = 0 0 0 0
uniform vec4 _MenuVibrance;               // = 0 0 0 0
uniform vec4 _MenuSheen;                  // = 0 0 0 0
uniform vec4 _MenuSheenPower;             // = 4 0 0 0
uniform vec4 _MenuSheenColor;             // = #FFFFFF
uniform vec4 _MenuSunDir;                 // = 0 1 0 0
uniform vec4 _MenuRimColor;               // = #FFFFFF
uniform vec4 _MenuRimStrength;            // = 0 0 0 0
uniform vec4 _MenuRimPower;               // = 3 0 0 0
uniform vec4 _MenuRimDir;                 // = 0 -1 0 0
uniform vec4 _MenuFloatieShadowColor;     // = 1 1 1 1
uniform vec4 _MenuFloatieShadowStrength;  // = 0 0 0 0
uniform vec4 _MenuFloatieShadowRadius;    // = 0.5 0 0 0
uniform vec4 _MenuFloatieShadowSoftness;  // = 0.6 0 0 0
uniform vec4 _MenuOutlineOverride;        // = 0 0 0 0
uniform vec4 _MenuOutlineColor;           // = #FFFFFF
uniform vec4 _MenuOutlineWidth;           // = 0 0 0 0

#ifdef FRAGMENT
// The toy light has shaded it already: the stage's tones only lean on that.
vec3 menuTones(vec3 c, vec3 n, highp vec3 own) {
    const float Lean = 0.25;
    float towards = dot(n, normalize(_MenuSunDir.xyz)) * 0.5 + 0.5, soft = _MenuShadeSoftness.x + 0.001;
    float light = smoothstep(_MenuShadeThreshold.x - soft, _MenuShadeThreshold.x + soft, towards);
    vec3 tone = mix(mix(vec3(1.0), _MenuShadowColor.rgb, _MenuShadowStrength.x), _MenuLightColor.rgb, light);
    tone += mix(_MenuAmbientDown.rgb, _MenuAmbientUp.rgb, n.y * 0.5 + 0.5) * _MenuAmbientStrength.x;
    float seat = 1.0 - smoothstep(0.0, _MenuFloatieShadowSoftness.x + 0.001, length(own.xz) - _MenuFloatieShadowRadius.x);
    seat *= _MenuFloatieShadowStrength.x * (1.0 - smoothstep(0.35, 0.65, own.y));
    c *= mix(vec3(1.0), tone, Lean) * mix(vec3(1.0), _MenuFloatieShadowColor.rgb, seat);
    return c / (1.0 + max(c - 0.8, 0.0) * _MenuWhiteRolloff.x);
}

// `own` is the place in the model, in metres.
vec3 menuLight(vec3 c, vec3 n, vec3 toEye, float gloss, float open, highp vec3 own) {
    c = mix(c, menuTones(c, n, own), _MenuShadingOverride.x);
    float grey = dot(c, vec3(0.3, 0.6, 0.1)), spread = max(c.r, max(c.g, c.b)) - min(c.r, min(c.g, c.b));
    c = max(mix(vec3(grey), c, 1.0 + _MenuVibrance.x * (1.0 - clamp(spread, 0.0, 1.0))), 0.0);
    float towardsSun = max(dot(n, normalize(_MenuSunDir.xyz + toEye)), 0.0);
    c += _MenuSheenColor.rgb * (pow(towardsSun, _MenuSheenPower.x * 4.0) * _MenuSheen.x * 0.25 * gloss);
    float facing = clamp(dot(n, toEye), 0.0, 1.0), edge = pow(1.0 - facing, _MenuRimPower.x);
    c += _MenuRimColor.rgb * (edge * clamp(dot(n, _MenuRimDir.xyz) + 0.3, 0.0, 1.0) * _MenuRimStrength.x * open);
    // On a ball of radius r a point that faces by f lies r * f * f / 2 inside the silhouette.
    const float Roundness = 0.3;
    float inside = Roundness * facing * facing * 0.5, width = _MenuOutlineWidth.x * _MenuOutlineOverride.x;
    return mix(c, _MenuOutlineColor.rgb, (1.0 - smoothstep(0.0, width + 0.0001, inside)) * _MenuOutlineColor.a * open);
}
#endif

#define MENU_LIGHT
#include "toy.glsl"
