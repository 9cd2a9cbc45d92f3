#include "game/services/AchievementsHelper.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/IGameServicesClient.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/core/TolvexSettings.h"

namespace flumeway {

using namespace engine;

class AchievementSettings : public SettingsAsset<AchievementSettings> {  // as registered with the service
    OBJECT_TYPE(AchievementSettings, SettingsAsset<AchievementSettings>)

public:
    std::string FINISH_CUP_ID, JUMP_POOL_ID, UPGRADE_ID, SKINS_ID, CHAMPION_ID, SLINGSHOT_ID, RACE_20_ID, WIN_10_ID;
    std::string LEADERBOARD_ID;
};

FIELDS(AchievementSettings, FINISH_CUP_ID, JUMP_POOL_ID, UPGRADE_ID, SKINS_ID, CHAMPION_ID, SLINGSHOT_ID, RACE_20_ID,
       WIN_10_ID, LEADERBOARD_ID)

namespace {

const PlayerPrefsInt PoolLandings{"FLW.Achievements.PoolLandings", 0, false};
const PlayerPrefsInt SlingshotPoolLandings{"FLW.Achievements.SlingshotPoolLandings", 0, false};
const PlayerPrefsInt SkinsUnlocked{"FLW.Achievements.SkinsUnlocked", 0, false};
const PlayerPrefsInt PowerUpUpgrades{"FLW.Achievements.PowerUpUpgrades", 0, false};
const PlayerPrefsBool UserDeclinedSignIn{"FLW.Achievements.GpgUserDeclinedSignIn"};

struct AchievementsState {
    Task<> firstInit;
    Completion<> _authCompletionSource;
    bool _authCallbackFired = false;
    bool _interactiveSignInInProgress = false;
    bool _isInitialized = false;  // a sign-in has succeeded
    bool _championAchievementUnlocked = false;
};
Static<AchievementsState> achievements;

IGameServicesClient& GameServices() { return TolvexBrumeServices::Get<IGameServicesClient>(); }
const AchievementSettings& AchievementIds() { return *AchievementSettings::Load(); }

// Signing in.

void CompleteGooglePlayAuth(SignInStatus status) {
    if (status == SignInStatus::Success) achievements->_isInitialized = true;
    achievements->_authCompletionSource.Complete();
}

void ForgetDecline() {
    UserDeclinedSignIn.Clean();
    PlayerPrefsFlush::RequestFlush();
}

void OnInteractiveAuthenticate(SignInStatus status) {
    achievements->_interactiveSignInInProgress = false;
    if (status == SignInStatus::Success) ForgetDecline();
    if (status == SignInStatus::Canceled) UserDeclinedSignIn.SetValue(true);
    CompleteGooglePlayAuth(status);
}

void OnSilentAuthenticate(SignInStatus status) {
    achievements->_authCallbackFired = true;
    if (status == SignInStatus::Success || GameServices().IsAuthenticated())
        CompleteGooglePlayAuth(SignInStatus::Success);
    else if (UserDeclinedSignIn.Value()) CompleteGooglePlayAuth(status);
    else if (!std::exchange(achievements->_interactiveSignInInProgress, true))
        GameServices().SignInInteractively(OnInteractiveAuthenticate);
}

Task<> WaitForSignIn() {
    if (achievements->_authCompletionSource.IsOver()) co_return;
    const Task<int> first =
        First(achievements->_authCompletionSource, RealSeconds(AchievementsHelper::AuthInteractiveTimeoutSeconds));
    co_await first;
}

Task<> WatchAuthTimeoutAsync() {
    co_await RealSeconds(AchievementsHelper::AuthSilentTimeoutSeconds);
    if (!achievements->_authCallbackFired)
        Log::Warning("[Achievements] GPG silent auth callback never fired within {0}s.",
                     AchievementsHelper::AuthSilentTimeoutSeconds);
}

// Reports.

Task<> UnlockAchievement(std::string id, double progress) {
    if (!achievements->_isInitialized) co_await AchievementsHelper::Init();
    if (!GameServices().IsAuthenticated()) {
        Log::Warning("[Achievements] Skipping {0} report — Google Play Games not authenticated.", id);
        co_return;
    }
    progress = std::min(progress, 100.0);
    GameServices().ReportProgress(id, progress, [id, progress](bool success) {
        if (!success) Log::Warning("[Achievements] GPG ReportProgress({0}, {1}) failed.", id, progress);
    });
}

void CountAndReport(const PlayerPrefsInt& counter, const std::string& id, int target) {
    counter.SetValue(std::clamp(counter.Value(), 0, INT32_MAX - 1) + 1);
    UnlockAchievement(id, std::nearbyint(counter.Value() * 100.0 / target));
}

Task<> WriteOnLoaderboard(int level) {
    if (!achievements->_isInitialized) co_await AchievementsHelper::Init();
    if (!GameServices().IsAuthenticated()) {
        Log::Warning("[Achievements] Skipping leaderboard submit — Google Play Games not authenticated.");
        co_return;
    }
    GameServices().ReportScore(level, AchievementIds().LEADERBOARD_ID, [level](bool success) {
        Log::Info("[Achievements] GPG leaderboard submit success={0} score={1}", success, level);
    });
}

// What happens in the game.

void OnEnterPool() {
    CountAndReport(PoolLandings, AchievementIds().JUMP_POOL_ID, AchievementsHelper::PoolLandingsTarget);
    if (LevelManager::CurrentMode() == LevelMode::Slingshot)
        CountAndReport(SlingshotPoolLandings, AchievementIds().SLINGSHOT_ID,
                       AchievementsHelper::SlingshotPoolLandingsTarget);
}

void OnPlayerQualified() {
    const int race = DataManager::GetRaceSettings().RaceNum;
    WriteOnLoaderboard(race);
    if (race >= 20) UnlockAchievement(AchievementIds().RACE_20_ID, 100);
}

void OnCardUnlocked(Ref<CardData> card) {
    if (card && std::ranges::count(ItemCardTypes, card->Type()))
        CountAndReport(SkinsUnlocked, AchievementIds().SKINS_ID, AchievementsHelper::SkinsUnlockedTarget);
}

// A first copy out of a pack, a mission or a sale is told as an update, and so are further copies and upgrades.
void OnCardUpdated(Ref<CardData> card) {
    if (card && card->CardCount.Value() == 1 && card->Level.Value() == 1) OnCardUnlocked(card);
}

void OnPowerUpUpgraded(PowerUpType) {
    CountAndReport(PowerUpUpgrades, AchievementIds().UPGRADE_ID, AchievementsHelper::PowerUpUpgradesTarget);
}

void CheckChampionsLeague(bool) {
    const LeaguesRankData* const rank = LeaguesManager::Instance()->CurrentRank();
    if (!rank || !(rank->RankName.starts_with("Champion") || rank->RankName.starts_with("Grand Champion"))) return;
    if (!std::exchange(achievements->_championAchievementUnlocked, true))
        UnlockAchievement(AchievementIds().CHAMPION_ID, 100);
}

void OnCupChanged(const CupData&) {
    const int won = CupManager::Instance()->CurrentCupNumber() - 1;
    if (won >= 1) UnlockAchievement(AchievementIds().FINISH_CUP_ID, 100);
    if (won >= 10) UnlockAchievement(AchievementIds().WIN_10_ID, 100);
}

Task<> SignInAndListen() {
    achievements->_authCompletionSource = {};
    try {
        GameServices().Activate();
        co_await NextFrame();
        GameServices().SignInSilently(OnSilentAuthenticate);
        co_await WaitForSignIn();
        WatchAuthTimeoutAsync();
    } catch (const std::exception&) { Log::CurrentException("the sign-in to the game services"); }
    EventBus::OnEnterPool.Add(&OnEnterPool);
    EventBus::PlayerQualifiedEvent.Add(&OnPlayerQualified);
    if (const auto cards = CardManager::Registered()) {
        cards->OnCardUnlocked.Add(&OnCardUnlocked);
        cards->OnCardUpdated.Add(&OnCardUpdated);
    }
    if (const auto powerUps = PowerUpsManager::Registered()) powerUps->PowerUpV2Upgrade.Add(&OnPowerUpUpgraded);
    if (const auto leagues = LeaguesManager::Registered()) leagues->StateUpdated.Add(&CheckChampionsLeague);
    if (const auto cups = CupManager::Registered()) cups->OnCupChanged.Add(&OnCupChanged);
}

}  // namespace

Task<> AchievementsHelper::Init() {
    if (!TolvexBrumeServices::IsRegistered<IGameServicesClient>()) co_return;  // a tool without the services
    const bool isFirst = !achievements->firstInit;
    if (isFirst) achievements->firstInit = SignInAndListen();
    const Task<> first = achievements->firstInit;
    co_await first;
    if (!isFirst) co_await WaitForSignIn();
}

void AchievementsHelper::PromptManualSignIn() {
    ForgetDecline();
    GameServices().SignInInteractively(OnInteractiveAuthenticate);
}

}  // namespace flumeway
