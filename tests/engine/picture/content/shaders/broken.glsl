// Doesn't compile.
#include "common.glsl"

void main() { nonsense; }
