// The player's way over the progression map. Races win and lose stars; their total reaches nodes with rewards, and
// an area whose nodes are all reached unlocks the next one for good. After the last area the list begins again:
// an ordinal counts areas across these passes. Without areas every answer is neutral.
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/meta/cups/map/ProgressionArea.h"

namespace flumeway {

// A node of the first pass.
struct ProgressionMapNodeReward {
    int NodeIndex = 0;        // over all areas
    int PedestalNumber = 1;   // as the player sees it
    int CumulativeStars = 0;  // the total that reaches it
    int Coins = 0;
    int Gems = 0;
    std::string CardId;

    bool HasCoins() const { return Coins > 0; }
    bool HasGems() const { return Gems > 0; }
    bool HasSkin() const { return !CardId.empty(); }
};

class ProgressionMapProgress {
public:
    static constexpr int MaxAreaOrdinal = 10000;
    inline static engine::StaticEvent<> ResetOccurred;

    static const std::vector<ProgressionArea>& GetAreas();  // whether the feature is on or not
    static int GetAreaCount() { return int(GetAreas().size()); }

    // What is stored.
    static int Stars();
    static int UnlockedAreaOrdinal();
    static int Iteration();      // the pass, from 1
    static int AreaIndex();      // in the list
    static int LastSeenStars();  // on the map's screen; never above the total
    static void SetLastSeenStars(int stars);
    static bool WillUnlockNextArea(int delta);
    static bool ApplyDelta(int delta);  // true: it unlocked an area
    static void Reset();

    // What a race brings or costs, never below 0.
    static int CalculateWinStars(int maxReward, int qualifyingSpots, int finishPositionOneBased);
    static int CalculateLoseStars(int maxLose, int qualifyingSpots, int totalPlayers, int finishPositionOneBased);
    static int GetCurrentMaxLoseStars();

    // Where a total stands.
    static int GetAreaOrdinalForStars(int stars);  // an area that asks for no stars is never left
    static int GetStarsSinceLastUnlockedNode(int stars = Stars());
    static int GetStarsBetweenLastAndNextNode(int stars = Stars());
    static bool TryGetNextLockedNode(int stars, const AreaNode*& node, int& areaNodeNumber);  // numbers begin at 1
    static float GetMapPointPosition(float stars = float(Stars()));  // pedestals passed, and the way to the next

    // Rewards. A key is "coins", "gems" or "skin".
    static std::vector<ProgressionMapNodeReward> GetNodeRewards();
    static bool IsRewardClaimed(int nodeIndex, std::string_view rewardKey);
    static void MarkRewardClaimed(int nodeIndex, std::string_view rewardKey);
};

}  // namespace flumeway
