/*
 * Keeps the star total, the unlocked area and the claimed rewards in the player's preferences, and
 * works out everything else from them and the configured areas. Star requirements are summed node
 * by node into rising thresholds, and a total is placed by walking these. ApplyDelta is the way in
 * for a race's result and raises the unlocked ordinal but does not lower it. Sums use 64 bits,
 * since many passes over the list can exceed an int.
 */
#include "game/meta/cups/map/ProgressionMapProgress.h"

#include "engine/core/Format.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/records/MetaRecords.h"

#include <climits>
#include <optional>

namespace flumeway {

using namespace engine;

namespace {

const PlayerPrefsInt storedRaceStars("ProgressionMap_RaceStars");
const PlayerPrefsInt storedAreaOrdinal("ProgressionMap_UnlockedAreaOrdinal");
const PlayerPrefsInt storedLastSeenStars("ProgressionMap_LastSeenStars");
const PlayerPrefsString storedClaims("ProgressionMap_ClaimedRewards");  // keys, joined by commas

// Rounds up for positive values: 10 by 3 gives 12 / 3 = 4.
int CeilDiv(int value, int divisor) { return divisor == 0 ? 0 : int((int64_t(value) + divisor - 1) / divisor); }

// Negative requirements count as 0, so thresholds can never fall from one node to the next.
int64_t Requirement(const AreaNode& node) { return Max(node._requiredRaceStars, 0); }

int64_t Requirement(const ProgressionArea& area) {
    int64_t sum = 0;
    for (const AreaNode& node : area._areaNodes) sum += Requirement(node);
    return sum;
}

const ProgressionArea& AreaAt(int ordinal) {  // there must be areas
    // Wraps around the list: with 3 areas, ordinal 4 is the area at index 1.
    return ProgressionMapProgress::GetAreas()[size_t(ordinal % ProgressionMapProgress::GetAreaCount())];
}

// Includes the given area. Ordinal -1 gives 0, which GetReachedNode uses as the start of the first
// area.
int64_t GetStarsRequiredToClearArea(int areaOrdinal) {
    int64_t sum = 0;
    for (int ordinal = 0; ordinal <= areaOrdinal; ++ordinal) sum += Requirement(AreaAt(ordinal));
    return sum;
}

const AreaNode* GetReachedNode(int areaOrdinal, int stars) {
    if (ProgressionMapProgress::GetAreaCount() == 0 || AreaAt(areaOrdinal)._areaNodes.empty()) return nullptr;
    const std::vector<AreaNode>& nodes = AreaAt(areaOrdinal)._areaNodes;
    // Below the first threshold the first node still counts, so its loss limit applies. If an area
    // begins at 30 and its nodes ask for 10 and 20, the thresholds are 40 and 60: totals of 12 and
    // 45 give the first node, 60 the second.
    const AreaNode* reached = &nodes.front();
    int64_t threshold = GetStarsRequiredToClearArea(areaOrdinal - 1);
    for (const AreaNode& node : nodes) {
        threshold += Requirement(node);
        if (threshold <= stars) reached = &node;
    }
    return reached;
}

struct NodeThresholds {
    int64_t lastUnlocked = 0;
    int64_t nextLocked = 0;
    const AreaNode* nextNode = nullptr;
    int areaNodeNumber = 0;
};

std::optional<NodeThresholds> TryGetNodeThresholds(int stars) {
    if (ProgressionMapProgress::GetAreaCount() == 0) return std::nullopt;
    NodeThresholds walk;
    for (int ordinal = 0; ordinal < ProgressionMapProgress::MaxAreaOrdinal; ++ordinal)
        for (const AreaNode& node : AreaAt(ordinal)._areaNodes) {
            // Each step moves the window on by one node. With nodes of 20 and 30 and a total of
            // 45, the first window 0 to 20 is passed and the second, 20 to 50, is returned with
            // number 2. The node pointer leads into the configuration and is no copy.
            walk = {walk.nextLocked, walk.nextLocked + Requirement(node), &node, walk.areaNodeNumber + 1};
            if (stars < walk.nextLocked) return walk;
        }
    return std::nullopt;
}

int StarsAfter(int delta) {
    // Added in 64 bits and then clamped, so a loss of 8 from 5 stars leaves 0 and a large gain
    // stops at INT_MAX.
    return int(std::clamp<int64_t>(int64_t(ProgressionMapProgress::Stars()) + delta, 0, INT_MAX));
}

std::string GetRewardClaimKey(int nodeIndex, std::string_view rewardKey) {
    return Format("{0}:{1}", nodeIndex, rewardKey);
}

}  // namespace

const std::vector<ProgressionArea>& ProgressionMapProgress::GetAreas() {
    static const std::vector<ProgressionArea> none;
    if (!FeatureManager::HasConfiguration() || !FeatureManager::Configuration().ProgressionMap.Record()) return none;
    return FeatureManager::Configuration().ProgressionMap.Config().GetProgressionAreas();
}

int ProgressionMapProgress::Stars() { return Max(storedRaceStars.Value(), 0); }
int ProgressionMapProgress::UnlockedAreaOrdinal() { return Clamp(storedAreaOrdinal.Value(), 0, MaxAreaOrdinal); }
// With 3 areas, ordinal 7 is pass 7 / 3 + 1 = 3 and index 1.
int ProgressionMapProgress::Iteration() { return GetAreaCount() < 1 ? 1 : UnlockedAreaOrdinal() / GetAreaCount() + 1; }
int ProgressionMapProgress::AreaIndex() { return GetAreaCount() < 1 ? 0 : UnlockedAreaOrdinal() % GetAreaCount(); }
// A loss can bring the total below what was last seen, hence the limit on reading.
int ProgressionMapProgress::LastSeenStars() { return Min(storedLastSeenStars.Value(), Stars()); }
void ProgressionMapProgress::SetLastSeenStars(int stars) { storedLastSeenStars.SetValue(Clamp(stars, 0, Stars())); }

bool ProgressionMapProgress::WillUnlockNextArea(int delta) {
    // Compares with the stored ordinal, so winning back stars lost earlier does not unlock the
    // same area again.
    return GetAreaOrdinalForStars(StarsAfter(delta)) > UnlockedAreaOrdinal();
}

bool ProgressionMapProgress::ApplyDelta(int delta) {
    // Must be asked before the total is stored: StarsAfter adds the delta to the stored total and
    // would count it twice afterwards.
    const bool unlocks = WillUnlockNextArea(delta);
    storedRaceStars.SetValue(StarsAfter(delta));
    if (unlocks) storedAreaOrdinal.SetValue(GetAreaOrdinalForStars(Stars()));
    return unlocks;
}

void ProgressionMapProgress::Reset() {
    for (const PlayerPrefsInt* const value : {&storedRaceStars, &storedAreaOrdinal, &storedLastSeenStars})
        value->SetValue(0);
    storedClaims.SetValue({});
    // Raised last, so that listeners already read the cleared values.
    ResetOccurred.Raise();
}

int ProgressionMapProgress::CalculateWinStars(int maxReward, int qualifyingSpots, int finishPositionOneBased) {
    // Also keeps the divisor below positive: with no qualifying spots each position from 1 on is
    // beyond them.
    if (finishPositionOneBased > qualifyingSpots || maxReward < 1 || finishPositionOneBased < 1) return 0;
    // With 10 stars and 3 spots a step is 4, so the places earn 10 (12, capped), 8 and 4.
    return Min(maxReward, CeilDiv(maxReward, qualifyingSpots) * (1 + qualifyingSpots - finishPositionOneBased));
}

int ProgressionMapProgress::CalculateLoseStars(int maxLose, int qualifyingSpots, int totalPlayers,
                                               int finishPositionOneBased) {
    if (maxLose < 1 || finishPositionOneBased <= qualifyingSpots) return 0;
    // With a limit of 7, 3 spots and 8 players, a step is 2: fourth place loses 2 and eighth loses
    // 7, capped from 10. Max avoids a zero divisor when everyone qualifies.
    const int step = CeilDiv(maxLose, Max(1, totalPlayers - qualifyingSpots));
    return Min(maxLose, step * (finishPositionOneBased - qualifyingSpots));
}

int ProgressionMapProgress::GetCurrentMaxLoseStars() {
    // Looks in the unlocked area, even when losses have taken the total below its start.
    const AreaNode* const node = GetReachedNode(UnlockedAreaOrdinal(), Stars());
    return node ? Max(node->_maxLoseRaceStars, 0) : 0;
}

int ProgressionMapProgress::GetAreaOrdinalForStars(int stars) {
    if (GetAreaCount() < 1) return 0;
    int ordinal = 0;
    for (int64_t previous = -1, threshold = 0; ordinal < MaxAreaOrdinal; ++ordinal) {
        threshold += Requirement(AreaAt(ordinal));
        // Reaching a threshold exactly is enough. Areas of 30 and 50 stars put a total of 80 at
        // ordinal 2, and 79 at 1.
        if (threshold > stars || threshold <= previous) break;
        previous = threshold;
    }
    return ordinal;
}

int ProgressionMapProgress::GetStarsSinceLastUnlockedNode(int stars) {
    const std::optional<NodeThresholds> walk = TryGetNodeThresholds(stars);
    return walk ? Max(int(stars - walk->lastUnlocked), 0) : 0;
}

int ProgressionMapProgress::GetStarsBetweenLastAndNextNode(int stars) {
    const std::optional<NodeThresholds> walk = TryGetNodeThresholds(stars);
    return walk ? int(walk->nextLocked - walk->lastUnlocked) : 0;
}

bool ProgressionMapProgress::TryGetNextLockedNode(int stars, const AreaNode*& node, int& areaNodeNumber) {
    // Without a next node both outputs are still written, as null and 0.
    const NodeThresholds walk = TryGetNodeThresholds(stars).value_or(NodeThresholds());
    node = walk.nextNode;
    areaNodeNumber = walk.areaNodeNumber;
    return node != nullptr;
}

float ProgressionMapProgress::GetMapPointPosition(float stars) {
    float passed = 0, previous = 0;
    for (const ProgressionArea& area : GetAreas())
        for (const AreaNode& node : area._areaNodes) {
            const auto span = float(Requirement(node));
            // Nodes of 20 and 30 put 35 stars at 1 + 15 / 30 = 1.5. Just the first pass is walked,
            // so larger totals stay at the last pedestal.
            if (previous + span > stars) return passed + (span < 1 ? 0 : Clamp01((stars - previous) / span));
            previous += span;
            ++passed;
        }
    return passed;
}

std::vector<ProgressionMapNodeReward> ProgressionMapProgress::GetNodeRewards() {
    std::vector<ProgressionMapNodeReward> rewards;
    int64_t threshold = 0;
    for (const ProgressionArea& area : GetAreas())
        for (const AreaNode& node : area._areaNodes) {
            const int index = int(rewards.size());
            // Capped so that the cast to int below holds. The list has an entry for every node,
            // rewarded or not, in rising order of stars, which the screen's reward cursor relies
            // on.
            threshold = std::min<int64_t>(threshold + Requirement(node), INT_MAX);
            rewards.push_back({index, index + 1, int(threshold), Max(node._rewardCoins, 0), Max(node._rewardGems, 0),
                               node._rewardCardId});
        }
    return rewards;
}

bool ProgressionMapProgress::IsRewardClaimed(int nodeIndex, std::string_view rewardKey) {
    // Commas on both sides make the match whole: "1:coins" is not found within "11:coins".
    return ("," + storedClaims.Value() + ",").find("," + GetRewardClaimKey(nodeIndex, rewardKey) + ",") !=
           std::string::npos;
}

void ProgressionMapProgress::MarkRewardClaimed(int nodeIndex, std::string_view rewardKey) {
    if (IsRewardClaimed(nodeIndex, rewardKey)) return;
    const std::string before = storedClaims.Value();
    storedClaims.SetValue(before + (before.empty() ? "" : ",") + GetRewardClaimKey(nodeIndex, rewardKey));
}

}  // namespace flumeway
