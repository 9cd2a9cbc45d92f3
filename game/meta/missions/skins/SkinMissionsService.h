// Missions that lead to new looks. A table in their feature's record gives locked cards one each; a card whose mission
// is done waits in a stored queue until CardPackManager hands it over.
#pragma once

#include "game/meta/missions/skins/SkinMissionProgress.h"

namespace flumeway {

class MissionsConfiguration;
struct SkinMissionsRemoteConfig;

struct SkinMissionsService {
    static bool IsSkinMissionsActive();  // the missions of the main menu hang on it too
    static SkinMissionsRemoteConfig& Config();

    static void InitializeCardMissions();
    static bool TryInitializeSkinMissionForCard(const engine::Ref<CardData>& cardData,
                                                const MissionsConfiguration& configuration);
    static void ReportMission(const MissionsReport& report);
    static bool ShouldReportMissionType(MissionsType missionsType);

    // The slingshot's.
    static bool IsSilverDeerSkinMission(std::string_view skinId);  // the card for its last pool
    static void EnsureSilverDeerSkinMissionReady();
    static void TryGrantMaxedSlingshotReachPoolSkinRewards();  // those for which no pools are left
};

struct SkinMissionsRewardService {
    static constexpr std::string_view PendingRewardsKey = "SkinMissions_PendingCardRewards";

    static void QueueCardReward(std::string_view cardId);  // a locked one, once
    static bool HasPendingRewards();
    static std::vector<engine::Ref<CardData>> ConsumePendingRewardCards();  // those that are still locked
    static std::vector<std::string> ConsumePendingRewardsForCardIds(const std::vector<std::string>& cardIds);
    static void AnnounceToMainMenu();  // something was queued: it is saved, and handed over there
};

}  // namespace flumeway
