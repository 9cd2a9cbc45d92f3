// Inside the picture room: a toy that is seen closely gets four triangles for each, whose edges bend as the normals
// say. Round things have round outlines; what is flat stays flat.
#pragma once

#include "engine/picture/Mesh.h"

namespace engine {

// The mesh itself, or its round twin, where a box that is so high in the picture shows the corners. Only toys that have
// a far mesh, too, get one: riders, rings, what lies on the slide, clouds.
const Mesh& RoundWhereLarge(const Mesh& mesh, float pixels);
void ForgetRound(const Mesh& mesh);  // when it changes or goes

}  // namespace engine
