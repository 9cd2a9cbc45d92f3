#include "game/meta/missions/MissionsGenericParams.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"

namespace flumeway {

using namespace engine;

namespace {

std::string NameOfAnotherOwnedCard(CardType type) {
    const Ref<CardManager> cards = CardManager::Registered();
    const Ref<CardData> card = cards ? cards->GetRandomUnlockedCard(type, cards->SelectedCardName(type)) : nullptr;
    return card ? card->Settings->Name() : "";
}

std::string HighestCardLevel(std::optional<CardType> type) {
    constexpr int LowestGoal = 2;
    const Ref<CardManager> cards = CardManager::Registered();
    const Ref<CardData> card =
        cards ? cards->GetHighestLevelUnlockedCard(type.value_or(CardType::Character), !type) : nullptr;
    return card ? std::to_string(Max(card->Level.Value(), LowestGoal)) : "";
}

}  // namespace

std::string MissionsGenericParams::GetGenericParam(MissionsType type, int value) {
    using enum MissionsType;
    const Ref<CupManager> cups = CupManager::Registered();
    const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered();
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    switch (type) {
        case Complete_Cup: return cups ? cups->GetNextCupName() : "";
        case Unlock_Powerup:
        case Use_Powerup: return powerUps ? powerUps->GetRandomUnlockedPowerUpV2Name() : "";
        case Upgrade_Powerup: return powerUps ? powerUps->GetUpgradablePowerUpV2(value, true) : "";
        case WinRace_Character:
        case Collect_Characters:
        case Upgrade_Characters: return NameOfAnotherOwnedCard(CardType::Character);
        case WinRace_Glider:
        case Collect_Gliders:
        case Upgrade_Gliders: return NameOfAnotherOwnedCard(CardType::Glider);
        case WinRace_Floatie:
        case Collect_Floaties:
        case Upgrade_Floaties: return NameOfAnotherOwnedCard(CardType::Floatie);
        case Upgrade_Characters_Level: return HighestCardLevel(CardType::Character);
        case Upgrade_Floaties_Level: return HighestCardLevel(CardType::Floatie);
        case Upgrade_Gliders_Level: return HighestCardLevel(CardType::Glider);
        case Upgrade_Card_Level: return HighestCardLevel(std::nullopt);
        case Reach_League: return leagues ? leagues->TryGetNextRankName().value_or("") : "";
        default: return {};
    }
}

bool MissionsGenericParams::IsMissionSolvable(const MissionsSettings& settings, int value, bool isGenericParam) {
    return IsMissionAvailable(settings.MissionId()) && IsMissionSolvable(settings.Type(), value, isGenericParam);
}

bool MissionsGenericParams::IsMissionSolvable(MissionsType type, int value, bool isGenericParam) {
    if (TryGetCollectNewCardsType(type)) return GetRemainingUnlockableCards(type) > 0;
    const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered();
    const Ref<CardManager> cards = CardManager::Registered();
    const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    switch (type) {
        case MissionsType::Upgrade_Powerup:
            return powerUps && !powerUps->GetUpgradablePowerUpV2(value, isGenericParam).empty();
        case MissionsType::Upgrade_Card: return !cards || cards->PossibleUpgrades() >= value;
        case MissionsType::Slingshot_Reach_Pool:
            return !slingshot || (!slingshot->IsEventOnCooldown() && slingshot->CanReachPoolTimes(value));
        case MissionsType::Reach_League:
            return !leagues || (LeaguesManager::IsUiEnabled() && leagues->TryGetNextRankName());
        case MissionsType::Slingshot_Reach_Last_Pool: return IsSlingshotEndgameEnabled();
        default: return true;
    }
}

bool MissionsGenericParams::IsMissionAvailable(std::string_view missionId) {
    if (PlainText::EqualsIgnoringCase(missionId, SlingshotReachLastPoolMissionId)) return IsSlingshotEndgameEnabled();
    if (PlainText::EqualsIgnoringCase(missionId, ReachLeagueMissionId)) {
        const FeatureConfiguration* const features = FeatureManager::ConfigurationOrNone();
        return features && features->Leagues.Record()->GetIsEnabledValue();
    }
    return !IsDisabledWithoutSlingshot(missionId) || IsSlingshotModeEnabled();
}

bool MissionsGenericParams::IsDisabledWithoutSlingshot(std::string_view missionId) {
    return PlainText::EqualsIgnoringCase(missionId, SlingshotReachPoolMissionId) ||
           PlainText::EqualsIgnoringCase(missionId, SlingshotReachLastPoolMissionId);
}

bool MissionsGenericParams::IsWinRacesMission(std::string_view missionId) {
    return PlainText::EqualsIgnoringCase(missionId, WinRacesMissionId);
}

bool MissionsGenericParams::IsSlingshotModeEnabled() {
    return FeatureManager::IsOn(&FeatureConfiguration::SlingshotConfig);
}

bool MissionsGenericParams::IsSlingshotEndgameEnabled() {
    return IsSlingshotModeEnabled() &&
           FeatureManager::Configuration().SlingshotConfig.Config().LastReachablePoolLevel > 0;
}

std::optional<CardType> MissionsGenericParams::TryGetCollectNewCardsType(MissionsType type) {
    switch (type) {
        case MissionsType::Collect_Characters: return CardType::Character;
        case MissionsType::Collect_Floaties: return CardType::Floatie;
        case MissionsType::Collect_Gliders: return CardType::Glider;
        default: return std::nullopt;
    }
}

int MissionsGenericParams::GetRemainingUnlockableCards(MissionsType type) {
    const std::optional<CardType> cardType = TryGetCollectNewCardsType(type);
    const Ref<CardManager> cards = CardManager::Registered();
    return cardType && cards ? cards->LockedItemCardCount(*cardType) : 0;
}

std::string MissionsGenericParams::GetCurrentLeagueName() {
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    const LeaguesRankData* const rank = leagues ? leagues->CurrentRank() : nullptr;
    return rank ? rank->RankName : "";
}

}  // namespace flumeway
