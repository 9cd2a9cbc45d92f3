// The streets once more, without sun: shadows that overlap grow no darker.
#define SHADOW
#include "skyline.glsl"
#pragma turn 3
