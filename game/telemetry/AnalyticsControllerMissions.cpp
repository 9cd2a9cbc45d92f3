// The events of leagues and missions.
#include "game/meta/missions/leagues/LeaguesConfiguration.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

void AnalyticsController::TrackLeaguesStepCompleted(const LeaguesStepData& stepData) {
    const std::string reward = stepData.IsRankStep()
                                   ? "none"
                                   : Format("{0}: {1}", EnumName(stepData.GetRewardType()), stepData.RewardAmount());
    Track(LeaguesStepCompleted, {{"index", stepData.Index},
                                 {"rank_id", stepData.RankId},
                                 {"xp_required", stepData.XpRequired},
                                 {"total_xp_required", stepData.TotalXpRequired},
                                 {"reward", reward}});
}

void AnalyticsController::TrackMissionComplete(const MissionsData& missionsData) {
    Track("Mission_complete", {{"mission_id", missionsData.Id()},
                               {"mission_title", missionsData.Settings.TitleLocalized()},
                               {"mission_difficulty", EnumName(missionsData.GetMissionsDifficulty())},
                               {"mission_repetition", EnumName(missionsData.Settings._missionsRepetition)}});
}

void AnalyticsController::TrackMissionsReward(MissionsRewardType missionsRewardType, int amount) {
    Track("Mission_reward",
          {{"mission_reward_type", EnumName(missionsRewardType)}, {"mission_reward_amount", std::to_string(amount)}});
}

void AnalyticsController::TrackMissionsUnlock(MissionsDifficulty missionsDifficulty, int amount) {
    Track("Mission_gems_unlock",
          {{"mission_difficulty", EnumName(missionsDifficulty)}, {"mission_unlock_amount", std::to_string(amount)}});
}

void AnalyticsController::TrackSpecialMissionComplete(const MissionsData& missionsData) {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
    Track("Special_mission_complete",
          {{"special_mission_id", missionsData.Id()},
           {"special_mission_title", missionsData.Settings.TitleLocalized()},
           {"special_missions_completed", event ? event->GetMissionsCompletedForEvent() : 0}});
}

void AnalyticsController::TrackSpecialMissionClaimed(const MissionsData& missionsData) {
    const Ref<SpecialMissionsRewardManager> rewards = SpecialMissionsRewardManager::Registered();
    Track("Special_mission_claimed", {{"special_mission_id", missionsData.Id()},
                                      {"special_mission_title", missionsData.Settings.TitleLocalized()},
                                      {"special_missions_claimed", rewards ? rewards->CompletedMissions() : 0}});
}

void AnalyticsController::TrackSpecialMissionsReward(MissionsRewardType missionsRewardType, Text rewardId) {
    Track("Mission_reward",
          {{"special_mission_reward_type", EnumName(missionsRewardType)}, {"special_mission_reward_id", rewardId}});
}

void AnalyticsController::TrackEventScreenShow(Text screenName, Text source, bool manualOpen) {
    Track("event_screen_show",
          {{"source", source}, {"screen_name", screenName}, {"manual_open", manualOpen ? "true" : "false"}});
}

}  // namespace flumeway
