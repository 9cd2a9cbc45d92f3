// Boxes in the place of far towers. One folds away where its tower is near enough to be drawn itself.
#define FAR_BOX
#include "skyline.glsl"
#pragma turn 3
