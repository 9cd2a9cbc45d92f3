// What is painted like a slide and passes closely: fewer pixels are drawn the nearer it is to the camera.
#define THIN_NEARBY 4.5, 7.5
#include "slide.glsl"
