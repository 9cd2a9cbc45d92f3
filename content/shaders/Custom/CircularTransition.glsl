// A cover with a round hole in the middle of the screen: closed at value 0, gone at 1.
#pragma blend alpha
#pragma cull off
#pragma depth off
#include "common.glsl"

uniform vec4 _Value;       // = 0.5
uniform vec4 _Smoothness;  // = 0.1     how soft the edge is, as a share of half the screen's diagonal
uniform vec4 _Color;       // = #FFFFFF

#ifdef VERTEX
void main() { gl_Position = toClip * vec4(toWorld(a_position), 1.0); }
#endif

#ifdef FRAGMENT
out vec4 result;

void main() {
    float fromMiddle = length(gl_FragCoord.xy - 0.5 * screen.xy) / (0.5 * length(screen.xy));
    float soft = max(_Smoothness.x, 0.002), edge = _Value.x * (1.0 + soft);
    float cover = smoothstep(edge - soft, edge, fromMiddle) * _Color.a;
    result = vec4(encode(_Color.rgb) * cover, cover);
}
#endif
