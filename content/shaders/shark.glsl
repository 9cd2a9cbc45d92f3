// The shark: a toy whose blue skin takes the colour of its form, and glows at the edge in it.
#define SHARK_FORM
#include "toy.glsl"
