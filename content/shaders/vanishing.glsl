// What leaves the pool's island, or the sea before it, dot by dot, since it hides a rider who has come down.
uniform vec4 _Left;  // = 1 0 0 0
#define SHARE_LEFT _Left.x
#include "shore_flown_through.glsl"
