// What lies flat on the water like paint: wherever the water bends more than it does, it is seen all the same.
#pragma blend alpha
#pragma turn -1
#define NEARER 0.008 * distance(eye.xyz, place)
#define BENDS
#include "toy.glsl"
