// The interface of a sign that stands in the world and is never covered by it.
#pragma depth off
#include "interface.glsl"
