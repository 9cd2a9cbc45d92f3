#include "game/meta/cups/CupManager.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"

namespace flumeway {

FIELDS(CupManager)

int CupManager::GetCurrentRaceNumber() const {
    NOT_BUILT_YET();
    return 1;
}
int CupManager::CurrentCupNumber() const {
    NOT_BUILT_YET();
    return 1;
}
int CupManager::CurrentRaceInCup() const {
    NOT_BUILT_YET();
    return 1;
}
const CupData* CupManager::CurrentCup() const {
    NOT_BUILT_YET();
    static const CupData none;
    return &none;
}
std::string CupManager::GetPreviousCupWorldId() const {
    NOT_BUILT_YET();
    return {};
}
int CupData::GetProgress() const {
    NOT_BUILT_YET();
    return 1;
}
bool CupManager::ShouldSaveProgressPerRace() const {
    if (!FeatureManager::HasConfiguration()) return false;
    const auto& firstCup = FeatureManager::Configuration().NewFTUEConfig;
    return firstCup && firstCup.Config().SaveProgressPerRace && CurrentCupNumber() == 1;
}
bool CupManager::IsAreasActive() { return FeatureManager::IsOn(&FeatureConfiguration::ProgressionMap); }
int CupManager::RacesOfCup(int) const {
    NOT_BUILT_YET();
    return 0;
}
int CupManager::CupCount() const {
    NOT_BUILT_YET();
    return 0;
}

}  // namespace flumeway
