#include "game/meta/cups/CupManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(CupManager)

int CupManager::GetCurrentRaceNumber() const { NOT_BUILT_YET(); return 1; }
int CupManager::CurrentCupNumber() const { NOT_BUILT_YET(); return 1; }
int CupManager::CurrentRaceInCup() const { NOT_BUILT_YET(); return 1; }
int CupManager::RacesOfCup(int) const { NOT_BUILT_YET(); return 0; }
int CupManager::CupCount() const { NOT_BUILT_YET(); return 0; }

}  // namespace flumeway
