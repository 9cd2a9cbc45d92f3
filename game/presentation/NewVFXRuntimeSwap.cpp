/*
 * Registers the component without fields and gives placeholder bodies to the calls about a rider's
 * trails and splashes. No flag passed in is kept, so nothing carries over from one call to the
 * next.
 */
#include "game/presentation/NewVFXRuntimeSwap.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(NewVFXRuntimeSwap)

void NewVFXRuntimeSwap::EnsureSpawned() { NOT_BUILT_YET(); }
void NewVFXRuntimeSwap::SetPoolWaterEntered(bool) { NOT_BUILT_YET(); }
void NewVFXRuntimeSwap::IsWaterBoostVisibilityHandled(bool, bool) { NOT_BUILT_YET(); }
void NewVFXRuntimeSwap::IsWaterRideSplashVisibilityHandled(bool) { NOT_BUILT_YET(); }
void NewVFXRuntimeSwap::SetCharacterTrailSuppressed(bool) { NOT_BUILT_YET(); }
void NewVFXRuntimeSwap::RefreshCharacterTrailVisibility() { NOT_BUILT_YET(); }
void NewVFXRuntimeSwap::RefreshCharacterTrailEmitPositionsAfterLean() { NOT_BUILT_YET(); }

}  // namespace flumeway
