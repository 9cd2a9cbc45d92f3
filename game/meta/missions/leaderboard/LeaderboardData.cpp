/*
 * Answers what a rank or score looks like by the designers' tables: which band of ranks it falls
 * in, and from that its colours and medal. The rest registers the fields of the data assets.
 */
#include "game/meta/missions/leaderboard/LeaderboardData.h"

#include "game/foundation/interface/RandomizePseudo.h"
#include "game/meta/missions/leaderboard/LeaderboardPlayerSlot.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(LeaderboardRankColorData, rankRanges, backgroundColor, rankBackgroundColor, playerBackgroundColor,
       playerRankBackgroundColor)
FIELDS(LeaderboardMedalData, _ranges, _medalSprite)
FIELDS(LeaderboardRankData, configName, playerStartRank, rankCurve, allowRankRandomRange, rankRandomRange, colorData,
       medalData)
FIELDS(LeaderboardConfigData, allowAnimationSkip, delaySkipBtn, rollSFX, endSFXOneShot, vibrationThreshold)
FIELDS(LeaderboardData, slotPrefab, slotCount, playerSlotIndex, spacing, flagPool)
FIELDS(LeaderboardAnimationData, playerUpScaleFactor, playerUpScaleDuration, playerDownScaleDuration, duration,
       waitingTime)

namespace {

// The lower end is left out and the upper one counts: a range of 3 to 10 holds ranks 4 to 10.
// Bands of 0 to 3 and 3 to 10 therefore meet without sharing a rank.
bool HoldRank(const RankRanges& ranges, int rank) {
    return std::ranges::any_of(ranges, [at = float(rank)](Vector2 range) { return range.x < at && at <= range.y; });
}

}  // namespace

bool LeaderboardRankColorData::IsRankInRange(int rank) const { return HoldRank(rankRanges, rank); }
bool LeaderboardMedalData::IsInRange(int rank) const { return HoldRank(_ranges, rank); }

// With the default curve, a score of 15000 gives 8.
int LeaderboardRankData::GetRankForScore(int score) const { return RoundToInt(rankCurve.Evaluate(float(score))); }

LeaderboardBackgroundColors LeaderboardRankData::GetBackgroundColorsByRank(int rank, bool isPlayer) const {
    // The first band that holds the rank wins, so the order of the list decides where bands
    // overlap.
    for (const LeaderboardRankColorData& band : colorData) {
        if (!band.IsRankInRange(rank)) continue;
        if (isPlayer) return {band.playerBackgroundColor, band.playerRankBackgroundColor};
        return {band.backgroundColor, band.rankBackgroundColor};
    }
    // A rank outside all bands gets fully transparent colours.
    return {};
}

Ref<Sprite> LeaderboardRankData::GetMedalByRank(int rank) const {
    for (const LeaderboardMedalData& band : medalData)
        if (band.IsInRange(rank)) return band._medalSprite;
    return nullptr;
}

}  // namespace flumeway
