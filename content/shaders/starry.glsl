// The sky at night.
#define STARS
#include "sky.glsl"
