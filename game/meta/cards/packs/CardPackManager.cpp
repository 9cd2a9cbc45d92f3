#include "game/meta/cards/packs/CardPackManager.h"

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPackConfiguration.h"
#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/meta/shop/skins/SkinShopScreen.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/GameInputManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CardPacksForLaterWrapper, rarities)
FIELDS(CardPackManager, cardPackConfiguration)

constexpr std::string_view PacksForLaterKey = "_card_packs_for_later";

void CardPackManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    if (!cardPackConfiguration) return Log::Error("No CardPackConfiguration assigned to CardPackManager.");
    try {
        const std::string stored = Preferences::GetText(PacksForLaterKey);
        if (!stored.empty()) OverwriteFromJson(cardPacksForLaterWrapper, stored, PacksForLaterKey);
    } catch (const JsonError& error) { Log::Warning("The packs kept for later cannot be read: {0}", error.what()); }
    OwedRewards::AddKind(std::string(CardRewards::PackKind), [self = Ref(this)](const OwedReward& reward, auto) {
        return self && self->KeepOwedPack(reward);
    });
    UIManager::Instance()->OnScreenOpened.Add(this, &CardPackManager::OnScreenOpened);
    EventBus::OnMainMenu.Add(this, &CardPackManager::RequestSkinMissionRewardsWhenReady);
}

void CardPackManager::OnFrame() {
    if (!cardPackScreen) return;
    const Ref<GameInputManager> input = GameInputManager::Registered();
    if (input && input->PointerDown) cardPackScreen->Skip();
}

void CardPackManager::OnScreenOpened(Ref<UIScreen> screen) {
    if (!cardPackScreen) cardPackScreen = dynamic_cast<CardPackScreen*>(screen.Get());
    if (!dynamic_cast<MainMenuScreen*>(screen.Get())) return;
    if (cardPacksForLaterWrapper.rarities.empty()) ScheduleSkinMissionRewardsOnMainMenu();
    else OpenKeptPacksInTurn();
}

void CardPackManager::OpenKeptPacksInTurn() {
    MainMenuTurns::Instance()->Ask(MenuTurn::KeptPacks, {.open = [this] {
                                       if (cardPacksForLaterWrapper.rarities.empty()) return false;
                                       ProcessCardsForLater(ReturnToMainMenuIfStranded);
                                       return true;
                                   }});
}

bool CardPackManager::IsMainMenuRewardPending() const {
    return HasPendingOrActiveCardPackOpen() || _skinMissionRewardsScheduled ||
           !cardPacksForLaterWrapper.rarities.empty();
}

bool CardPackManager::IsLoadingTransitionVisible() { return LoadingView::Instance()->Owner().IsActive(); }

void CardPackManager::ReturnToMainMenuIfStranded() {
    const Ref<NavigationBar> bar = NavigationBar::Registered();
    const bool isOnPackScreen = dynamic_cast<CardPackScreen*>(UIManager::Instance()->CurrentScreen().Get());
    if (bar && isOnPackScreen && GameManager::IsMainMenuActive() && !IsLoadingTransitionVisible() &&
        !Instance()->HasPendingOrActiveCardPackOpen())
        bar->OpenTab<MainMenuScreen>();
}

// Requests.

void CardPackManager::OpenCardPack(CardRarity rarity, Action onComplete, ScreenPlacement screenPlacement) {
    OpenOwedCardPack(CardRewards::OwePack(rarity, screenPlacement), std::move(onComplete));
}

void CardPackManager::OpenOwedCardPack(int entry, Action onComplete) {
    const std::vector<OwedReward> owed = OwedRewards::All();
    const auto pack = std::ranges::find(owed, entry, &OwedReward::entry);
    if (pack == owed.end() || pack->kind != CardRewards::PackKind || std::ranges::count(entriesInLine, entry)) {
        if (onComplete) onComplete();  // it has found its own way to the player
        return;
    }
    entriesInLine.push_back(entry);
    EnqueueOrOpenCardPack(
        {.CardPackRarity = EnumValue<CardRarity>(pack->id).value_or(CardRarity::None),
         .Placement = EnumValue<ScreenPlacement>(pack->placement).value_or(ScreenPlacement::cardPackScreen),
         .OnComplete = std::move(onComplete),
         .OwedEntry = entry});
}

void CardPackManager::OpenCardPackWithPredefinedCards(CardDrop cards, CardRarity rarity, Action onComplete,
                                                      ScreenPlacement screenPlacement) {
    std::erase_if(cards, [](const CardDataWrapper& one) { return !one.Card; });
    if (cards.empty()) return OpenCardPack(rarity, std::move(onComplete), screenPlacement);
    CardRewards::OweCards(cards);
    EnqueueOrOpenCardPack({.CardPackRarity = rarity,
                           .Placement = screenPlacement,
                           .OnComplete = std::move(onComplete),
                           .PredefinedCards = std::move(cards)});
}

void CardPackManager::OpenCard(Card card, Action onComplete, ScreenPlacement screenPlacement) {
    ShowCard(card, card ? CardRewards::OweCard(*card) : 0, std::move(onComplete), screenPlacement);
}

void CardPackManager::ShowCard(Card card, int owedEntry, Action onComplete, ScreenPlacement screenPlacement) {
    if (!card) return Log::Error("Incorrect CardData.");
    const auto completeSingleCardOpenFlow = [=] {
        const Ref<NavigationBar> bar = NavigationBar::Registered();
        if (bar && screenPlacement == ScreenPlacement::skins_shop) {
            if (const Ref<SkinShopScreen> shop = UIManager::Instance()->GetScreen<SkinShopScreen>())
                shop->OpenNextOn(card->Type());
            bar->OpenTab<SkinShopScreen>();
        }
        if (onComplete) onComplete();
    };
    EnqueueOrOpenCardPack({.Placement = screenPlacement,
                           .OnComplete = completeSingleCardOpenFlow,
                           .PredefinedCards = {{card, CardDropType::Free, owedEntry}},
                           .SingleCard = true});
}

// The queue.

void CardPackManager::EnqueueOrOpenCardPack(PendingCardPackOpen request) {
    Preferences::Save();  // the player is about to see that it is his
    if (std::exchange(_isOpeningCardPack, true)) _pendingCardPackOpens.push_back(std::move(request));
    else StartCardPackOpen(std::move(request));
}

// Whatever goes wrong, the request completes; what was not shown stays owed.
Task<> CardPackManager::StartCardPackOpen(PendingCardPackOpen request) {
    const CardPackScreen::OnComplete complete = [self = Ref(this), then = request.OnComplete,
                                                 isOver = std::make_shared<bool>()](bool continuesCaller) {
        if (!self || std::exchange(*isOver, true)) return;
        if (!continuesCaller) self->afterKeptPacks.clear();  // the rest waits for the next main menu
        self->CompleteCardPackOpen(continuesCaller ? then : nullptr);
    };
    bool isShown = false;
    try {
        if (request.SingleCard || cardPackConfiguration->GetCardPackSettings(request.CardPackRarity)) {
            const BlockedInput untilItIsUp;
            const Task<Ref<CardPackScreen>> load = ScreenManager::Instance()->PreloadScreenAsync<CardPackScreen>();
            const Ref<CardPackScreen> screen = co_await load;
            if (!IsAlive()) co_return;
            if (screen) {
                // What was there stays until the pack covers it, or the bare track would be seen between them.
                UIManager& views = *UIManager::Instance();
                const Ref<UIScreen> before = views.CurrentScreen();
                views.OpenInFrontAndDismiss(screen, before == Ref<UIScreen>(screen) ? nullptr : before);
                ShowOn(*screen, request, complete);
            }
            isShown = bool(screen);
        } else {
            Log::Error("No CardPackSettings found with {0} rarity.", EnumName(request.CardPackRarity));
        }
    } catch (...) { Log::CurrentException("opening a card pack"); }
    std::erase(entriesInLine, request.OwedEntry);
    if (!isShown) complete(true);
}

void CardPackManager::ShowOn(CardPackScreen& screen, PendingCardPackOpen& request,
                             const std::function<void(bool)>& complete) {
    CardDrop& cards = request.PredefinedCards;
    if (request.SingleCard) return screen.OpenCard(cards.front(), complete);
    const RarirySettings& settings = cardPackConfiguration->SettingsOf(request.CardPackRarity);
    if (request.RewardCardsOnly) return screen.OpenRewardCards(cards, &settings, complete, request.Placement);
    const bool isPlainPack = cards.empty();
    if (isPlainPack) {
        cards = CardManager::Instance()->DropCards(request.CardPackRarity);
        CardRewards::OweCards(cards);
        OwedRewards::Withdraw(request.OwedEntry);
    }
    screen.OpenCardPack(cards, settings, complete, request.Placement);
    if (isPlainPack) MissionsReportController::ReportMission(MissionsType::Collect_Cardpack);
}

void CardPackManager::CompleteCardPackOpen(const Action& onComplete) {
    const bool isLast = _pendingCardPackOpens.empty();
    if (isLast) _isOpeningCardPack = false;
    try {
        if (onComplete) onComplete();
    } catch (...) { Log::CurrentException("what follows a card pack"); }
    if (isLast) return ScheduleSkinMissionRewardsOnMainMenu();
    PendingCardPackOpen next = std::move(_pendingCardPackOpens.front());
    _pendingCardPackOpens.pop_front();
    StartCardPackOpen(std::move(next));
}

// Packs kept for later.

// An entry is one pack, whatever its amount says.
bool CardPackManager::KeepOwedPack(const OwedReward& reward) {
    if (std::ranges::count(entriesInLine, reward.entry)) return false;
    RegisterCardPackForLater(EnumValue<CardRarity>(reward.id).value_or(CardRarity::None));
    return true;
}

void CardPackManager::KeepForMainMenu(int owedEntry) {
    OwedRewards::Credit(owedEntry);
    OpenKeptPacksInTurn();
}

void CardPackManager::RegisterCardPackForLater(CardRarity rarity) {
    cardPacksForLaterWrapper.rarities.push_back(rarity);
    SaveCardPacksForLater();
}

void CardPackManager::SaveCardPacksForLater() const {
    Preferences::SetText(PacksForLaterKey, ToJsonText(cardPacksForLaterWrapper));
    PlayerPrefsFlush::RequestFlush();
}

void CardPackManager::ProcessCardsForLater(Action onAllOpened) {
    afterKeptPacks.push_back(std::move(onAllOpened));
    if (afterKeptPacks.size() == 1) OpenNextKeptPack();
}

// A pack leaves the list as it enters the ledger: it never stands in both, nor in neither.
void CardPackManager::OpenNextKeptPack() {
    std::vector<CardRarity>& kept = cardPacksForLaterWrapper.rarities;
    if (kept.empty())
        return ProcessSkinMissionRewards([waiting = std::exchange(afterKeptPacks, {})] {
            for (const Action& then : waiting)
                if (then) then();
        });
    const CardRarity rarity = kept.front();
    kept.erase(kept.begin());
    SaveCardPacksForLater();
    OpenCardPack(
        rarity, [this] { OpenNextKeptPack(); }, ScreenPlacement::endLevel);
}

}  // namespace flumeway
