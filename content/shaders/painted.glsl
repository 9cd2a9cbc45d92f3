// What lies flat on the water like paint: wherever the water bends more than it does, it is seen all the same.
#define NEARER 0.13
#define BENDS
#include "toy.glsl"
