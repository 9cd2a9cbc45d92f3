// Fish: those between the camera and whom it watches, or close behind him, are gone. None hides him or swims through
// his hair.
#define THIN_NEARBY 10.5, 11.5
#include "toy.glsl"
