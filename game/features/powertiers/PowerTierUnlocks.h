// Which of the two lower tiers a player has. Tier 1 gives speed, tier 2 flight; tier 3, the shark, is always there.
#pragma once

#include "game/features/powertiers/cards/PowerCardCatalogData.h"

#include <set>

namespace flumeway {

struct PowerTierUnlocks {
    bool IsSpeedUnlocked = false;
    bool IsFlyingUnlocked = false;

    static const PowerTierUnlocks All;
    static const PowerTierUnlocks SharkOnly;
    static PowerTierUnlocks ForLevel(int powerLevel, int speedLevel, int flyingLevel);
    static int TierUnlockedAt(int powerLevel, int speedLevel, int flyingLevel);  // exactly there; else 0

    bool IsUnlocked(int tier) const {
        return tier > 2 || (tier == 2 && IsFlyingUnlocked) || (tier == 1 && IsSpeedUnlocked);
    }
    int StepDown(int tier) const;  // the highest unlocked one at or below it; else 0
    int TierCount() const { return 1 + IsSpeedUnlocked + IsFlyingUnlocked; }
    int FirstTier() const { return IsSpeedUnlocked ? 1 : IsFlyingUnlocked ? 2 : 3; }
    std::vector<int> GetSegmentBounds() const;  // the charges at which a bar is divided, with both ends
};

struct PowerTierUnlockLevels {
    int SpeedFromLevel = 0;
    int FlyingFromLevel = 0;

    static PowerTierUnlockLevels Capped(int speedLevel,
                                        int flyingLevel);  // no later than the catalogue's cards for them
    static bool IsAboveCatalog(int speedLevel, int flyingLevel);
    int TierAt(int level) const { return PowerTierUnlocks::TierUnlockedAt(level, SpeedFromLevel, FlyingFromLevel); }
};

// The cards that stand for a tier among the learned ones. No catalogue holds them: they are made from their ids.
struct PowerTierUnlockCards {
    static constexpr std::string_view SpeedIdSuffix = "_SpeedTierUnlock";
    static constexpr std::string_view FlyingIdSuffix = "_FlyingTierUnlock";

    static PowerCardEffect GetEffect(int tier);
    static int GetTier(PowerCardEffect effect);  // 0 for ordinary effects
    static bool IsUnlockId(std::string_view id) { return TierOfId(id) != 0; }
    static bool Owns(const LearnedCardIds& learned, int tier);
    static PowerCard Create(int level, PowerCardEffect effect);
    static std::optional<PowerCard> FindCard(std::string_view id);
    static std::optional<PowerCard> ForLevel(int level, PowerTierUnlockLevels levels, const LearnedCardIds& learned);
    static std::set<int> GetBoughtLevels(const LearnedCardIds& learned);
    static PowerTierUnlocks GetRaceUnlocks(int powerLevel, PowerTierUnlockLevels levels, const LearnedCardIds& learned);

private:
    static int TierOfId(std::string_view id) {
        return id.ends_with(SpeedIdSuffix) ? 1 : id.ends_with(FlyingIdSuffix) ? 2 : 0;
    }
    static int GetLevel(std::string_view id);  // 0 where it holds none
};

}  // namespace flumeway
