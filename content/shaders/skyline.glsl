// The skyline cup's city. A corner's opacity is its finish (art/toybox/city.py); a tower's paint and windows follow from
// where it stands, so that its shaft, its crown and its far box agree. Holes are cut for the tunnel and the rider.
#pragma turn 2
#include "common.glsl"

uniform vec4 _SkylineSunDirection;       // = -0.58 0.74 -0.34 0
uniform vec4 _SkylineSunColour;          // = #FFFFFF
uniform vec4 _SkylineShadeColour;        // = #B0B0E0
uniform vec4 _SkylineSkyColour;          // = #000000
uniform vec4 _SkylineRamp;               // = -0.05 0.4 0 0
uniform highp vec4 _SkylineAo;           // = 0 30 0 0    the ground's height, how far up walls are dark, and how much
uniform highp vec4 _SkylineSeeFrom;      // = 0 0 0 0    w: the hole's radius
uniform highp vec4 _SkylineSeeTo;        // = 0 0 0 0    w: no hole is further away; 0 without a rider
uniform highp vec4 _SkylineTunnelStart;  // = 0 0 0 0    w: its radius
uniform highp vec4 _SkylineTunnelEnd;    // = 0 0 0 0    w: no tunnel is further away
uniform highp vec4 _FarDistance;         // = 0 0 0 0

#ifdef VERTEX
out highp vec3 v_place;
out highp vec2 v_window;  // column and storey; on streets the place
out vec3 v_normal;
out vec3 v_color;
out vec4 v_surface;  // gloss, glow, finish, fog
flat out mediump vec3 v_style;  // half a window's width and height, and the radius of its corners

const vec3 paints[10] = vec3[](vec3(0.20, 0.66, 1.00), vec3(0.56, 0.42, 0.98), vec3(0.16, 0.86, 0.68), vec3(1.00, 0.50, 0.72),
                               vec3(1.00, 0.82, 0.26), vec3(0.98, 0.96, 0.94), vec3(0.30, 0.46, 0.96), vec3(1.00, 0.62, 0.42),
                               vec3(0.76, 0.62, 1.00), vec3(0.30, 0.84, 0.96));
const vec3 styles[5] = vec3[](vec3(0.32, 0.30, 0.10), vec3(0.70, 0.24, 0.0), vec3(0.27, 0.70, 0.0), vec3(0.31, 0.31, 0.31),
                              vec3(0.41, 0.36, 0.07));

void main() {
    vec3 place = toWorld(a_position);
    vec2 site = vec2(a_place0.w, a_place2.w);
    float scale = length(vec3(a_place0.x, a_place1.x, a_place2.x));
    v_surface = vec4(a_surface.xy, a_surface.w, fogAt(place));
    v_window = vec2(a_uv.x, place.y / (8.0 * max(scale, 0.6)));
    v_normal = normalToWorld(a_normal);
    v_color = decode(a_color.rgb);
#ifdef FAR_BOX
    site = a_uv;
    v_surface.xyz = vec3(0.0, 0.0, a_normal.y > 0.5 ? 0.75 : 0.5);
    v_window.x = (place.x + place.z) / 9.0;
    v_color = vec3(1.0);
    float height = dot(a_color.rg, vec2(255.0 * 256.0, 255.0)) / 64.0;
    if (distance(vec3(site.x, _SkylineAo.x + height * 0.5, site.y), eye.xyz) < _FarDistance.x - 1.0) place = vec3(0.0);
#endif
#ifdef SHADOW
    v_surface.xyz = vec3(0.0, 0.0, 0.25);
    v_normal = vec3(0.0, 1.0, 0.0);
    v_color = vec3(1.0);
#endif
    if (v_surface.z < 0.375) v_window = place.xz;
    uvec2 cell = uvec2(ivec2(floor(site + 0.5)) + 8192);
    uint chance = cell.x * 73856093u ^ cell.y * 19349663u;
    chance = (chance ^ chance >> 13) * 1274126177u >> 12;
    if (abs(v_surface.z - 0.625) < 0.25) v_color *= decode(paints[chance % 10u]);
    v_style = styles[chance / 10u % 5u];
    v_place = place;
#ifdef SHADOW
    place = mix(place, eye.xyz, 0.004);  // before the street that it lies on
#endif
    gl_Position = toClip * vec4(place, 1.0);
}
#endif

#ifdef FRAGMENT
in highp vec3 v_place;
in highp vec2 v_window;
in vec3 v_normal;
in vec3 v_color;
in vec4 v_surface;
flat in mediump vec3 v_style;
out vec4 result;

highp float fromLine(highp vec3 a, highp vec3 b) {
    highp vec3 way = b - a, here = v_place - a;
    return length(here - way * clamp(dot(here, way) / max(dot(way, way), 0.001), 0.0, 1.0));
}

float chanceOf(highp vec2 cell) { return fract(sin(dot(cell, vec2(12.99, 78.23))) * 437.585); }

// Blocks are 64 m apart. `pixel` is in metres.
vec3 streets(highp float pixel) {
    highp vec2 at = (fract(v_place.xz / 64.0 + 0.5) - 0.5) * 64.0, away = 32.0 - abs(at);
    bool runsAlongZ = away.x < away.y;
    highp float across = min(away.x, away.y), side = sign(runsAlongZ ? at.x : at.y);
    highp float along = runsAlongZ ? v_place.z : v_place.x, traffic = along / 26.0 + eye.w * side * 0.5;
    vec3 c = mix(vec3(0.17, 0.17, 0.42), vec3(0.92, 0.80, 0.66), smoothstep(6.5 - pixel, 6.5 + pixel, across));
    c = mix(c, vec3(0.26, 0.70, 0.10), smoothstep(9.5 - pixel, 9.5 + pixel, across));
    c = mix(c, vec3(1.0), step(fract(along / 8.0), 0.5) * clamp((0.4 - across) / pixel + 0.5, 0.0, 0.8));
    float kind = chanceOf(vec2(mod(floor(traffic), 97.0), side));
    highp float car = max(abs(across - 3.3) - 1.7, abs(fract(traffic) - 0.5) * 26.0 - 3.4);
    vec3 paint = kind < 0.3 ? vec3(1.0, 0.6, 0.02) : kind < 0.5 ? vec3(1.0, 0.1, 0.1) : vec3(0.9);
    return mix(c, paint, clamp(0.5 - car / pixel, 0.0, 1.0) * step(kind, 0.7));
}

void main() {
    highp vec2 across = fwidth(v_window);
    float finish = v_surface.z, glow = v_surface.y, pixel = max(across.x, across.y);
    bool isWall = abs(finish - 0.5) < 0.125;
#if !defined(FAR_BOX) && !defined(SHADOW)
    if (gl_FragCoord.w * _SkylineSeeTo.w > 1.0) {
        highp float hole = fromLine(_SkylineSeeFrom.xyz, _SkylineSeeTo.xyz) - _SkylineSeeFrom.w;
        if (hole < 1.2 * fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))))) discard;
    }
    if (gl_FragCoord.w * _SkylineTunnelEnd.w > 1.0) {
        if (isWall && fromLine(_SkylineTunnelStart.xyz, _SkylineTunnelEnd.xyz) < _SkylineTunnelStart.w) discard;
    }
#endif
    vec3 n = normalize(v_normal), toEye = normalize(eye.xyz - v_place), c = v_color;
    highp float above = v_place.y - _SkylineAo.x;
    if (isWall) {
        highp vec2 cell = floor(v_window);
        vec2 at = v_window - cell - 0.5, beyond = abs(at) - v_style.xy + v_style.z;
        float edge = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - v_style.z;
        float sharp = 1.0 - smoothstep(0.246, 0.596, pixel), perPixel = 1.0 / (pixel + 0.004);
        float isBelt = fract(cell.y * 0.125) < 0.0625 ? sharp : 0.0;
        float pane = mix(0.35, clamp(0.5 - edge * perPixel, 0.0, 1.0), sharp) * (1.0 - isBelt);
        float frame = clamp(0.5 - (edge - 0.05) * perPixel, 0.0, 1.0) * (sharp - isBelt);
        vec3 paint = c;
        c = mix(c, vec3(1.0, 0.93, 0.80), max(frame * 0.75, isBelt * clamp((0.22 - abs(at.y)) * perPixel + 0.5, 0.0, 1.0)));
        glow = 0.0;
        if (pane > 0.0) {
            float isLit = chanceOf(cell) < 0.16 ? sharp : 0.0;
            float sheen = smoothstep(0.3, 0.9, sin((v_window.x * 0.9 + v_window.y * 0.55) + toEye.x * 5.0 + toEye.z * 3.0));
            vec3 glass = mix(paint * 0.16 + vec3(0.02, 0.10, 0.36), vec3(0.36, 0.78, 1.0), clamp(sheen * 0.6 + 0.2 - at.y * 0.4, 0.0, 1.0));
            c = mix(c, mix(glass, vec3(1.0, 0.80, 0.26), isLit), pane);
            glow = pane * (0.35 + 0.65 * isLit);
        }
    } else if (finish < 0.375) {
        c = streets(pixel + 0.05);
        above = _SkylineAo.y * 0.6;
    }
    float toSun = dot(n, _SkylineSunDirection.xyz), sunny = smoothstep(_SkylineRamp.x, _SkylineRamp.y, toSun);
#ifdef SHADOW
    sunny = 0.0;
#endif
    vec3 shown = c * (mix(_SkylineShadeColour.rgb, _SkylineSunColour.rgb, sunny) + _SkylineSkyColour.rgb * max(n.y, 0.0));
    shown += c * vec3(0.30, 0.08, 0.0) * (clamp(c.r - c.b, 0.0, 1.0) * (1.0 - sunny));  // warm hues stay warm
    float mirrored = (dot(n, toEye) + toSun) * inversesqrt(max(2.0 + 2.0 * dot(toEye, _SkylineSunDirection.xyz), 0.0005));
    shown += smoothstep(0.92, 0.995, mirrored) * (v_surface.x * 0.4);
    shown = mix(shown, c, glow);
    if (above < _SkylineAo.y)
        shown *= 1.0 - vec3(0.70, 0.72, 0.28) * (_SkylineAo.z * (1.0 - smoothstep(0.0, _SkylineAo.y, above)));
    result = vec4(encode(mix(shown, fogColor.rgb, v_surface.w)), 1.0);
}
#endif
