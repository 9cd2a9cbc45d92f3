#include "game/meta/cups/rounds/RoundRewards.h"

#include "engine/data/Preferences.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/race/flow/phases/ScoreManager.h"

namespace flumeway {

using namespace engine;

namespace {

// Kinds in the ledger. A won cup's amount is its number.
constexpr const char* WonCup = "WonCup";
constexpr const char* PackOfCup = "PackOfCup";

int OweAtLevelEnd(CurrencyType type, int amount) {
    return amount > 0 ? OwedRewards::Owe(type, amount, TransactionPlacement::level_end) : 0;
}

int ExperienceOfPlace(const LeaguesXpRewardDefinition& rewards, int position) {
    const int places[] = {rewards.WinRace1st, rewards.WinRace2nd, rewards.WinRace3rd};
    return size_t(position) < std::size(places) ? places[position] : 0;
}

void OpenPackOfCup(std::function<void()> then) {
    CardPackManager::Instance()->OpenCardPack(CardRarity::None, std::move(then), ScreenPlacement::endLevel);
}

}  // namespace

void RoundRewards::SettleEarlierLaunch() {
    OwedRewards::AddKind(WonCup, [](const OwedReward& cup, Origin) {
        if (CupManager::Instance()->CurrentCupNumber() == cup.amount) CupManager::Instance()->CompleteCurrentCup();
        return true;
    });
    OwedRewards::AddKind(PackOfCup, [](const OwedReward&, Origin) {
        CardPackManager::Instance()->RegisterCardPackForLater(CardRarity::None);
        return true;
    });
    // The first cups follow each other without a menu that would credit these. A pack waits for it.
    for (const OwedReward& reward : OwedRewards::All())
        if (reward.kind == WonCup || reward.placement == EnumName(TransactionPlacement::level_end))
            OwedRewards::Credit(reward.entry);
}

void RoundRewards::Owe(int position, bool winsCup) {
    *this = {};
    place = position;
    coins = GoldOfRound();
    coinsEntry = OweAtLevelEnd(CurrencyType::Coins, coins);
    if (FeatureManager::Configuration().Leagues.Config().IsUiEnabled(FeatureManager::CurrentLevel())) {
        const LeaguesXpRewardDefinition& experience = LeaguesManager::XpRewards();
        rankEntry = OweAtLevelEnd(CurrencyType::XP, ExperienceOfPlace(experience, position));
        if (winsCup) cupExperienceEntry = OweAtLevelEnd(CurrencyType::XP, experience.CompleteCup);
    }
    if (winsCup) packEntry = OwedRewards::Owe({.kind = PackOfCup});
    if (winsCup && !CupManager::IsAreasActive())
        cupEntry = OwedRewards::Owe({.kind = WonCup, .amount = CupManager::Instance()->CurrentCupNumber()});
    Preferences::Save();  // with the round's result, in this frame
}

// The place that the player is shown may be a better one than that in which he touched the water.
int RoundRewards::GoldOfRound(int multiplier) const {
    VictoryScreenReworkManager& gold = *VictoryScreenReworkManager::Instance();
    gold.earnedPositionGold = ScoreManager::Instance()->GetRaceCoins(place);
    return gold.PaidGold(multiplier);
}

int RoundRewards::CountCoins() {
    const int before = std::exchange(coins, GoldOfRound());
    if (coins != before && (OwedRewards::Withdraw(coinsEntry) || before == 0))
        coinsEntry = OweAtLevelEnd(CurrencyType::Coins, coins);
    return coins;
}

void RoundRewards::PayPickedUpCoins(Origin origin) {
    CountCoins();
    if (!OwedRewards::Withdraw(coinsEntry)) return;
    VictoryScreenReworkManager::Instance()->PayCollectedGold(origin);
    coins = GoldOfRound();
    coinsEntry = OweAtLevelEnd(CurrencyType::Coins, coins);
    Preferences::Save();
}

void RoundRewards::PayCoins(Origin origin) {
    OwedRewards::Credit(coinsEntry, origin);
    Preferences::Save();
}

void RoundRewards::PayMultipliedCoins(int multiplier, Origin origin) {
    if (!OwedRewards::Withdraw(coinsEntry)) return;
    OwedRewards::Credit(
        OwedRewards::Owe(CurrencyType::Coins, GoldOfRound(multiplier), TransactionPlacement::level_end_rv), origin);
    Preferences::Save();
}

void RoundRewards::PayLateVideo(int surplus) {
    OwedRewards::Credit(OwedRewards::Owe(CurrencyType::Coins, surplus, TransactionPlacement::level_end_rv));
    MissionsReportController::ReportMission(MissionsType::Double_Reward);
}

void RoundRewards::GiveXPforRank(Origin origin) { OwedRewards::Credit(rankEntry, origin); }
void RoundRewards::GiveXPforCupComplete(Origin origin) { OwedRewards::Credit(cupExperienceEntry, origin); }
void RoundRewards::CompleteCup() { OwedRewards::Credit(cupEntry); }

// From here on the pack has an entry of its own.
void RoundRewards::OpenCardPack(std::function<void()> then) {
    if (OwedRewards::Withdraw(packEntry)) OpenPackOfCup(std::move(then));
    else then();
}

void RoundRewards::PayRest() {
    for (int* const entry : {&coinsEntry, &rankEntry, &cupExperienceEntry})
        if (*entry) OwedRewards::Credit(std::exchange(*entry, 0));
}

}  // namespace flumeway
