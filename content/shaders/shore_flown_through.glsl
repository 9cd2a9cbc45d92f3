// The pool's island: what stands on its ground opens before the camera, down to the ground.
#define THIN_NEARBY 9.0, 13.0
#define STANDS_ON_GROUND
#include "toy.glsl"
