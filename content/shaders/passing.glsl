// Rivals that pass right under the camera: solid in a duel, and thinned only where they would fill the picture.
#define THIN_NEARBY 1.5, 2.4
#include "toy.glsl"
