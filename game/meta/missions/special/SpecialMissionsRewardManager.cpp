#include "game/meta/missions/special/SpecialMissionsRewardManager.h"

#include "engine/core/Time.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/meta/missions/special/views/SpecialMissionsScreen.h"
#include "game/meta/missions/views/MedalTrackView.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsRewardManager)

void SpecialMissionsRewardManager::OnStart() {
    EventBus::OnMainMenu.Add(this, &SpecialMissionsRewardManager::AskForTurn);
}

std::string SpecialMissionsRewardManager::CurrentEventId() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
    const std::string id =
        event ? event->SessionEventId()
              : SpecialMissionsEventSchedule::GetEventId(SpecialMissionsManager::Config(), DateTime::UtcNow());
    return id.empty() ? "default" : id;
}

std::string SpecialMissionsRewardManager::KeyOf(std::string_view eventId, std::string_view name) {
    return Format("SpecialMissionsReward_{0}_{1}", eventId, name);
}

void SpecialMissionsRewardManager::ResetForNewEvent() {
    SpecialMissionsRewardResolver::ClearPersistedFinalReward(CurrentEventId());
    Completed().SetValue(0);
    FinalRewardClaimed(CurrentEventId()).SetValue(false);
    StoreProgress(0);
}

void SpecialMissionsRewardManager::RefreshView() {
    OnCompletedMissionsChanged.Raise(CompletedMissions());
    if (_rewardView) _rewardView->RefreshRewardTrack();
    OnRewardProgressUpdate.Raise(RewardProgress());
}

// Medals.

MedalTrack::Stops SpecialMissionsRewardManager::GetStops() const {
    const SpecialMissionsRemoteConfiguration& config = SpecialMissionsManager::Config();
    return {{{MissionsRewardType::CommonCardPack, config.FirstRewardTarget},
             {MissionsRewardType::RareCardPack, config.SecondRewardTarget},
             {MissionsRewardType::FinalCardReward, config.ThirdRewardTarget}}};
}

// Medals that are carried over move the track, but earn no pack.
void SpecialMissionsRewardManager::ResetProgress() {
    StoreProgress(Max(RewardProgress() - MissionsRequired(), 0));
    RefreshView();
}

void SpecialMissionsRewardManager::BeginTrackRewardClaim(MissionsRewardType type, int) {
    ++_activeTrackRewardClaims;
    std::string rewardId(EnumName(type));
    if (type == MissionsRewardType::FinalCardReward)
        rewardId = SpecialMissionsRewardResolver::TryGetKnownEventRewardCardId().value_or(
            Format("{0}xEpicCardPacks", SpecialMissionsManager::Config().EpicCardPackFallbackAmount));
    AnalyticsController::TrackSpecialMissionsReward(type, rewardId);
}

void SpecialMissionsRewardManager::GrantTrackReward(MissionsRewardType type, Place origin) {
    MedalTrack::GrantTrackReward(type, origin);
    _activeTrackRewardClaims = Max(_activeTrackRewardClaims - 1, 0);
    // No pack's end will lead out of an event that is over.
    if (type == MissionsRewardType::FinalCardReward && !CanClaimFinalReward() &&
        !CardPackManager::Instance()->HasPendingOrActiveCardPackOpen())
        SpecialMissionsManager::Instance()->QueueExitAfterRewardPresentation();
}

int SpecialMissionsRewardManager::OwePack(MissionsRewardType type) const {
    return CardRewards::OwePack(type == MissionsRewardType::RareCardPack ? CardRarity::Rare : CardRarity::Common,
                                ScreenPlacement::special_missions);
}

void SpecialMissionsRewardManager::OpenPack(int entry) {
    const Ref<CardPackManager> packs = CardPackManager::Instance();
    const bool isThere = bool(ViewAs<SpecialMissionsScreen>(UIManager::Instance()->CurrentScreen()));
    if (!isThere && !packs->HasPendingOrActiveCardPackOpen()) return packs->KeepForMainMenu(entry);
    packs->OpenOwedCardPack(entry, [self = Ref(this)] { self->OnCardPackSequenceComplete(); });
}

void SpecialMissionsRewardManager::OnCardPackSequenceComplete() {
    if (CardPackManager::Instance()->HasPendingOrActiveCardPackOpen() || IsFinalRewardFlowPending()) return;
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Instance();
    const std::string session = event->SessionEventId();
    if (event->EnsureEventReady() && event->SessionEventId() == session)
        event->OpenSpecialMissionsScreen(false, nullptr, false, "special_missions_reward", true);
    else event->ReturnHomeAfterSpecialMissionsReward();
}

// The final reward.

int SpecialMissionsRewardManager::MissionsRequired() {
    return Max(SpecialMissionsManager::Config().MissionsRequiredForFinalReward, 1);
}

void SpecialMissionsRewardManager::AddCompletedMission() {
    Completed().SetValue(CompletedMissions() + 1);
    OnCompletedMissionsChanged.Raise(CompletedMissions());
}

bool SpecialMissionsRewardManager::IsFinalRewardClaimedForEvent(std::string_view eventId) {
    return !eventId.empty() && FinalRewardClaimed(eventId).Value();
}

void SpecialMissionsRewardManager::AskForTurn() {
    MainMenuTurns::Instance()->Ask(MenuTurn::EventReward, {.open = [this] {
                                       if (!CanClaimFinalReward()) return false;
                                       grantRoutine.Stop();
                                       GrantFinalReward();
                                       return true;
                                   }});
}

void SpecialMissionsRewardManager::RequestGrantFinalRewardWhenReady() {
    if (CanClaimFinalReward() && !IsFinalRewardFlowPending())
        grantRoutine = StartRoutine(GrantFinalRewardWhenReadyRoutine());
}

Routine SpecialMissionsRewardManager::GrantFinalRewardWhenReadyRoutine() {
    co_await Seconds(FinalRewardClaimDelaySeconds);
    const auto isAnotherShown = [this] {
        return HasActiveTrackRewardClaims() || CardPackManager::Instance()->HasPendingOrActiveCardPackOpen() ||
               CardPackManager::IsLoadingTransitionVisible();
    };
    for (float elapsed = 0; elapsed < FinalRewardWaitTimeoutSeconds && isAnotherShown(); elapsed += Time::Delta())
        co_await NextFrame();
    grantRoutine = {};
    if (ViewAs<MainMenuScreen>(UIManager::Instance()->CurrentScreen())) AskForTurn();
    else if (GameManager::IsMainMenuActive()) GrantFinalReward();
}

void SpecialMissionsRewardManager::GrantFinalReward() {
    const std::optional<SpecialMissionResolvedReward> reward =
        CanClaimFinalReward() ? SpecialMissionsRewardResolver::TryResolveFinalReward() : std::nullopt;
    if (!reward) return;
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Instance();
    // By then the session may have moved on.
    const auto completeFinalRewardFlow = [event, id = event->SessionEventId()] {
        event->CompleteEventAfterFinalReward(id);
        SpecialMissionsManager::ReturnToMainMenu();
    };
    FinalRewardClaimed(CurrentEventId()).SetValue(true);
    OnFinalRewardClaimed.Raise();
    event->RefreshEventState();
    const Ref<CardPackManager> packs = CardPackManager::Instance();
    if (reward->Card) return packs->OpenCard(reward->Card, completeFinalRewardFlow, ScreenPlacement::missions);
    for (int i = 0; i < reward->CardPackCount; ++i) packs->RegisterCardPackForLater(CardRarity::Epic);
    packs->ProcessCardsForLater(completeFinalRewardFlow);
}

}  // namespace flumeway
