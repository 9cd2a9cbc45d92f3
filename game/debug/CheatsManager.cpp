#include "game/debug/CheatsManager.h"

#include "engine/data/Preferences.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/map/ProgressionMapHud.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/views/MissionsScreen.h"
#include "game/meta/shop/chests/ChestRoomPopup.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

#include <filesystem>

namespace flumeway {

using namespace engine;

FIELDS(CheatsManager, isEventsPageCheatActivated, MenuIcon)

namespace {

void SaveRaceCounter(int raceNum) {
    RaceSettings races = DataManager::GetRaceSettings();
    races.RaceNum = raceNum;
    RaceManager::Instance()->SetRaceNumber(raceNum);
    DataManager::SetRaceSettings(races);
    PlayerPrefsFlush::FlushNow();
}

void ExitAndReload() {
    EliminationRaceManager& round = *EliminationRaceManager::Instance();
    if (round.QualificationEnded()) {  // or the next race would find it over already, and never end
        round.ResetPerLevel();
        round.HideEliminationEnvironment();
    }
    GameManager::Instance()->OnExitPreparation();
    GameManager::Instance()->InterstitialCompleteCallback();
}

// No pool follows, which would complete the game.
void ForceRaceResult(int playerPosition) {
    EliminationRaceManager& round = *EliminationRaceManager::Instance();
    if (!round.IsEnabled() || round.QualificationEnded()) return;
    round.ForceCompleteRace(playerPosition);
    GameManager::Instance()->GameCompleted();
}

// What the game keeps in its folder. With --data that may be one in which other things lie too.
bool IsOfTheGame(const std::filesystem::path& entry) {
    constexpr std::string_view Files[] = {"preferences.db",   "preferences.copy.db", "payments.json",
                                          "achievements.log", "analytics.log",       "crashes.log"};
    constexpr std::string_view Others[] = {"lock",    "TolvexAnalyticsSDK", "shared_prefs", "GraphicsStates", "Img",
                                           "shaders", "shaders.trial"};
    const std::string name = entry.filename();
    const auto isOneOf = [&](std::string_view file) {  // or lies beside it, as "preferences.db-wal", "crashes.log.old"
        const char next = name.starts_with(file) ? name[file.size()] : ' ';
        return next == '\0' || next == '.' || next == '-';
    };
    return std::ranges::any_of(Files, isOneOf) || std::ranges::count(Others, name);
}

void GrantByCheat(CurrencyType type, int amount) {
    CurrencyManager::Instance()->AddBalance(type, amount, TransactionPlacement::cheat);
}

}  // namespace

void CheatsManager::SetRealTimeOffset(float hours, float minutes, float seconds) {
    RealTimeOffsetHours.SetValue(hours);
    RealTimeOffsetMinutes.SetValue(minutes);
    RealTimeOffsetSeconds.SetValue(seconds);
}

bool CheatsManager::IsInitialized() { return Registered() && Registered()->hasStarted; }

void CheatsManager::SetLanguage(const std::string& code) {
    Localization::SetLanguage(code);
    if (const Ref<IAPShopScreen> shop = IAPShopScreen::Loaded()) shop->RefreshLocales();
    if (const auto missions = UIManager::Instance()->GetScreen<MissionsScreen>()) missions->RefreshLocales();
}

int CheatsManager::CurrentLevel() { return DataManager::GetRaceSettings().ComingRace(); }

int CheatsManager::CurrentCupIndex() {
    const Ref<CupManager> cups = CupManager::Registered();
    return cups ? cups->CurrentCupIndex() + 1 : 0;
}

const CupData* CheatsManager::CurrentCup() {
    const Ref<CupManager> cups = CupManager::Registered();
    return cups ? cups->CurrentCup() : nullptr;
}

void CheatsManager::IncrementLevel() {
    SaveRaceCounter(DataManager::GetRaceSettings().ComingRace());
    Log::Info("Level increased to {0}", CurrentLevel());
}

void CheatsManager::DecrementLevel() {
    if (DataManager::GetRaceSettings().RaceNum < 1) return;
    SaveRaceCounter(DataManager::GetRaceSettings().RaceNum - 1);
    Log::Info("Level decreased to {0}", CurrentLevel());
}

void CheatsManager::SetLevel(int level) {
    if (level < 0) return;
    SaveRaceCounter(level);
    Log::Info("Level set to {0}", CurrentLevel());
}

void CheatsManager::RestartCurrentLevel() {
    if (!FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) return ExitAndReload();
    LoadingView::Show(
        ExitAndReload, [] { return LevelManager::Instance()->IsLoaded(); }, false, true, "RestartCurrentLevel");
}

void CheatsManager::CompleteEliminationRace(int playerPosition) {
    if (completeEliminationRaceCoroutine || !LevelManager::IsNormalMode()) return;
    if (GameManager::GameStarted()) ForceRaceResult(playerPosition);
    else completeEliminationRaceCoroutine = StartRoutine(StartAndFinishRace(playerPosition));
}

Routine CheatsManager::StartAndFinishRace(int playerPosition) {
    GameManager::Instance()->GameStartBtn();
    const int session = GameManager::MainMenuSessionId();
    const auto isLeft = [session] {
        return session != GameManager::MainMenuSessionId() || !LevelManager::IsNormalMode();
    };
    co_await Seconds(1);
    while (!GameManager::GameStarted() && !isLeft()) co_await NextFrame();
    co_await Seconds(2);
    if (!isLeft()) ForceRaceResult(playerPosition);
}

void CheatsManager::AddCupProgress() {
    IncrementLevel();
    CupManager::Instance()->AddCurrentCupProgress();
    RaceManager::MissionsReport(0, true);
}

void CheatsManager::ResetCupProgress() {
    for (int race = CupManager::Instance()->CurrentCup()->GetProgress(); race > 1; --race) DecrementLevel();
    CupManager::Instance()->ResetCurrentCupProgress();
}

void CheatsManager::CompleteCup() {
    CupRouletteManager::wasCurrentCupFailedOrLeft = false;
    const CupData& cup = *CupManager::Instance()->CurrentCup();
    for (int left = cup.Settings.levels - cup.GetProgress() + 1; left > 0; --left) IncrementLevel();
    CupManager::Instance()->CompleteCurrentCup();
}

void CheatsManager::AddRaceStars(int amount) {
    if (amount == 0) return;
    const int area = ProgressionMapProgress::UnlockedAreaOrdinal();
    ProgressionMapProgress::ApplyDelta(amount);
    CupManager::Instance()->SyncAreaFromProgressionMap();
    if (const auto hud = Scenes::FindComponent<ProgressionMapHud>(true)) hud->RefreshRaceStars();
    Log::Info("Added {0} race stars", amount);
    if (ProgressionMapProgress::UnlockedAreaOrdinal() != area) RestartCurrentLevel();
}

void CheatsManager::RestLeaguesProgress() {
    LeaguesManager::Instance()->ResetProgress();
    Log::Info("Reset leagues progress");
}

void CheatsManager::AddCoins(int coins) {
    GrantByCheat(CurrencyType::Coins, coins);
    Log::Info("Added {0} coins", coins);
}

void CheatsManager::AddGems(int gems) {
    GrantByCheat(CurrencyType::Gems, gems);
    Log::Info("Added {0} gems", gems);
}

void CheatsManager::AddXP(int xp) {
    GrantByCheat(CurrencyType::XP, xp);
    Log::Info("Added {0} xp", xp);
}

void CheatsManager::AddSlingshotTickets(int num) { GrantByCheat(CurrencyType::SlingshotTicket, num); }

void CheatsManager::AddCardCount(std::string_view cardName, int count) {
    const Ref<CardData> card = CardManager::Instance()->GetCardDataByName(cardName);
    if (!card) return;
    CardManager::Instance()->AddCardCount(card->Id(), count, "default");
    Log::Info("Added {0} {1} cards", count, card->Settings->Name());
}

void CheatsManager::UnlockAllCards() {
    CardManager::Instance()->UnlockAllCards();
    Log::Info("Unlocked all cards");
}

void CheatsManager::UnlockAllCommonCard() {
    CardManager::Instance()->UnlockAllCardsOfRarity(CardRarity::Common);
    Log::Info("Unlocked all common cards");
}

void CheatsManager::UnlockAllRareCard() {
    CardManager::Instance()->UnlockAllCardsOfRarity(CardRarity::Rare);
    Log::Info("Unlocked all rare cards");
}

void CheatsManager::UnlockAllEpicCard() {
    CardManager::Instance()->UnlockAllCardsOfRarity(CardRarity::Epic);
    Log::Info("Unlocked all epic cards");
}

void CheatsManager::DropCardPack(CardRarity rarity) {
    const CardDrop drop = CardManager::Instance()->DropCards(rarity);
    std::string lines;
    for (const CardDataWrapper& entry : drop) {
        const Ref<CardData> card = entry.Card;
        if (!card) continue;
        lines += Format("{0}: {1}, ({2})", card->Settings->Name(), EnumName(card->Type()), EnumName(card->Rarity()));
        if (const CurrencyCardSettings* const currency = card->CurrencySettings()) {
            lines += Format(" {0}: {1}", EnumName(currency->GetCurrencyType()), currency->Value());
            GrantByCheat(currency->GetCurrencyType(), currency->Value());
        } else {
            CardManager::Instance()->AddCardCount(card->Id(), 1, "default");
        }
        lines += '\n';
    }
    Log::Info("[Card Pack] Dropped {0} cards from rarity pack {1}:\n{2}", drop.size(), EnumName(rarity), lines);
}

void CheatsManager::CollectThreeKeys() { ChestroomController::Instance()->SetKeysCount(ChestroomController::MaxKeys); }
void CheatsManager::ShowChestRoom() {
    CollectThreeKeys();
    UIManager::Instance()->OpenPopupAsync<ChestRoomPopup>();
}
void CheatsManager::ResetShopDailyDeals() { IAPShopManager::Instance()->ResetShopDailyDeals(); }

void CheatsManager::ResetPowerUpsProgression() {
    for (const EnumTable::Entry& type : EnumTableOf(PowerUpType()).Entries())
        Preferences::Delete(Format("PowerUp{0}", type.name));
    PowerUpsManager::Instance()->RefreshAllPowerUpWidgets();
}

void CheatsManager::ResetPowerUpsV2Progression() { PowerUpsManager::Instance()->ResetAllPowerUpsV2(); }
void CheatsManager::MaxOutAllPowersUpsV2Progression() { PowerUpsManager::Instance()->MaxOutAllPowerUpsV2(); }
void CheatsManager::UpgradePowerUpV2(PowerUpType type) { PowerUpsManager::Instance()->UpgradePowerUpV2(type); }

void CheatsManager::TriggerPowerUp(PowerUpType type) {
    const Ref<CharController> rider = PlayerController::Rider();
    if (GameManager::GameStarted() && rider) rider->PowerUpTriggered(type);
    else Log::Warning("Start a race to trigger a power-up");
}

void CheatsManager::ResetAllSettings() {
    const std::string folder = Preferences::Folder();
    SaveRaceCounter(0);
    Preferences::DeleteAll();
    Preferences::Close();
    CupManager::Instance()->HardResetCupProgress();  // no race can be prepared in a cup that reads as locked
    if (!folder.empty()) EmptyFolder(folder);
    Log::Info("Reset all settings");
}

void CheatsManager::EmptyFolder(const std::string& folder) {
    namespace fs = std::filesystem;
    const char* const homeName = std::getenv("HOME");
    const fs::path home = fs::weakly_canonical(homeName && *homeName ? homeName : "/");
    const fs::path path = folder.empty() ? "/" : fs::canonical(folder);
    if (std::ranges::mismatch(path, home).in1 == path.end())
        throw std::runtime_error(Format("'{0}' is no folder of the game's own, and is not emptied", folder));
    const std::vector<fs::path> entries(fs::directory_iterator(path), {});
    for (const fs::path& entry : entries)
        if (IsOfTheGame(entry)) fs::remove_all(entry);
}

}  // namespace flumeway
