// What designers say about a leaderboard, and the records that its rows are filled from. The ranking is made up on the
// device: only the player's own rank is stored.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/DataAsset.h"
#include "engine/picture/Sprite.h"
#include "engine/sound/AudioClip.h"

namespace flumeway {

class LeaderboardPlayerSlot;
class PicturesPool;

struct LeaderboardConst {
    static constexpr int firstRank = 1;
    static constexpr int lastRank = 10000;
    static constexpr int maxFakeNameLength = 12;
    static constexpr float placementDuration = 1.2333f;  // seconds
    static constexpr const char* playerRankLeaderboardKey = "LeaderboardPlayerRank";
    static constexpr const char* playerNameLeaderboardKey = "LeaderboardPlayerName";
    static constexpr const char* defaultPlayerName = "Player";
};

using RankRanges = std::vector<engine::Vector2>;  // each from above x up to y

struct LeaderboardRankColorData {
    RankRanges rankRanges;
    engine::Color backgroundColor;
    engine::Color rankBackgroundColor;
    engine::Color playerBackgroundColor;
    engine::Color playerRankBackgroundColor;

    bool IsRankInRange(int rank) const;
    static const engine::FieldTable& Fields();
};

struct LeaderboardMedalData {
    RankRanges _ranges;
    engine::Ref<engine::Sprite> _medalSprite;

    bool IsInRange(int rank) const;
    static const engine::FieldTable& Fields();
};

struct LeaderboardBackgroundColors {
    engine::Color backgroundColor{0, 0, 0, 0};
    engine::Color rankBackgroundColor{0, 0, 0, 0};
};

class LeaderboardRankData : public engine::DataAsset {
    OBJECT_TYPE(LeaderboardRankData, engine::DataAsset)

public:
    std::string configName;
    int playerStartRank = 0;
    engine::Curve rankCurve = engine::Curve::EaseInOut(0, 5000, 15000, 8);  // ranks climbed, by the new score
    bool allowRankRandomRange = true;                                       // in place of the curve
    engine::Vector2 rankRandomRange{8, 487};                                // without the upper end
    std::vector<LeaderboardRankColorData> colorData;
    std::vector<LeaderboardMedalData> medalData;

    int GetRankForScore(int score) const;
    LeaderboardBackgroundColors GetBackgroundColorsByRank(int rank, bool isPlayer) const;
    engine::Ref<engine::Sprite> GetMedalByRank(int rank) const;  // may be none
};

class LeaderboardConfigData : public engine::DataAsset {
    OBJECT_TYPE(LeaderboardConfigData, engine::DataAsset)

public:
    bool allowAnimationSkip = true;  // false: it has no buttons, and ends by itself
    float delaySkipBtn = 1;          // seconds
    engine::Ref<engine::AudioClip> rollSFX;
    engine::Ref<engine::AudioClip> endSFXOneShot;
    float vibrationThreshold = 0.1f;  // share of the climb
};

class LeaderboardData : public engine::DataAsset {
    OBJECT_TYPE(LeaderboardData, engine::DataAsset)

public:
    engine::Ref<LeaderboardPlayerSlot> slotPrefab;
    int slotCount = 9;
    int playerSlotIndex = 5;
    float spacing = 10;  // units of the canvas
    engine::Ref<PicturesPool> flagPool;
};

class LeaderboardAnimationData : public engine::DataAsset {
    OBJECT_TYPE(LeaderboardAnimationData, engine::DataAsset)

public:
    float playerUpScaleFactor = 1.1f;
    // Seconds.
    float playerUpScaleDuration = 0.2f;
    float playerDownScaleDuration = 0.4f;
    float duration = 4;        // of the scroll, however far it goes
    float waitingTime = 2.5f;  // after the climb
};

struct LeaderboardPlayerInfo {
    std::string playerName;
    engine::Ref<engine::Sprite> playerFlag;
    engine::Ref<engine::Sprite> playerPicture;
};

struct LeaderboardSlotInfo {
    engine::Vector2 anchoredPosition;
    LeaderboardBackgroundColors backgroundColors;
    engine::Ref<engine::Sprite> medal;
    LeaderboardPlayerInfo playerInfo;
    int rank = 0;
    int score = 0;
    bool showScore = true;
    bool isPlayer = false;
    int leagueAnchorRank = 0;  // the player's rank when the row was made
};

}  // namespace flumeway
