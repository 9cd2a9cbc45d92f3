// The clear roof of closed slides.
#define ROOF
#include "glass.glsl"
