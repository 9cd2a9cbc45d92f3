// Missions that lead to new looks.
#pragma once

#include "engine/core/Object.h"

#include <vector>

namespace flumeway {

class CardData;
struct SkinMissionsRemoteConfig;

// How far the mission of one locked card has come.
class SkinMissionProgress {
public:
    int Goal() const;  // at least 1
    int GetProgress() const;
    float GetFillAmount() const;  // 0 to 1
    std::string GetDescription() const;
};

struct SkinMissionsService {
    static bool IsSkinMissionsActive();
    static SkinMissionsRemoteConfig& Config();
    static void InitializeCardMissions();
    static void TryGrantMaxedSlingshotReachPoolSkinRewards();
};

// The cards of completed missions, until they are handed over.
struct SkinMissionsRewardService {
    static bool HasPendingRewards();
    static std::vector<engine::Ref<CardData>> ConsumePendingRewardCards();  // those that are still locked
};

}  // namespace flumeway
