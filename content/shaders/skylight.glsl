// The sky's colour towards a direction: a gradient that is deep early, and a glow round the sun.

vec3 skyAt(vec3 d) {
    vec3 c = mix(skyLow.rgb, skyMiddle.rgb, smoothstep(0.0, 0.13, d.y));
    c = mix(c, skyTop.rgb, smoothstep(0.05, 0.48, d.y));
    c = mix(fogColor.rgb, c, smoothstep(-0.02, 0.05, d.y));
    float near = max(dot(d, glowAt.xyz), 0.0);
    near *= near;
    float wide = near * near;
    return c + glow.rgb * (wide * wide * wide * near * glow.w);  // to the 14th
}
