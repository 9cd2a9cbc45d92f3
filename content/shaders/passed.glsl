// What the camera flies past at every moment, such as flags and hoops: solid up to the last metres, then gone at once.
#define THIN_NEARBY 3.4, 4.6
#include "toy.glsl"
