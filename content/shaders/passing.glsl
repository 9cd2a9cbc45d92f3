// Rivals that pass right under the camera: solid in a duel, and thinned only where they would fill the picture.
#define THIN_NEARBY 2.0, 3.1
#include "toy.glsl"
