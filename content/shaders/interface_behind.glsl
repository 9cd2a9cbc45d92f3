// The interface of a backdrop: shores are drawn over it.
#pragma turn -3
#include "interface.glsl"
