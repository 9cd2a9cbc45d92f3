// A slide's water, seen from a flight that passes below: it opens before the camera.
#pragma turn 1
#define SOLID
#define THIN_NEARBY 4.5, 7.5
#include "flow.glsl"
