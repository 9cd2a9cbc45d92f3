// The player's way through the cups: their list, the current one, and the pass. After the last cup the list is built
// anew for the next pass, endlessly. With the progression map on, its areas are the cups and its stars say which one
// is current.
//
// Every cup before the current one is completed, every cup after it locked. A pointer to a cup holds until the list
// is built anew; who waits keeps a copy. Events are raised before the cup number rises.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/cups/cups/CupData.h"

namespace flumeway {

class UIScreen;

class CupManager : public SingletonMB<CupManager> {
    COMPONENT_TYPE(CupManager, SingletonMB<CupManager>)

public:
    static constexpr int ExecutionOrder = -10;  // the race flow asks at its start
    engine::Ref<CupConfiguration> cupConfiguration;

    engine::Event<> OnInitialized;                // the list was built
    engine::Event<const CupData&> OnCupChanged;   // the current one's progress
    engine::Event<const CupData&> OnCupUnlocked;  // another one is current

    // Where the player stands.
    const std::vector<CupData>& Cups() const { return cups; }
    int CupCount() const { return int(cups.size()); }
    const CupData* CurrentCup() const;  // null without a list
    int CurrentCupIndex() const { return currentCupIndex; }
    int CurrentCupNumber() const;      // from 1, counted over all passes
    int CurrentRaceInCup() const;      // from 1
    int GetCurrentRaceNumber() const;  // from 1, counted over all cups and passes
    static bool ShouldSaveProgressPerRace();

    // The list.
    std::string GetCurrentCupWorldId();
    std::string GetPreviousCupWorldId();  // of the first cup: its own
    std::string GetNextCupName();
    const CupData* GetCupWithWorldId(std::string_view worldId) const;  // null: none
    bool IsCupCompletedWithWorldId(std::string_view worldId) const;
    std::string GetBuiltInCupName(int index) const;  // before the remote configuration; empty: none
    int GetLevelsPerCup() const;

    // Moving on.
    void AddCurrentCupProgress();  // a race is won
    void CompleteCurrentCup();     // counts as won today
    void ResetCurrentCupProgress();

    // Areas of the map.
    static bool IsAreasActive();
    static int AreaPlayersPerRace();
    static bool ReturnToMenuAfterEachRace();
    void EnsureAreaCupsConfigured();
    void SyncAreaFromProgressionMap();
    void AdvanceUnlockedArea();

    // For cheats and tools.
    void HardResetCupProgress();  // as a new player's
    void SkipToNextLoopedBeachCup();
    void SetCurrentCup(int cupNumber);
    void UnlockCupByIndex(int index);

    bool ShouldShowNoAdsPopup() const { return DueNoAdsPopup(); }  // after a day's first cup won, and after a later one
    void MarkNoAdsPopupShown() const;

protected:
    void OnCreate() override;

private:
    CupData& Current() { return cups.at(size_t(currentCupIndex)); }
    void ReadConfiguration();
    void CreateCups(int iteration);
    void CreateCupsOfStoredPass();
    int GetCurrentCupIndex();  // the first that is not completed; it is unlocked
    void RestoreCurrentCupFromCupNumber();
    void TellRace() const;  // to the race, after each change
    void SetCupNumber(int value);
    void UnlockNextCup();
    void ReportCurrentCupCompleted() const;
    void TrackCupCompleteAdjustOnce() const;
    void MoveOnTo(int index);

    bool CreateAreaCups(int iteration);
    bool HasAreaCupsOfMapIteration() const;
    void SyncAreaCupsFromProgress(bool resetCurrentAreaProgress);
    void ApplyAreaIndex(int areaIndex, bool resetCurrentAreaProgress);

    void CheckPopupConditions(engine::Ref<UIScreen> screen);
    const PlayerPrefsBool* DueNoAdsPopup() const;
    static void CountCupWonToday();
    static void CheckAndResetDailyTracking();

    const PlayerPrefsInt iteration{"CupManager_Iteration", 1};
    const PlayerPrefsInt currentCupNumber{"CupManager_currentCupNumber", 1};
    const PlayerPrefsInt highestTrackedCupComplete{"CupManager_HighestTrackedCupComplete", 0};
    std::vector<CupData> cups;
    std::vector<std::string> builtInCupNames;
    int currentCupIndex = 0;
};

}  // namespace flumeway
