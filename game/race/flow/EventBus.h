// What happens in a race and its menus, told to everybody. Handlers run at once, in the order in which they were
// added, before the raiser goes on. A component adds its handler when it is enabled and removes it when it is
// disabled; what is left over dies with it.
//
// At the start of a race the game is started first, then OnCountDownFinish and OnRaceStart follow. In the pool
// OnEnterPool comes before OnGameCompleted. Pairs of values are (previous, new).
#pragma once

#include "engine/core/StaticEvent.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class CharController;
class GameplayNotification;
class UpgradeButton;
enum class CharacterStatus;
enum class CharInteractionStatus;

struct EventBus {
    template <class... Args>
    using Event = engine::StaticEvent<Args...>;
    using Racer = engine::Ref<CharController>;

    inline static Event<> OnWorldWideLeaderboardShow;
    inline static Event<bool> OnGetEnvironmentPopUpValue;
    inline static Event<> OnHideCollectButton;
    inline static Event<engine::Ref<engine::SceneObject>> OnElementReachedEnd;
    inline static Event<> OnVictoryScreenShow;
    inline static Event<> OnEliminationRaceScreenShown;
    inline static Event<> OnStartButton;
    inline static Event<> OnRaceSettled;  // what the next race is like; its track is laid after this
    inline static Event<> OnRaceStart;    // the real start, after the countdown
    inline static Event<> OnCountDownStart;
    inline static Event<int> OnCountDown;
    inline static Event<> OnCountDownFinish;
    inline static Event<int, Racer> OnPlayerKill;            // the player's knock-outs so far, and the victim
    inline static Event<int, Racer, Racer> OnCharacterKill;  // the bot's knock-outs so far, the bot, the victim
    inline static Event<> OnGameCompleted;                   // also when the race is left
    inline static Event<> OnGameplayAudioStop;
    inline static Event<> OnFinishJumpStart;  // the player's
    inline static Event<> OnLandedPoolDirectly;
    inline static Event<Racer> OnFinishJumpStart_CharController;  // anybody's
    inline static Event<int> OnFinishPosition;                    // the player's, 0 is first
    inline static Event<> OnMainMenuShow;
    inline static Event<> OnRewardCollected;
    inline static Event<> OnBoosterPick;
    inline static Event<> OnWallHit;
    inline static Event<> OnRestartLevel;
    inline static Event<> OnBackButtonClicked;
    // Before the new status is stored.
    inline static Event<Racer, CharacterStatus, CharacterStatus> OnCharacterStatusChange;
    inline static Event<CharInteractionStatus, CharInteractionStatus> OnCharInteractionStatusChange;  // the player's
    inline static Event<> OnDie;
    inline static Event<> OnReviveRVShow;
    inline static Event<> OnRevive;
    inline static Event<int, int> OnRacePositionChange;  // the player's
    inline static Event<CharInteractionStatus> OnBump;   // that the player gave
    inline static Event<> OnReadyToRace;
    inline static Event<> OnWallAvoid;
    inline static Event<> OnHitSprinkler;
    inline static Event<> OnPlayerHitSprinkler;
    inline static Event<> OnLanded;
    inline static Event<> OnLongFly;
    inline static Event<engine::Ref<GameplayNotification>> OnNotificationShown;
    inline static Event<> OnEnterPool;
    inline static Event<int> OnLevelNumberChanged;                                 // the new race number, from 0
    inline static Event<engine::Ref<engine::SceneObject>> OnCharacterInstantiate;  // the player's new skin
    inline static Event<engine::Ref<UpgradeButton>> OnUpgradeSucces;
    inline static Event<> OnDisableStandartFreeButton;
    inline static Event<> OnMoneyEarned;
    inline static Event<> OnTrasnportShopOpen;
    inline static Event<> OnTrasnportShopClose;
    inline static Event<> OnSharkBoostSucces;
    inline static Event<> OnTimeout;
    inline static Event<float> OnTimeRemain;
    inline static Event<> PlayerQualifiedEvent;
    inline static Event<> OnLevelGenerated;
    inline static Event<bool> OnSettingPanelEnabled;
    inline static Event<> OnNextLevel;
    inline static Event<> OnEnvironmentLoad;
    inline static Event<> OnSceneLoad;
    inline static Event<> OnMainMenu;
    inline static Event<> OnSlingshotPlay;
    inline static Event<> SlingshotReleased;
    inline static Event<> OnWeeklyEventStarCollected;
    inline static Event<bool> EnvironmentAdded;
};

}  // namespace flumeway
