// Toys of which fewer pixels are drawn the nearer they are to the camera, so that one sees past them.
#define THIN_NEARBY
#include "toy.glsl"
