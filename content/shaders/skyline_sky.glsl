// The sky over the city, with pale rays behind its towers.
#define RAYS
uniform highp vec4 _Rays;  // = 14 0.22 0.01 0.0    how many, how strong, turns a second, height of their middle
#include "sky.glsl"
