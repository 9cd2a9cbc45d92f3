// What all shaders share. Colours are linear light until encode(); normals and directions are in the world.
// Places, times, phases and texture coordinates say `highp`. Colours, normals and shares say nothing: see Shader.h.

layout(std140) uniform Frame {
    highp mat4 toClip;
    highp vec4 eye;                // xyz; w: seconds
    highp vec4 cameraRight, cameraUp, cameraForward;  // half the picture at distance 1; w of the last: sea level
    highp vec4 screen;             // pixels, and one by them
    mediump vec4 toSun, sun, shade, bounce, ambient;
    mediump vec4 rimColor, glint;  // w: how strong the rim is
    mediump vec4 fogColor;         // w: the most of it
    highp vec4 fogRange;           // start, 1 / (end - start), how much further one sees up here, density
    mediump vec4 skyLow, skyMiddle, skyTop, glow;
    highp vec4 glowAt;             // w: how large the disc is
    mediump vec4 disc;             // w: stars
    mediump vec4 seaNear, seaMiddle, seaFar, seaLine, lagoon;
    mediump vec4 cloudLight, cloudShade;  // w of the first: lamps
};

vec3 decode(vec3 c) { return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878); }

vec3 encode(vec3 c) {
    c = sqrt(max(c, 0.0));
    return c * (1.1407 - 0.1407 * c);
}

// Linear fog has no density.
float fogAfter(highp float metres) {
    highp float depth = metres * fogRange.w;
    if (depth > 0.0) return (1.0 - exp(-depth * depth)) * fogColor.w;
    return clamp((metres - fogRange.x) * fogRange.y, 0.0, 1.0) * fogColor.w;
}

#if defined(FRAGMENT) && defined(THIN_NEARBY)
float shareNearby() { return smoothstep(THIN_NEARBY, 1.0 / gl_FragCoord.w); }  // by metres before the camera

void thinOut(float share) {
    if (share < 0.12 || share < fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))))) discard;
}
#endif

#ifdef FRAGMENT
// From 0 to 1 between two values, but never within less than a pixel: painted lines have smooth edges at any distance.
float crisp(float low, float high, highp float x) {
    return clamp((x - (low + high) * 0.5) / max(high - low, fwidth(x)) + 0.5, 0.0, 1.0);
}
#endif

#ifdef VERTEX

layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec2 a_uv;
layout(location = 3) in vec4 a_color;
layout(location = 4) in vec4 a_surface;  // gloss, glow, rim, opacity
layout(location = 5) in uvec4 a_bones;
layout(location = 6) in vec4 a_weights;

#ifdef JOINED
// One of many meshes in a call (engine/picture/JoinedMeshes.h). These are known after the first toWorld().
vec4 a_place0, a_place1, a_place2, a_tint, a_along;
layout(location = 12) in uint a_seat;
uniform highp sampler2D seats;

vec4 told(int at) { return texelFetch(seats, ivec2(at & 255, at >> 8), 0); }

void takeSeat() {
    a_tint = told(int(a_seat) * 2);
    a_along = told(int(a_seat) * 2 + 1);
    a_place0 = a_place1 = a_place2 = vec4(0.0);
    uvec4 bones = a_bones;
    for (vec4 weights = a_weights; weights != vec4(0.0); weights = vec4(weights.yzw, 0.0), bones = bones.yzwx) {
        int row = int(a_along.w) + int(bones.x) * 3;
        a_place0 += told(row) * weights.x;
        a_place1 += told(row + 1) * weights.x;
        a_place2 += told(row + 2) * weights.x;
    }
}
#else
layout(location = 7) in vec4 a_place0;   // the rows of the object's place
layout(location = 8) in vec4 a_place1;
layout(location = 9) in vec4 a_place2;
layout(location = 10) in vec4 a_tint;    // "_Color"
layout(location = 11) in vec4 a_along;   // "_Along": where on the track a piece of slide begins, and how far each metre leads
#endif

#ifdef SKINNED
layout(std140) uniform Bones { vec4 bones[192]; };

vec4 placeRow(int row) {
    return bones[int(a_bones.x) * 3 + row] * a_weights.x + bones[int(a_bones.y) * 3 + row] * a_weights.y +
           bones[int(a_bones.z) * 3 + row] * a_weights.z + bones[int(a_bones.w) * 3 + row] * a_weights.w;
}
#else
vec4 placeRow(int row) { return row == 0 ? a_place0 : row == 1 ? a_place1 : a_place2; }
#endif

vec3 toWorld(vec3 point) {
#ifdef JOINED
    takeSeat();
#endif
    vec4 p = vec4(point, 1.0);
    return vec3(dot(placeRow(0), p), dot(placeRow(1), p), dot(placeRow(2), p));
}

// Upright on stretched and mirrored objects too.
vec3 normalToWorld(vec3 normal) {
    vec3 x = placeRow(0).xyz, y = placeRow(1).xyz, z = placeRow(2).xyz;
    vec3 a = cross(y, z), b = cross(z, x), c = cross(x, y);
    return normalize(vec3(dot(a, normal), dot(b, normal), dot(c, normal)) * (dot(x, a) < 0.0 ? -1.0 : 1.0));
}

float fogAt(vec3 place) {
    return fogAfter(distance(place, eye.xyz));
}

#endif
