// Where every pack and every single card is handed to the player. One at a time is opened on the pack screen; the
// others wait their turn.
//
//     currencies->RemoveBalance(CurrencyType::Gems, price, placement);
//     CardPackManager::Instance()->OpenCardPack(CardRarity::Rare, [] { BackToShop(); }, ScreenPlacement::shop);
//
// What it is handed stands in OwedRewards when the call returns, so nothing is lost if the game ends before the show
// does. `onComplete` comes once, when the player has continued, and may be empty. The pack screen takes the place of
// the current one: the caller opens what comes after it, else the main menu does while that is where the player is.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/packs/CardPack.h"

#include <deque>

namespace flumeway {

class CardPackConfiguration;
class CardPackScreen;
class UIScreen;
struct OwedReward;

struct PendingCardPackOpen {
    CardRarity CardPackRarity = CardRarity::None;
    ScreenPlacement Placement = ScreenPlacement::cardPackScreen;
    std::function<void()> OnComplete;
    CardDrop PredefinedCards;      // empty: they are dropped when it opens
    bool SingleCard = false;       // that one card, without a pack
    bool RewardCardsOnly = false;  // those cards, without a pack
    int OwedEntry = 0;             // of the pack, until its cards take its place in the ledger
};

struct CardPacksForLaterWrapper {
    std::vector<CardRarity> rarities;
    static const engine::FieldTable& Fields();
};

class CardPackManager : public SingletonMB<CardPackManager> {
    COMPONENT_TYPE(CardPackManager, SingletonMB<CardPackManager>)

public:
    using Action = std::function<void()>;
    using Card = engine::Ref<CardData>;

    engine::Ref<CardPackConfiguration> Config() const { return cardPackConfiguration; }

    void OpenCardPack(CardRarity rarity, Action onComplete, ScreenPlacement screenPlacement);
    void OpenPack(CardRarity rarity, ScreenPlacement screenPlacement) {
        OpenCardPack(rarity, nullptr, screenPlacement);
    }
    void OpenCardPackWithPredefinedCards(CardDrop cards, CardRarity rarity, Action onComplete,
                                         ScreenPlacement screenPlacement);
    void OpenCard(Card card, Action onComplete, ScreenPlacement screenPlacement);  // none: no completion either
    void OpenOwedCardPack(int entry, Action onComplete);                           // see CardRewards
    // Only the show: it gives what `owedEntry` still owes, and nothing where that is 0.
    void ShowCard(Card card, int owedEntry, Action onComplete, ScreenPlacement screenPlacement);

    bool HasPendingOrActiveCardPackOpen() const { return _isOpeningCardPack || !_pendingCardPackOpens.empty(); }
    bool IsMainMenuRewardPending() const;  // also what is about to open there

    // Packs that wait for the main menu, also over a restart.
    void KeepForMainMenu(int owedEntry);  // which may be open already
    void RegisterCardPackForLater(CardRarity rarity);
    void ProcessCardsForLater(Action onAllOpened = nullptr);  // now; the rewards of skin missions follow them

    // Rewards of skin missions and of the main menu's missions. They wait until the main menu is quiet.
    static bool HasPendingSkinMissionRewards();
    static bool CanGrantSkinMissionRewards();
    void ScheduleSkinMissionRewardsOnMainMenu();
    void ProcessSkinMissionRewards(Action onComplete);
    void GrantPendingSkinMissionRewardsThen(Action onComplete, bool returnToMainMenu);  // now, wherever the player is
    void OpenSkinMissionRewards(const std::vector<Card>& cards, Action onComplete, bool returnToMainMenu);

    static bool IsLoadingTransitionVisible();
    static void ReturnToMainMenuIfStranded();  // on a pack screen after which nobody has opened anything

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct BlockedInput {  // of the main menu, which a pack is about to cover
        BlockedInput();
        ~BlockedInput();
    };

    void EnqueueOrOpenCardPack(PendingCardPackOpen request);
    engine::Task<> StartCardPackOpen(PendingCardPackOpen request);
    void ShowOn(CardPackScreen& screen, PendingCardPackOpen& request, const std::function<void(bool)>& complete);
    void CompleteCardPackOpen(const Action& onComplete);
    bool KeepOwedPack(const OwedReward& reward);

    void OnScreenOpened(engine::Ref<UIScreen> screen);
    void SaveCardPacksForLater() const;
    void OpenKeptPacksInTurn();
    void OpenNextKeptPack();

    void RequestSkinMissionRewardsWhenReady() { ScheduleSkinMissionRewardsOnMainMenu(); }
    bool IsMainMenuQuiet() const { return CanGrantSkinMissionRewards() && !HasPendingOrActiveCardPackOpen(); }
    void ProcessMainMenuMissionRewards(Action onComplete);
    engine::Task<> OpenMainMenuMissionRewardAsync(Action onComplete, engine::CancelToken life);

    engine::Ref<CardPackConfiguration> cardPackConfiguration;
    engine::Ref<CardPackScreen> cardPackScreen;
    std::deque<PendingCardPackOpen> _pendingCardPackOpens;
    std::vector<int> entriesInLine;  // of the packs that are about to open
    bool _isOpeningCardPack = false;
    CardPacksForLaterWrapper cardPacksForLaterWrapper;
    std::vector<Action> afterKeptPacks;  // one for each who asked; not empty while they are being opened
    bool _skinMissionRewardsScheduled = false;
};

}  // namespace flumeway
