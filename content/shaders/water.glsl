// The middle of a slide's water: solid. The same material draws its edges with "shore".
#pragma turn 1
#pragma edges shore
#include "flow.glsl"
