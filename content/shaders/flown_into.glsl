// Scenery that the rider flies straight into: it opens before he gets there.
#define THIN_NEARBY 14.0, 30.0
#include "toy.glsl"
