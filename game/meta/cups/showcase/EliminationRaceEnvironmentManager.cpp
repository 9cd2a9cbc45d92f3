#include "game/meta/cups/showcase/EliminationRaceEnvironmentManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(EliminationRaceEnvironmentManager, content, cameraContainer)

void EliminationRaceEnvironmentManager::OnEnable() { NOT_BUILT_YET(); }
void EliminationRaceEnvironmentManager::OnDisable() { NOT_BUILT_YET(); }
void EliminationRaceEnvironmentManager::Show(int) { NOT_BUILT_YET(); }
void EliminationRaceEnvironmentManager::Hide() { NOT_BUILT_YET(); }

}  // namespace flumeway
