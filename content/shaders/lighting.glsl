// Bath toys in sunlight: a soft ramp from tinted shade to sun, light from the water below, an edge of sky and
// one round glint. `open` is how little covers the place.

vec3 lit(vec3 albedo, float open, vec3 n, vec3 toEye, float gloss, float rim) {
    open = max(open, 0.0);  // at edges it may come from beyond the triangle
    vec3 l = toSun.xyz;
    float ramp = smoothstep(0.20, 0.74, dot(n, l) * 0.5 + 0.5);
    vec3 c = albedo * mix(shade.rgb, sun.rgb, ramp) * mix(vec3(0.52, 0.34, 0.58), vec3(1.0), open);
    c += albedo * albedo * (ramp * (1.0 - ramp) * 0.35);
    float warm = clamp(albedo.r - albedo.b, 0.0, 1.0);  // warm hues stay warm in the shade
    c += albedo * vec3(0.24, 0.05, 0.0) * (warm * (1.0 - ramp) * open);
    c += (albedo * 0.6 + 0.25) * bounce.rgb * (clamp(0.5 - 0.5 * n.y, 0.0, 1.0) * open);
    float edge = 1.0 - abs(dot(n, toEye));
    edge *= edge * edge;
    c = mix(c, rimColor.rgb, edge * clamp(n.y * 0.6 + 0.5, 0.0, 1.0) * open * rim * rimColor.w);
    float shine = smoothstep(0.90, 0.995, dot(n, normalize(toEye + l))) * gloss * ramp;
    return mix(c, glint.rgb, shine) + ambient.rgb;
}
