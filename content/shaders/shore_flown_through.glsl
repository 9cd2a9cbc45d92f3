// The pool's island: what stands on its ground opens before the camera, down to the ground and the pool's rim.
#define THIN_NEARBY 9.0, 13.0
#define WHOLE_UP_TO 5.2
#include "toy.glsl"
