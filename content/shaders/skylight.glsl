// The sky's colour towards a direction: a gradient that is deep early, a glow round the sun or moon, and stars where
// they are wished for. The sea's haze glows alike, so that the two melt.

#ifdef FRAGMENT
vec3 glowTowards(highp vec3 d) {
    highp float near = max(dot(d, glowAt.xyz), 0.0);
    near *= near;
    highp float wide = near * near;
    return glow.rgb * (wide * wide * wide * near * glow.w);  // to the 14th
}

#ifdef STARS
float starsAt(highp vec3 d) {
    highp vec2 at = d.xz / (d.y + 0.35) * 24.0, cell = floor(at);
    highp vec2 chance = fract(sin(vec2(dot(cell, vec2(12.99, 78.23)), dot(cell, vec2(39.35, 11.14)))) * 4375.85);
    highp vec2 away = at - cell - 0.2 - chance * 0.6;
    float size = 0.035 + 0.05 * fract(chance.x * 17.0);
    return chance.y > 0.75 ? 1.0 - smoothstep(size * 0.5, size, length(away)) : 0.0;
}
#endif

vec3 skyAt(highp vec3 d) {
    vec3 c = mix(skyLow.rgb, skyMiddle.rgb, smoothstep(0.0, 0.13, d.y));
    c = mix(c, skyTop.rgb, smoothstep(0.05, 0.48, d.y));
    c = mix(fogColor.rgb, c, smoothstep(0.0, 0.05, d.y));
    c += glowTowards(d);
#ifdef STARS
    c += starsAt(d) * disc.w * smoothstep(0.02, 0.15, d.y);
#endif
    // Measured in a plane like the picture's: round also off its middle, where the lens stretches what is far apart.
    highp vec3 beside = d * (max(dot(glowAt.xyz, cameraForward.xyz), 0.0) / dot(d, cameraForward.xyz));
    return mix(c, disc.rgb, crisp(0.0, 0.001, glowAt.w - length(beside - glowAt.xyz)));
}
#endif
