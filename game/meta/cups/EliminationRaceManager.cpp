#include "game/meta/cups/EliminationRaceManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(EliminationRaceManager)

bool EliminationRaceManager::IsEnabled() const {
    NOT_BUILT_YET();
    return false;
}
int EliminationRaceManager::GetPlayersCount() const {
    NOT_BUILT_YET();
    return 1;
}
int EliminationRaceManager::GetMainPlayerPosition() const {
    NOT_BUILT_YET();
    return 0;
}
int EliminationRaceManager::QualificationTarget() const {
    NOT_BUILT_YET();
    return 0;
}
void EliminationRaceManager::ReportPlayerQualification(engine::Ref<CharController>) { NOT_BUILT_YET(); }

}  // namespace flumeway
