// Every race of a cup is a round from which only the first go on, and those of the last round have won the cup. This
// holds the rules and the state of the round: riders report their arrival, the player's ends it, books the result and
// opens its screen. Whatever follows is one of the roads below, and each of them resets the round.
//
// Places count from 0, rounds from 1. Once a round has ended, places are judged by that round: the cup may have moved
// on already.
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/cups/cups/CupData.h"
#include "game/meta/cups/rounds/RoundRewards.h"

#include <optional>

namespace flumeway {

class CharController;
class EliminationRaceEnvironmentManager;
class PlayerProfile;

class EliminationRaceManager : public SingletonMB<EliminationRaceManager> {
    COMPONENT_TYPE(EliminationRaceManager, SingletonMB<EliminationRaceManager>)

public:
    using Profiles = std::vector<engine::Ref<PlayerProfile>>;
    static constexpr int ExecutionOrder = -8;  // it may set the cup back before the first race is prepared

    inline static engine::StaticEvent<> OnInitialized;
    inline static engine::StaticEvent<int> OnQualifiedUpdate;  // how many have qualified

    engine::Ref<EliminationRaceEnvironmentManager> eliminationEnvironment;  // the showcase

    // The rules.
    bool IsEnabled() const;
    bool EnableOnboardingCup() const;
    bool ChangeLevelToRound() const;  // races are named by their round
    int LevelRace() const;            // the round
    bool IsFirstRace() const;         // it has a fresh field
    bool IsLastRace() const;
    int GetPlayerStartAmount() const;
    int GetPlayersCount() const;
    int GetMainPlayerPosition() const;  // on the grid
    const std::vector<int>& GetQualifyingSpots() const;
    int GetQualifyingSpotAt(int zeroBasedRound) const;
    int QualificationTarget() const { return GetQualifyingSpotAt(LevelRace() - 1); }
    bool IsFinishPositionQualified(int position) const;
    bool IsQualifyingFieldFull() const;  // no place is left for the player
    bool IsPlayerOut() const;            // of the cup, whether its race is over or not
    std::string GetQualifiedText(int qualifyingTarget) const;

    // The round.
    int QualifiedCount() const { return _qualifiedCount; }
    bool QualificationEnded() const { return _qualificationEnded; }
    const Profiles& GetQualifiedPlayers() const { return _qualifiedPlayersPreviousRace; }  // without the player
    void ReportPlayerQualification(engine::Ref<CharController> racer);  // after the race manager knows of the arrival
    void AbortActiveRace() { _qualificationEnded = true; }
    void ForceCompleteRace(int playerPosition);  // for cheats; below 0: where he is

    // Its result.
    const Profiles& GetAllPlayers() const { return _allPlayers; }  // in the order of their places
    int GetFinishFieldSize() const;
    int LastCompletedRaceLevel() const { return _lastCompletedRaceLevel; }
    int EliminationScreenQualificationTarget() const { return GetQualifyingSpotAt(_lastCompletedRaceLevel - 1); }
    bool JustCompletedLastRace() const { return _lastCompletedRaceLevel >= _levelsAtCompletedRace; }
    bool IsMainPlayerQualified() const { return IsFinishPositionQualified(_mainPlayerPosition); }
    bool WasQualifiedForLastCompletedRace() const;
    bool UseWinnerBannerForQualified() const { return _useWinnerBannerForQualified; }
    bool IsAreaOrCupComplete() const;  // for a player who has qualified
    RoundRewards& Rewards() { return rewards; }

    // Its result on the progression map.
    int RaceStarsDelta() const { return area.stars; }  // never below 0
    bool RaceStarsGained() const { return area.starsGained; }
    const std::string& RaceAreaName() const { return area.name; }
    bool UnlockedNextArea() const { return area.unlockedNext; }

    // The showcase takes the place of the track and the bots.
    void ShowEliminationEnvironment(int playerPosition);
    void HideEliminationEnvironment();
    static void CleanLevel();

    // The roads. These four go behind the loading cover.
    static void LeaveToNextRace();
    static void LeaveToRetryRace();
    static void TransitionToMainMenu();
    static void TransitionToMainMenuAfterWin();
    static void LeaveToMainMenu();          // the cup is given up
    static void LeaveToMainMenuAfterWin();  // it goes on later
    void ShowAreaCupUnlockThen(std::function<void()> onComplete);
    static void LeaveAfterCardPack();                          // out of a won cup whose pack is open
    static void ContinueLeaveAfterCardPackWithoutSlingshot();  // to the menu or the next cup
    void NextLevel();                                          // the cup moves on, once for a round that was won
    void ResetPerLevel();
    void ResetPerCup();
    static void IncreaseRaceNum();  // a race was passed, for the first time perhaps

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    struct AreaResult {
        int stars = 0;
        bool starsGained = false;
        std::string name;
        bool unlockedNext = false;
        std::optional<CupData> completedCup;
        std::optional<CupData> unlockedCup;
    };

    const CupData& JudgedCup() const;
    void Initialize();
    void SetQualifiedCount(int increment);
    void SetAllPlayersInOrder(std::optional<int> forcedPosition);
    void EndRace(bool forced);
    void BookQualification();
    void ApplyAreaRaceResult();
    static engine::Task<> ShowScreenAsync(bool isQualified, int position, bool forced);
    void CopyQualifiedPlayersPreviousRace();
    void ClearQualifiedPlayersPreviousRace();

    static void PlayAnotherRace();
    static engine::Task<> OpenCupUnlockAsync(CupData completed, CupData unlocked, std::function<void()> onComplete);

    int _qualifiedCount = 0;
    bool _qualificationEnded = false;
    int _lastCompletedRaceLevel = 1;
    int _levelsAtCompletedRace = 1;
    int _mainPlayerPosition = 0;
    mutable int refusedField = 0;  // reported once
    bool _useWinnerBannerForQualified = false;
    bool isProgressDue = false;  // a round was won, and NextLevel has not run since
    AreaResult area;
    RoundRewards rewards;
    std::vector<engine::Ref<CharController>> _reportedPlayers;
    Profiles _allPlayers;                    // the racers' own
    Profiles _qualifiedPlayers;              // the racers' own
    Profiles _qualifiedPlayersPreviousRace;  // clones, owned here
};

}  // namespace flumeway
