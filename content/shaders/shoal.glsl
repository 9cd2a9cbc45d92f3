// Fish: those between the camera and whom it watches are gone, so that they never hide him.
#define THIN_NEARBY 5.2, 6.2
#include "toy.glsl"
