// The edges of a slide's water, which end in foam.
#pragma blend alpha
#include "flow.glsl"
