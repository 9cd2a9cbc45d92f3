// The current race: what it is to be like, who races, leads and has finished, and where a fallen player comes back.
// Racers are ranked on race time, several times a second; the player's finish settles the whole order.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <cstdint>

namespace flumeway {

class CharController;
class WorldwideLeaderboardScreen;
enum class CharacterStatus;

enum class ESeedSource { CONTROL = 0, SAVED = 1, CURATED = 2, CUP_ARM = 3, FORCED = 4, DOWNHILL_BRAID = 5, PINNED = 6 };
ENUM_NAMES(ESeedSource, CONTROL, SAVED, CURATED, CUP_ARM, FORCED, DOWNHILL_BRAID, PINNED)

class RaceManager : public SingletonMB<RaceManager> {
    COMPONENT_TYPE(RaceManager, SingletonMB<RaceManager>)

public:
    using Racer = engine::Ref<CharController>;

    float defaultSceneLength = 2000;  // units of track
    int defaultBotsNumber = 8;

    // What this race is like.
    int raceNumber = -1;  // from 0, counted over all cups; -1 before the first
    float SceneLength = 2000;
    int BotsAmount = 0;
    bool GenerateNewScene = true;  // false: on the track of the race before
    bool ObstaclesEnabled = true, BoostersEnabled = true;
    bool IsLaidOutByCup = true;   // false: the cup has no say in the track, nor in where on it the race begins
    int LevelCupRaceNumber = -1;  // the race that the current track was prepared for
    int Level() const { return raceNumber + 1; }
    void SetRaceNumber(int value);

    // Before it, in this order; SaveData once its world is ready.
    void LoadData();
    void CalculateRaceHardness();
    void SaveData();
    void Initialize();  // everybody stands on the grid

    // While it runs.
    bool IsRaceActive = false;
    const std::vector<Racer>& RacingCharacters() const { return racing; }      // by rank
    const std::vector<Racer>& FinishedCharacters() const { return finished; }  // in the order of their arrival
    void ForceUpdateRacePositions();
    Racer GetLeaderNotFinished() const;
    int GetPlayerRacePosition() const;    // from 0; -1 when absent
    int GetPlayerFinishPosition() const;  // from 0; -1 until then
    bool HasFinished(const Racer& racer) const;
    void OnCharReachFinishLine(Racer racer);
    void RaceFinished(bool isRaceFinishedWithTrigger);
    void StopActiveRace();

    // Its result.
    void AssignScore(int raceScore);
    void DoubleAssignPoints() { AssignScore(lastRaceScore); }
    void ApplyWorldwideLeaderboardScore(engine::Ref<WorldwideLeaderboardScreen> screen) const;
    static void MissionsReport(int playerPos, bool isWinRace);
    static int GetCurrentProgressionLevel();
    static int GetCompletedRacesCount();

    // The level's seed. Races of a cup keep theirs when they are tried again.
    uint32_t CurrentLevelSeed = 0;
    ESeedSource currentSeedSource = ESeedSource::CONTROL;
    void ResolveLevelSeed();
    void RecordCupRaceSeed();
    static void ForceNextLevelSeed(uint32_t seed);
    static bool TryGetCupRaceSeedIndex(int& index);
    static bool TryGetCupRaceSeed(uint32_t& seed);
    static bool TryGetCupArmSeed(uint32_t& seed);  // one that somebody has looked at
    static int CupSeedsArmNumber();                // which of the lists of those
    static int CupArmCupNumber();                  // from 1; 0 outside cups
    static int CupArmRaceNumber();
    static bool CupArmSeedsActive();
    static int CuratedSeedSalt();  // the player's own, never 0 after the boot
    static void EnsureCuratedSeedSalt();
    static void RerollCuratedSeedSalt();
    static void ClearCupRaceSeeds();

    // A fall, and back onto the slide.
    void RecordGameStatus();
    void ReviveScene();

protected:
    void OnCreate() override;

private:
    void TrackLevelMilestone() const;
    void OnRaceStart() { IsRaceActive = true; }
    void OnRaceClockStarted() { nextSortTime = 0; }
    void OnRaceStep();
    void SortRacers();
    void PublishPositions();
    bool RanksBefore(const Racer& a, const Racer& b) const;
    int FinishIndex(const Racer& racer) const;  // -1 until then
    int RankOf(const Racer& racer) const;

    struct RacingCharacterStatus {
        Racer racer;
        float PassedDistance = 0;
        CharacterStatus Status{};
        bool IsFinishedRace = false;
    };
    std::optional<int> CaptureReviveRank();
    std::optional<int> TryGetReviveRankIndex();
    std::optional<float> TryBuildReviveRankDistance(int index) const;
    std::optional<float> TryGetDistanceLevelWith(int index) const;
    float ClampReviveDistanceBehindRacerAhead(float distance, int index) const;
    float ResolvePlayerReviveDistance(float passedDistance);

    std::vector<Racer> racing, finished;
    std::vector<RacingCharacterStatus> RacingCharacterStatuses;  // of the last jump or fall
    std::optional<int> _reviveRankIndex;                         // for the next revival alone
    bool sortDirty = false;
    bool rankByRemaining = false;  // lanes differ in length
    float nextSortTime = 0;        // race time
    int lastRaceScore = 0;
};

}  // namespace flumeway
