// A cover of water with a round hole in the middle of the screen: closed at value 0, gone at 1. Waves run round the
// hole's rim, and rings of them spread over the cover while it is closed.
#pragma blend alpha
#pragma cull off
#pragma depth off
#include "common.glsl"

uniform highp vec4 _Value;       // = 0.5
uniform highp vec4 _Smoothness;  // = 0.1    how far the rim's waves reach, as a share of half the screen's diagonal
uniform vec4 _Color;             // = #1492E6

#ifdef VERTEX
void main() { gl_Position = toClip * vec4(toWorld(a_position), 1.0); }
#endif

#ifdef FRAGMENT
out vec4 result;

// How far out a wavy line lies in the direction of `angle`. Near the middle its waves are small.
highp float wavy(highp float radius, highp float angle, float waves, highp float phase, highp float height) {
    return radius + height * smoothstep(0.0, 0.6, radius) * (sin(angle * waves + phase) + 0.4 * sin(angle * (waves - 3.0) - phase * 0.6));
}
// The same as foam: round puffs towards the middle.
highp float foamy(highp float radius, highp float angle, float puffs, highp float phase, highp float height) {
    float small = abs(sin(angle * puffs + phase)), large = abs(sin(angle * (puffs - 4.0) * 0.5 - phase * 0.7));
    return radius - height * smoothstep(0.0, 0.45, radius) * (0.9 * small + 1.1 * large - 0.8);
}

void main() {
    highp vec2 at = (gl_FragCoord.xy - 0.5 * screen.xy) / (0.5 * length(screen.xy));
    highp float away = length(at), angle = atan(at.y, at.x), time = eye.w;
    highp float pixel = 2.0 / length(screen.xy), reach = max(_Smoothness.x, 0.002);

    vec3 pale = vec3(0.545, 0.945, 1.0), middle = encode(_Color.rgb), deep = middle * vec3(0.5, 0.68, 0.88);
    vec3 color = mix(middle, deep, smoothstep(0.05, 1.05, away));

    // Rings that spread over the water.
    highp float spread = away * 4.5 - time * 0.3 + 0.11 * smoothstep(0.1, 0.9, away) * sin(angle * 6.0 + time * 0.8);
    float crest = abs(fract(spread) - 0.5) * 2.0, soft = 9.0 * pixel;
    color = mix(color, pale, 0.08 * smoothstep(0.50 - soft, 0.50 + soft, crest) + 0.12 * smoothstep(0.88 - soft, 0.88 + soft, crest));

    // The hole's rim: two bands of lighter water, then foam with a little shade.
    float cover = 1.0;
    highp float hole = mix(-2.4 * reach, 1.0 + 1.2 * reach, _Value.x);
    if (away < hole + 2.2 * reach) {
        highp float outer = wavy(hole + 1.85 * reach, angle, 8.0, time * 1.3 + 2.0, 0.20 * reach);
        highp float inner = wavy(hole + 1.10 * reach, angle, 9.0, -time * 1.6, 0.17 * reach);
        highp float foam = foamy(hole + 0.44 * reach, angle, 9.0, time * 0.9, -0.16 * reach), shade = foam + 0.12 * reach;
        highp float rim = foamy(hole, angle, 12.0, -time * 0.8, 0.22 * reach);
        color = mix(mix(middle, pale, 0.45), color, smoothstep(outer - pixel, outer + pixel, away));
        color = mix(pale, color, smoothstep(inner - pixel, inner + pixel, away));
        color = mix(vec3(0.749, 0.914, 1.0), color, smoothstep(shade - pixel, shade + pixel, away));
        color = mix(vec3(1.0), color, smoothstep(foam - pixel, foam + pixel, away));
        cover = smoothstep(rim - pixel, rim + pixel, away);
    }
    result = vec4(color * cover, cover);
}
#endif
