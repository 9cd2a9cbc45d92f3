// What testers change by hand, on the debugger's page of cheats. Each action works at once, through the manager that
// owns the data.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace engine {
class Sprite;
}

namespace flumeway {

class CupData;
enum class CardRarity;
enum class PowerUpType;

class CheatsManager : public SingletonMB<CheatsManager> {
    COMPONENT_TYPE(CheatsManager, SingletonMB<CheatsManager>)

public:
    engine::Ref<engine::Sprite> MenuIcon;  // of the page of cheats
    bool IsEventsPageCheatActivated() const { return isEventsPageCheatActivated; }

    // They shift the game's clock, also after a restart, until they are changed.
    inline static const PlayerPrefsFloat RealTimeOffsetHours{"CheatsManager_RealTimeOffsetHours", 0, true};
    inline static const PlayerPrefsFloat RealTimeOffsetMinutes{"CheatsManager_RealTimeOffsetMinutes", 0, true};
    inline static const PlayerPrefsFloat RealTimeOffsetSeconds{"CheatsManager_RealTimeOffsetSeconds", 0, true};
    static void SetRealTimeOffset(float hours, float minutes, float seconds);

    static bool IsInitialized();  // from its first frame on
    static void SetLanguage(const std::string& code);

    // Races and cups.
    static int CurrentLevel();           // from 1
    static int CurrentCupIndex();        // from 1
    static const CupData* CurrentCup();  // null while there are no cups
    static void IncrementLevel();
    static void DecrementLevel();
    static void SetLevel(int level);  // from 0
    static void RestartCurrentLevel();
    void CompleteEliminationRace(int playerPosition);  // 0 is first; starts a race where none runs
    static void AddCupProgress();
    static void ResetCupProgress();
    static void CompleteCup();
    static void AddRaceStars(int amount);
    static void RestLeaguesProgress();

    // What the player owns.
    static void AddCoins(int coins);
    static void AddGems(int gems);
    static void AddXP(int xp);
    static void AddSlingshotTickets(int num);
    static void AddCardCount(std::string_view cardName, int count);
    static void UnlockAllCards();
    static void UnlockAllCommonCard();
    static void UnlockAllRareCard();
    static void UnlockAllEpicCard();
    static void DropCardPack(CardRarity rarity);
    static void CollectThreeKeys();
    static void ShowChestRoom();
    static void ResetShopDailyDeals();

    // Power-ups.
    static void ResetPowerUpsProgression();
    static void ResetPowerUpsV2Progression();
    static void MaxOutAllPowersUpsV2Progression();
    static void UpgradePowerUpV2(PowerUpType type);
    static void TriggerPowerUp(PowerUpType type);

    // The next start is a first launch: managers are not told, so the rest of this run is stored nowhere.
    static void ResetAllSettings();
    // Of what the game has put there. Links are removed, never followed. Throws
    // for no folder at all, the root, the home folder and those above it.
    static void EmptyFolder(const std::string& folder);

protected:
    void OnStart() override { hasStarted = true; }

private:
    engine::Routine StartAndFinishRace(int playerPosition);

    bool isEventsPageCheatActivated = false;
    engine::RoutineHandle completeEliminationRaceCoroutine;
    bool hasStarted = false;
};

}  // namespace flumeway
