// The middle of a slide's water, and all of it where it is far: solid. The same material draws its edges with "shore".
#pragma turn 1
#pragma edges shore
#define SOLID
#include "flow.glsl"
