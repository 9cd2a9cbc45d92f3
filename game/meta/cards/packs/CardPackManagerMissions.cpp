// The cards of skin missions and the packs of the main menu's missions, handed over when the main menu is quiet.
#include "engine/core/Time.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/missions/skins/MainMenuMissionsService.h"
#include "game/meta/missions/skins/SkinMissionProgress.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

// "Moo – Win cups: 1": several stand below each other. The marks round the name leave the line's direction to the goal,
// or an Arabic one would run from the left.
std::string DescribeGoal(const CardPackManager::Card& card) {
    const bool isSlingshotReward = SlingshotEventReward::IsRewardCard(card);
    if (!isSlingshotReward && !card->HasSkinMission()) return "";
    return Format("\u2068{0}\u2069 – {1}", card->Settings->Name(),
                  isSlingshotReward ? SlingshotEventReward::GetPreviewDescription()
                                    : card->GetSkinMissionProgress()->GetDescription());
}

void CompleteSkinMissionRewardFlow(const CardPackManager::Action& onComplete, bool returnToMainMenu) {
    const Ref<NavigationBar> bar = NavigationBar::Registered();
    // A race that was started meanwhile, as by a video's reward, has closed the pack too.
    if (bar && returnToMainMenu && GameManager::IsMainMenuActive()) bar->OpenTab<MainMenuScreen>();
    if (onComplete) onComplete();
}

void SetMainMenuInputBlocked(bool blocked) {
    const Ref<UIManager> manager = UIManager::Registered();
    const Ref<MainMenuScreen> menu = manager ? manager->GetScreen<MainMenuScreen>() : nullptr;
    if (const Ref<CanvasGroup> group = menu ? menu->GetCanvasGroup() : nullptr) group->blocksRaycasts = !blocked;
    if (const Ref<NavigationBar> bar = NavigationBar::Registered()) bar->SetInputBlocked(blocked);
    if (const Ref<CurrencyHUD> balances = CurrencyHUD::Registered()) balances->SetInteractable(!blocked);
}

Task<> WaitForCardPackScreenAsync() {
    constexpr float CardPackScreenWaitTimeoutSeconds = 5;
    for (float elapsed = 0; elapsed < CardPackScreenWaitTimeoutSeconds; elapsed += Time::UnscaledDelta()) {
        const Ref<UIManager> manager = UIManager::Registered();
        if (!manager || dynamic_cast<CardPackScreen*>(manager->CurrentScreen().Get())) co_return;
        co_await NextFrame();
    }
}

}  // namespace

CardPackManager::BlockedInput::BlockedInput() { SetMainMenuInputBlocked(true); }
CardPackManager::BlockedInput::~BlockedInput() { SetMainMenuInputBlocked(false); }

bool CardPackManager::HasPendingSkinMissionRewards() {
    return SkinMissionsService::IsSkinMissionsActive() &&
           (SkinMissionsRewardService::HasPendingRewards() || MainMenuMissionRewards::PendingCount() > 0);
}

bool CardPackManager::CanGrantSkinMissionRewards() {
    const Ref<UIManager> manager = UIManager::Registered();
    return GameManager::IsMainMenuActive() && manager && !manager->CurrentPopup() &&
           dynamic_cast<MainMenuScreen*>(manager->CurrentScreen().Get()) && !IsLoadingTransitionVisible();
}

void CardPackManager::ScheduleSkinMissionRewardsOnMainMenu() {
    if (_skinMissionRewardsScheduled || !HasPendingSkinMissionRewards()) return;
    _skinMissionRewardsScheduled = true;
    MainMenuTurns::Instance()->Ask(MenuTurn::MissionRewards, {.open = [this] {
                                       _skinMissionRewardsScheduled = false;
                                       if (!HasPendingSkinMissionRewards()) return false;
                                       ProcessSkinMissionRewards(nullptr);
                                       return true;
                                   }});
}

void CardPackManager::ProcessSkinMissionRewards(Action onComplete) {
    const bool isActive = SkinMissionsService::IsSkinMissionsActive();
    if (isActive && !SkinMissionsRewardService::HasPendingRewards()) ProcessMainMenuMissionRewards(onComplete);
    else if (isActive && IsMainMenuQuiet())
        GrantPendingSkinMissionRewardsThen([this, onComplete] { ProcessMainMenuMissionRewards(onComplete); }, true);
    else if (onComplete) onComplete();
}

void CardPackManager::GrantPendingSkinMissionRewardsThen(Action onComplete, bool returnToMainMenu) {
    const bool hasCards = SkinMissionsService::IsSkinMissionsActive() && SkinMissionsRewardService::HasPendingRewards();
    OpenSkinMissionRewards(hasCards ? SkinMissionsRewardService::ConsumePendingRewardCards() : std::vector<Card>(),
                           std::move(onComplete), returnToMainMenu);
}

void CardPackManager::OpenSkinMissionRewards(const std::vector<Card>& cards, Action onComplete, bool returnToMainMenu) {
    if (cards.empty()) return CompleteSkinMissionRewardFlow(onComplete, false);
    PendingCardPackOpen request{.Placement = ScreenPlacement::missions,
                                .OnComplete = [=] { CompleteSkinMissionRewardFlow(onComplete, returnToMainMenu); },
                                .SingleCard = cards.size() == 1,
                                .RewardCardsOnly = cards.size() > 1};
    for (const Card& card : cards) {
        request.PredefinedCards.push_back({.Card = card, .Reason = DescribeGoal(card)});
        request.CardPackRarity = std::max(request.CardPackRarity, card->Rarity());
    }
    CardRewards::OweCards(request.PredefinedCards);
    EnqueueOrOpenCardPack(std::move(request));
}

void CardPackManager::ProcessMainMenuMissionRewards(Action onComplete) {
    if (SkinMissionsService::IsSkinMissionsActive() && MainMenuMissionRewards::PendingCount() > 0 && IsMainMenuQuiet())
        OpenMainMenuMissionRewardAsync(std::move(onComplete), CancelToken::LifeOf(*this));
    else if (onComplete) onComplete();
}

Task<> CardPackManager::OpenMainMenuMissionRewardAsync(Action onComplete, CancelToken) {
    const BlockedInput blocked;
    if (const Ref<NavigationBar> bar = NavigationBar::Registered()) {
        const Task<> reveal = bar->PlaySkinMissionCompletionRevealAsync();
        co_await reveal;
    }
    // The count falls as the pack enters the ledger, or a game that ends during the show would give it twice.
    if (!IsMainMenuQuiet() || !MainMenuMissionRewards::ConsumeOne()) {
        ScheduleSkinMissionRewardsOnMainMenu();  // the player has opened something meanwhile
        if (onComplete) onComplete();
        co_return;
    }
    const Action next = [this, onComplete] {
        CompleteSkinMissionRewardFlow(nullptr, true);
        ProcessMainMenuMissionRewards(onComplete);
    };
    OpenCardPack(CardRarity::None, next, ScreenPlacement::missions);
    const Task<> screenIsUp = WaitForCardPackScreenAsync();
    co_await screenIsUp;
}

}  // namespace flumeway
