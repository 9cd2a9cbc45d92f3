// A sky for winners, with pale rays.
#define RAYS
uniform highp vec4 _Rays;  // = 16 0.45 0.05 0.17    how many, how strong, turns a second, height of their middle
#include "sky.glsl"
