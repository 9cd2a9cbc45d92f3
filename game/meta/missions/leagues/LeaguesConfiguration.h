// The leagues are one tower of steps, climbed with experience: each step is a new rank or a reward. Designers give the
// ranks and the looks; the tower follows from a few numbers of the feature's record.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

struct LeaguesRemoteConfig;

enum class RewardType { None = 0, Coins = 1, Gems = 2, CardPack = 3, RarityCardPack = 4 };
ENUM_NAMES(RewardType, None, Coins, Gems, CardPack, RarityCardPack)

struct LeaguesRewardData {
    RewardType rewardType = RewardType::None;
    int BaseAmount = 0;
    float Multiplier = 1;  // for each time that the list of rewards has gone round
    int Increment = 0;     // likewise

    int GetAmount(int rewardIteration) const;
    static const engine::FieldTable& Fields();
};

struct LeaguesRewardDefinition {
    std::vector<LeaguesRewardData> Data{{RewardType::Coins, 400, 1.3f, 0},
                                        {RewardType::Gems, 15, 1, 5},
                                        {RewardType::CardPack, 15, 1, 0},
                                        {RewardType::RarityCardPack, 0, 1, 0}};
    static const engine::FieldTable& Fields();
};

struct LeaguesXpRewardDefinition {
    int WinRace1st = 200;
    int WinRace2nd = 100;
    int WinRace3rd = 50;
    int CompleteCup = 500;
    int UpgradePowerup = 250;
    static const engine::FieldTable& Fields();
};

struct LeaguesRewardView {
    RewardType rewardType = RewardType::None;
    engine::Ref<engine::Sprite> Icon;
    std::vector<engine::Ref<engine::SceneObject>> ViewPrefabs;  // on the tower, by iteration

    engine::Ref<engine::SceneObject> GetViewPrefab(int rewardIteration) const;  // the last serves all further ones
    static const engine::FieldTable& Fields();
};

struct LeaguesRankData {
    std::string RankName;  // missions name it too; players read LeaguesHelper::DisplayName of it
    std::string RankId;    // "rank_" and its number
    engine::Ref<engine::Sprite> Icon;
    engine::Ref<engine::Sprite> SmallIcon;
    engine::Ref<engine::SceneObject> ViewPrefab;  // a badge in place of the icon; may be none
    engine::Color color = engine::Color::White();
    float Percentage = 100;  // of all players who have come so far; set when the tower is built
    static const engine::FieldTable& Fields();
};

class LeaguesStepData {
public:
    int Index = 0;       // from 1
    std::string RankId;  // empty: a reward
    LeaguesRewardData Reward;
    int RewardIteration = 0;
    int XpRequired = 0;  // from the step before
    int TotalXpRequired = 0;

    PlayerPrefsBool IsCompleted() const;  // its reward was paid, or its rank shown
    bool IsRankStep() const { return !RankId.empty(); }
    RewardType GetRewardType() const { return Reward.rewardType; }
    int RewardAmount() const { return Reward.GetAmount(RewardIteration); }
    int GetRank() const;  // -1 for a reward
};

// What is not found is null.
class LeaguesConfiguration : public engine::DataAsset {
    OBJECT_TYPE(LeaguesConfiguration, engine::DataAsset)

public:
    static constexpr std::string_view RANK_PREFIX = "rank_";

    std::vector<LeaguesRankData> Ranks;  // rising, from "rank_0", which everybody has at first
    LeaguesRewardDefinition Rewards;
    std::vector<LeaguesRewardView> RewardsView;
    LeaguesXpRewardDefinition XpRewards;
    std::vector<LeaguesStepData> Steps;  // never empty after Initialize

    // Values of the record from which no tower can be built give a warning, and the defaults hold.
    void Initialize(const LeaguesRemoteConfig& remote);

    LeaguesRankData* GetRankData(std::string_view rankId);
    const LeaguesStepData* GetStepData(int stepIndex) const;
    const LeaguesStepData* GetStepData(std::string_view rankId) const;
    const LeaguesStepData* NextRankStep(int afterIndex) const;
    const LeaguesRewardView* GetRewardView(RewardType type) const;
    int GetTotalXpRequired() const { return Steps.back().TotalXpRequired; }

private:
    void InitializeSteps(const LeaguesRemoteConfig& remote);
    bool IsTowerSound();
};

}  // namespace flumeway
