#include "game/meta/missions/leagues/LeaguesConfiguration.h"

#include "engine/data/Json.h"
#include "game/foundation/records/MetaRecords.h"

#include <charconv>
#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(LeaguesRewardData, FIELD_AS(rewardType, "RewardType"), BaseAmount, Multiplier, Increment)
FIELDS(LeaguesRewardDefinition, Data)
FIELDS(LeaguesXpRewardDefinition, WinRace1st, WinRace2nd, WinRace3rd, CompleteCup, UpgradePowerup)
FIELDS(LeaguesRewardView, FIELD_AS(rewardType, "RewardType"), Icon, ViewPrefabs)
FIELDS(LeaguesRankData, RankName, RankId, Icon, SmallIcon, ViewPrefab, FIELD_AS(color, "Color"))
FIELDS(LeaguesConfiguration, Ranks, Rewards, RewardsView, XpRewards)

namespace {

// Remote numbers may be anything; ninety of these still fit into an int.
int WholeAmount(float value) {
    constexpr float Largest = 20'000'000;
    return value > 0 ? int(Min(value, Largest)) : 0;
}

int RoundToTens(int value) { return int(std::nearbyint(value / 10.0)) * 10; }  // halves to even

template <class Record>
void ReplaceFromText(Record& record, const std::string& text, std::string_view what) {
    if (text.empty()) return;
    try {
        Record read;
        OverwriteFromJson(read, text, what);
        record = std::move(read);
    } catch (const JsonError& error) {
        Log::Warning("The leagues' {0} is invalid; the defaults hold: {1}", what, error.what());
    }
}

}  // namespace

int LeaguesRewardData::GetAmount(int rewardIteration) const {
    if (rewardIteration == 0) return BaseAmount;
    const int amount = WholeAmount(float(BaseAmount) * std::pow(Multiplier, float(rewardIteration)) +
                                   float(Increment) * float(rewardIteration));
    return rewardType == RewardType::Coins ? RoundToTens(amount) : amount;
}

Ref<SceneObject> LeaguesRewardView::GetViewPrefab(int rewardIteration) const {
    return ViewPrefabs.empty() ? nullptr : ViewPrefabs[Min(size_t(rewardIteration), ViewPrefabs.size() - 1)];
}

PlayerPrefsBool LeaguesStepData::IsCompleted() const { return {Format("LeaguesStep_{0}_IsCompleted", Index)}; }

int LeaguesStepData::GetRank() const {
    int rank = -1;
    if (IsRankStep()) std::from_chars(RankId.data() + RankId.find('_') + 1, RankId.data() + RankId.size(), rank);
    return rank;
}

void LeaguesConfiguration::Initialize(const LeaguesRemoteConfig& remote) {
    const LeaguesRemoteConfig defaults;
    ReplaceFromText(XpRewards, remote.XpRewardDefinition, "XpRewardDefinition");
    ReplaceFromText(Rewards, remote.RewardDefinition, "RewardDefinition");
    if (Rewards.Data.empty()) {
        Log::Warning("The leagues' list of rewards is empty; the defaults hold.");
        ReplaceFromText(Rewards, defaults.RewardDefinition, "RewardDefinition");
    }
    InitializeSteps(remote);
    if (IsTowerSound()) return;
    Log::Warning("The leagues' Pattern and XP curve give no steps, free steps or unknown ranks; the defaults hold.");
    InitializeSteps(defaults);
}

bool LeaguesConfiguration::IsTowerSound() {
    return !Steps.empty() && std::ranges::all_of(Steps, [&](const LeaguesStepData& step) {
        return step.XpRequired > 0 && (!step.IsRankStep() || GetRankData(step.RankId));
    });
}

void LeaguesConfiguration::InitializeSteps(const LeaguesRemoteConfig& remote) {
    constexpr int Levels = 90, RankEntry = 1, RewardEntry = 2;  // any other entry carries its XP into the next step
    Steps.clear();
    int stepXp = 0, totalXp = 0, ranks = 0;
    size_t rewards = 0;
    for (int level = 1; level <= Levels && !remote.Pattern.empty(); ++level) {
        const int xp =
            RoundToTens(WholeAmount(remote.XPRequirementBase * std::pow(remote.XPRequirementMultiplier, float(level))));
        stepXp += xp;
        totalXp += xp;
        const int entry = remote.Pattern[size_t(level - 1) % remote.Pattern.size()];
        if (entry != RankEntry && entry != RewardEntry) continue;
        LeaguesStepData& step = Steps.emplace_back();
        step.Index = int(Steps.size());
        step.XpRequired = std::exchange(stepXp, 0);
        step.TotalXpRequired = totalXp;
        if (entry == RankEntry) {
            step.RankId = Format("{0}{1}", RANK_PREFIX, ++ranks);
        } else {
            step.Reward = Rewards.Data[rewards % Rewards.Data.size()];
            step.RewardIteration = int(rewards++ / Rewards.Data.size());
        }
    }
}

LeaguesRankData* LeaguesConfiguration::GetRankData(std::string_view rankId) {
    const auto found = std::ranges::find(Ranks, rankId, &LeaguesRankData::RankId);
    return found == Ranks.end() ? nullptr : &*found;
}

const LeaguesStepData* LeaguesConfiguration::GetStepData(int stepIndex) const {
    return stepIndex >= 1 && stepIndex <= int(Steps.size()) ? &Steps[size_t(stepIndex - 1)] : nullptr;
}

const LeaguesStepData* LeaguesConfiguration::GetStepData(std::string_view rankId) const {
    const auto found = std::ranges::find(Steps, rankId, &LeaguesStepData::RankId);
    return found == Steps.end() ? nullptr : &*found;
}

const LeaguesStepData* LeaguesConfiguration::NextRankStep(int afterIndex) const {
    const auto found = std::ranges::find_if(
        Steps, [=](const LeaguesStepData& step) { return step.Index > afterIndex && step.IsRankStep(); });
    return found == Steps.end() ? nullptr : &*found;
}

const LeaguesRewardView* LeaguesConfiguration::GetRewardView(RewardType type) const {
    const auto found = std::ranges::find(RewardsView, type == RewardType::CardPack ? RewardType::RarityCardPack : type,
                                         &LeaguesRewardView::rewardType);
    return found == RewardsView.end() ? nullptr : &*found;
}

}  // namespace flumeway
