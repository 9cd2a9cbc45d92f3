#include "game/meta/missions/MissionsReportController.h"

#include "engine/core/Log.h"

namespace flumeway {

void MissionsReportController::ReportMission(MissionsType, const Parameters&) { NOT_BUILT_YET(); }
void MissionsReportController::ReportCardMission(MissionsType, const engine::Ref<CardData>&) { NOT_BUILT_YET(); }
void MissionsReportController::ReportCurrencyMission(CurrencyType, const Parameters&) { NOT_BUILT_YET(); }

}  // namespace flumeway
