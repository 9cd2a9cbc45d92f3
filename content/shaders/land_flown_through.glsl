// An island that a flight comes down on: what grows there opens before the camera, and the ground stays.
#define THIN_NEARBY 9.0, 13.0
#define WHOLE_BELOW 3.2, 4.6
#include "toy.glsl"
