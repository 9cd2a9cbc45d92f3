// The pool's island: what stands on its ground opens before the camera, down to the ground and the pool's rim.
#define THIN_NEARBY 9.0, 13.0
#define WHOLE_UP_TO 5.2
#ifndef SHARE_LEFT
#define WITHOUT_BELOW -5.0  // metres: the rock below landmarks, which would show in the open hill; a big wheel's cabins hang less deep
#endif
#include "toy.glsl"
