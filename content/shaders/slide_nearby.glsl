// What is painted like a slide and passes closely: fewer pixels are drawn the nearer it is to the camera.
uniform highp vec4 _Thinned;  // = 4.5 7.5 0 0    metres, where the last and the first are left out
#define THIN_NEARBY _Thinned.x, _Thinned.y
#include "slide.glsl"
