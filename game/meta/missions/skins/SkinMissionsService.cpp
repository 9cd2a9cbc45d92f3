#include "game/meta/missions/skins/SkinMissionsService.h"

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"

namespace flumeway {

using namespace engine;

struct SkinMissionsPendingRewardsWrapper {
    std::vector<std::string> cardIds;
    static const FieldTable& Fields();
};
FIELDS(SkinMissionsPendingRewardsWrapper, cardIds)

namespace {

Ref<CardData> FindLockedCard(std::string_view id) {
    if (const Ref<CardManager> cards = CardManager::Registered())
        for (const Ref<CardData>& card : cards->ItemCards())
            if (card->Id() == id && !card->IsUnlocked()) return card;
    return nullptr;
}

std::vector<std::string> LoadQueuedCards() {
    SkinMissionsPendingRewardsWrapper queue;
    const std::string text = Preferences::GetText(SkinMissionsRewardService::PendingRewardsKey);
    try {
        if (!text.empty()) OverwriteFromJson(queue, text, SkinMissionsRewardService::PendingRewardsKey);
    } catch (const JsonError& error) { Log::Warning("The cards of skin missions cannot be read: {0}", error.what()); }
    return queue.cardIds;
}

void SaveQueuedCards(std::vector<std::string> ids) {
    Preferences::SetText(SkinMissionsRewardService::PendingRewardsKey,
                         ToJsonText(SkinMissionsPendingRewardsWrapper{std::move(ids)}));
    PlayerPrefsFlush::FlushNow();
}

}  // namespace

bool SkinMissionsService::IsSkinMissionsActive() {
    return FeatureManager::IsOn(&FeatureConfiguration::SkinMissions) && Config().SkinMissionsActive;
}
SkinMissionsRemoteConfig& SkinMissionsService::Config() {
    return FeatureManager::Configuration().SkinMissions.Config();
}

void SkinMissionsService::InitializeCardMissions() {
    const Ref<CardManager> cards = CardManager::Registered();
    const Ref<MissionsConfiguration> configuration = MissionsManager::Configuration();
    if (!cards || !configuration) return;
    for (const Ref<CardData>& card : cards->ItemCards()) {
        card->ClearSkinMission();
        if (IsSkinMissionsActive()) TryInitializeSkinMissionForCard(card, *configuration);
        else card->NotifySkinMissionUpdated();
    }
}

bool SkinMissionsService::TryInitializeSkinMissionForCard(const Ref<CardData>& cardData,
                                                          const MissionsConfiguration& configuration) {
    const SkinMission* const row =
        cardData && IsSkinMissionsActive() ? Config().GetSkinMission(cardData->Id()) : nullptr;
    if (!row || PlainText::IsBlank(row->missionId)) return false;
    if (IsSilverDeerSkinMission(row->skinId) && !MissionsGenericParams::IsSlingshotEndgameEnabled()) return false;
    const MissionsSettings* const settings = configuration.GetSpecialMissionSettingsById(row->missionId);
    if (settings) {
        const auto mission = std::make_shared<SkinMissionProgress>(cardData, *settings, *row);
        cardData->InitializeSkinMission(mission);
        if (mission->IsComplete()) mission->ForceComplete();  // its goal may have come down to what was done before
    } else if (MissionsGenericParams::IsMissionAvailable(row->missionId)) {
        Log::Warning("Skin mission for '{0}' references unknown mission '{1}'.", cardData->Id(), row->missionId);
    }
    return settings != nullptr;
}

bool SkinMissionsService::ShouldReportMissionType(MissionsType missionsType) {
    return missionsType != MissionsType::Slingshot_Reach_Last_Pool ||
           MissionsGenericParams::IsSlingshotEndgameEnabled();
}

void SkinMissionsService::ReportMission(const MissionsReport& report) {
    const Ref<CardManager> cards = CardManager::Registered();
    if (!cards || !IsSkinMissionsActive() || !ShouldReportMissionType(report.type)) return;
    for (const Ref<CardData>& card : cards->ItemCards())
        if (SkinMissionProgress* const mission = card->GetSkinMissionProgress().get();
            mission && mission->MissionSettings().Type() == report.type)
            mission->TryReport(report);
}

bool SkinMissionsService::IsSilverDeerSkinMission(std::string_view skinId) {
    return PlainText::EqualsIgnoringCase(skinId, MissionsGenericParams::SilverDeerCharacterId);
}

void SkinMissionsService::EnsureSilverDeerSkinMissionReady() {
    const Ref<CardData> card = FindLockedCard(MissionsGenericParams::SilverDeerCharacterId);
    const Ref<MissionsConfiguration> configuration = MissionsManager::Configuration();
    if (card && configuration && !card->HasSkinMission()) TryInitializeSkinMissionForCard(card, *configuration);
}

void SkinMissionsService::TryGrantMaxedSlingshotReachPoolSkinRewards() {
    const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
    if (!IsSkinMissionsActive() || !slingshot || !MissionsGenericParams::IsSlingshotModeEnabled()) return;
    for (const SkinMission& row : Config().GetSkinMissions()) {
        if (!PlainText::EqualsIgnoringCase(row.missionId, MissionsGenericParams::SlingshotReachPoolMissionId)) continue;
        const Ref<CardData> card = FindLockedCard(row.skinId);
        if (!card) continue;
        const std::shared_ptr<SkinMissionProgress> mission = card->GetSkinMissionProgress();
        if (slingshot->CanReachPoolTimes(mission ? mission->Goal() - mission->GetProgress() : 1)) continue;
        if (mission) mission->ForceComplete();
        else SkinMissionsRewardService::QueueCardReward(card->Id());
    }
}

void SkinMissionsRewardService::QueueCardReward(std::string_view cardId) {
    std::vector<std::string> queued = LoadQueuedCards();
    if (!SkinMissionsService::IsSkinMissionsActive() || !FindLockedCard(cardId) || std::ranges::count(queued, cardId))
        return;
    queued.emplace_back(cardId);
    SaveQueuedCards(std::move(queued));
    AnnounceToMainMenu();
}

void SkinMissionsRewardService::AnnounceToMainMenu() {
    PlayerPrefsFlush::FlushNow();
    if (const Ref<CardPackManager> packs = CardPackManager::Registered()) packs->ScheduleSkinMissionRewardsOnMainMenu();
}

bool SkinMissionsRewardService::HasPendingRewards() { return !LoadQueuedCards().empty(); }

std::vector<Ref<CardData>> SkinMissionsRewardService::ConsumePendingRewardCards() {
    std::vector<Ref<CardData>> cards;
    for (const std::string& id : LoadQueuedCards())
        if (const Ref<CardData> card = FindLockedCard(id)) cards.push_back(card);
    SaveQueuedCards({});
    return cards;
}

std::vector<std::string> SkinMissionsRewardService::ConsumePendingRewardsForCardIds(
    const std::vector<std::string>& cardIds) {
    std::vector<std::string> kept, taken;
    for (const std::string& id : LoadQueuedCards()) {
        if (!MissionsConfiguration::HasId(cardIds, id)) kept.push_back(id);
        else if (!MissionsConfiguration::HasId(taken, id)) taken.push_back(id);
    }
    if (!taken.empty()) SaveQueuedCards(std::move(kept));
    return taken;
}

}  // namespace flumeway
