// Scenery that a flight leads into: it opens before the camera, beyond the rider.
#define THIN_NEARBY 9.0, 13.0
#include "toy.glsl"
