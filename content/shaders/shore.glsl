// The edges of a slide's water, which end in foam.
#pragma blend alpha
#pragma turn -2
#include "flow.glsl"
