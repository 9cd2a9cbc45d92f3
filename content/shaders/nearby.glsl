// Toys of which fewer pixels are drawn the nearer they are to the camera, so that one sees past them.
#define THIN_NEARBY 4.5, 7.5
#include "toy.glsl"
