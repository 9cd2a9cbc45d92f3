#include "game/race/flow/phases/FSMManager.h"

namespace flumeway {

FIELDS(FSMManager)

void FSMManager::ChangePhase(GamePhase value) {
    currentPhase = value;
    OnGamePhaseChanged.Raise(value);
}

}  // namespace flumeway
