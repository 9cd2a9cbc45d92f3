// Bath toys in sunlight: a soft ramp from tinted shade to sun, light from the water below, an edge of sky. What a place
// and its normal do to light is found first, for each pixel or for each corner; then any colour can be lit with it.

struct Light {
    vec3 times, plus;
    float rich, warm;  // at the border of shade colours are rich; warm hues stay warm in the shade
};

// `open` is how little covers the place.
Light lightAt(float open, vec3 n, vec3 toEye, float rim) {
    open = max(open, 0.0);  // at edges it may come from beyond the triangle
    float ramp = smoothstep(0.20, 0.74, dot(n, toSun.xyz) * 0.5 + 0.5), away = 1.0 - ramp;
    vec3 below = bounce.rgb * (clamp(0.5 - 0.5 * n.y, 0.0, 1.0) * open);
    float edge = 1.0 - abs(dot(n, toEye));
    edge *= edge * edge * clamp(n.y * 0.6 + 0.5, 0.0, 1.0) * open * rim * rimColor.w;
    float rest = 1.0 - edge;
    return Light((mix(shade.rgb, sun.rgb, ramp) * mix(vec3(0.52, 0.34, 0.58), vec3(1.0), open) + below * 0.6) * rest,
                 below * (0.25 * rest) + rimColor.rgb * edge + ambient.rgb, ramp * away * 0.35 * rest,
                 away * open * rest);
}

vec3 lit(vec3 c, Light light) {
    float warm = clamp(c.r - c.b, 0.0, 1.0) * light.warm;
    return c * (light.times + c * light.rich + vec3(0.24, 0.05, 0.0) * warm) + light.plus;
}

// While lamps are lit, what is near the camera stands in their warm light: the share of it, and a colour in it.
float lamplightAt(float metres) { return cloudLight.w * (1.0 - smoothstep(22.0, 75.0, metres)); }

vec3 lamplit(vec3 c, vec3 n, vec3 toEye, float open) {
    float facing = smoothstep(-0.2, 0.9, dot(n, toEye) * 0.7 + n.y * 0.45);
    return c * mix(vec3(0.50, 0.36, 0.52), vec3(1.12, 0.98, 0.80), facing) * mix(0.6, 1.0, open);
}

// One round glint where the sun is mirrored.
float shineAt(vec3 n, vec3 toEye) {
    float mirrored = (dot(n, toEye) + dot(n, toSun.xyz)) * inversesqrt(max(2.0 + 2.0 * dot(toEye, toSun.xyz), 0.0005));
    return smoothstep(0.90, 0.995, mirrored);
}
