#include "game/meta/missions/leagues/LeaguesHelper.h"

#include "engine/core/Random.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/missions/leagues/LeaguesManager.h"

namespace flumeway {

using namespace engine;

namespace {

std::string GetNextRank(const LeaguesConfiguration& tower, const std::string& own, int index) {
    const LeaguesStepData* const step = tower.NextRankStep(index);
    return step ? step->RankId : own;
}

std::string GetPreviousRank(const LeaguesConfiguration& tower, int index) {
    while (const LeaguesStepData* const step = tower.GetStepData(--index))
        if (step->IsRankStep()) return step->RankId;
    return LeaguesManager::DefaultRankId;
}

}  // namespace

Ref<Sprite> LeaguesHelper::GetPlayerRankIcon() { return LeaguesManager::RankIcon(LeaguesManager::CurrentRankIndex()); }

Ref<Sprite> LeaguesHelper::GetOpponentRankIcon() {
    const LeaguesRankData* const rank = LeaguesManager::Instance()->Configuration().GetRankData(GetRandomRankId());
    return rank ? rank->SmallIcon : nullptr;
}

std::string LeaguesHelper::GetRandomRankId() {
    const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
    const LeaguesConfiguration& tower = leagues->Configuration();
    const std::string own = leagues->CurrentRank() ? leagues->CurrentRank()->RankId : LeaguesManager::DefaultRankId;
    const LeaguesStepData* const step = tower.GetStepData(own);
    const float lot = Random::Value();
    if (!step) return lot < 0.5f ? own : GetNextRank(tower, own, 0);
    if (lot < 0.25f) return GetPreviousRank(tower, step->Index);
    return lot > 0.75f ? GetNextRank(tower, own, step->Index) : own;
}

std::string LeaguesHelper::DisplayName(std::string_view rankName) {
    for (const std::string_view family : {rankName, rankName.substr(0, rankName.rfind(' '))})
        if (const std::string key = Format("league_{0}", family); Localization::KeyExist(key))
            return Localization::GetTranslation(key).append(rankName.substr(family.size()));
    return std::string(rankName);
}

}  // namespace flumeway
