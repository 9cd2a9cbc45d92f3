/*
 * Stores a phase, then tells listeners, even if it is unchanged.
 */
#include "game/race/flow/FSMManager.h"

namespace flumeway {

FIELDS(FSMManager)

void FSMManager::ChangePhase(GamePhase value) {
    currentPhase = value;
    OnGamePhaseChanged.Raise(value);
}

}  // namespace flumeway
