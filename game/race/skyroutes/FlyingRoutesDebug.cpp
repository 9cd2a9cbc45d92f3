/*
 * Holds the one set of debug settings that Current hands out by reference.
 */
#include "game/race/skyroutes/FlyingRoutesDebug.h"

#include "engine/core/Static.h"

namespace flumeway {

namespace {

engine::Static<FlyingRoutesDebug> current;

}  // namespace

FlyingRoutesDebug& FlyingRoutesDebug::Current() { return *current; }

}  // namespace flumeway
