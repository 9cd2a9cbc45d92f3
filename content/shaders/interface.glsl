// Everything of the interface in one draw: pictures, plain colours, and letters from distance fields, cut by a
// shape with round corners where there is one. The first part of a vertex's extra colour says what it is: 0 a
// picture, 255 plain, 1 to 4 a letter in that channel; the second one where a letter's edge lies; the last two where
// on an image the vertex is.
#pragma blend alpha
#pragma cull off
#pragma depth read
#include "common.glsl"

uniform sampler2D _MainTex;
uniform sampler2D _Letters;
uniform vec4 _Gray;              // = 0
uniform vec4 _Shine;             // = 0 0 0 0    a band of light: its place from left to right, width and strength
uniform highp vec4 _MaskSize;    // = 0 0 0 0    half the size, the corners' radius, 1 where there is a mask
uniform highp vec4 _MaskAcross;  // = 0 0 0 0    from a place to the middle of the mask
uniform highp vec4 _MaskUp;      // = 0 0 0 0

#ifdef VERTEX
out highp vec2 v_uv;
out highp vec2 v_inMask;
out vec4 v_color;
out vec2 v_kind;
out vec2 v_onImage;

void main() {
    gl_Position = toClip * vec4(toWorld(a_position), 1.0);
    v_uv = a_uv;
    v_inMask = vec2(dot(_MaskAcross.xyz, vec3(a_position.xy, 1.0)), dot(_MaskUp.xyz, vec3(a_position.xy, 1.0)));
    v_color = vec4(a_color.rgb * a_color.a, a_color.a);
    v_kind = vec2(a_surface.r * 255.0, a_surface.g);
    v_onImage = a_surface.ba;
}
#endif

#ifdef FRAGMENT
in highp vec2 v_uv;
in highp vec2 v_inMask;
in vec4 v_color;
in vec2 v_kind;
in vec2 v_onImage;
out vec4 result;

const float spread = 20.0;  // texels from the lowest to the highest distance

void main() {
    vec4 color = v_color;
    int kind = int(v_kind.x + 0.5);
    if (kind == 0) {
        color *= texture(_MainTex, v_uv);
    } else if (kind < 5) {
        vec4 channels = texture(_Letters, v_uv);
        float distance = kind == 1 ? channels.r : kind == 2 ? channels.g : kind == 3 ? channels.b : channels.a;
        highp vec2 texels = fwidth(v_uv) * vec2(textureSize(_Letters, 0));
        float pixel = max(texels.x, texels.y) / spread;
        color *= clamp((distance - v_kind.y) / max(pixel, 0.001) + 0.5, 0.0, 1.0);
    }
    if (_Shine.z > 0.0) {
        float away = abs(v_onImage.x + (v_onImage.y - 0.5) * 0.3 - _Shine.x) / max(_Shine.y, 0.01);
        color.rgb = mix(color.rgb, vec3(color.a), _Shine.z * (1.0 - smoothstep(0.3, 1.0, away)));
    }
    if (_Gray.x > 0.0) color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), _Gray.x);
    if (_MaskSize.w > 0.0) {
        highp vec2 beyond = abs(v_inMask) - _MaskSize.xy + _MaskSize.z;
        highp float outside = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - _MaskSize.z;
        color *= clamp(0.5 - outside / max(fwidth(outside), 0.0001), 0.0, 1.0);
    }
    result = color;
}
#endif
