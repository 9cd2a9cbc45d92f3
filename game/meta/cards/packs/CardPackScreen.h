// The stage of every opening: cards come out of the pack one by one, are revealed, and fly into the grid; a tap skips a
// card. Only CardPackManager opens it. It gives nothing of its own: it credits each card's entry of OwedRewards when
// the card is seen, and all that are left when the player goes on.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/packs/CardPack.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class CardPackBonusView;
class CardPackGridView;
class CardPackV2View;
class RarityCardView;
struct RarirySettings;

class CardPackScreen : public UIScreen {
    COMPONENT_TYPE(CardPackScreen, UIScreen)

public:
    using View = engine::Ref<RarityCardView>;
    // False: the screen leads on by itself, in place of whoever asked for the pack.
    using OnComplete = std::function<void(bool continuesCaller)>;

    void OpenCardPack(CardDrop packCards, const RarirySettings& settings, OnComplete onComplete,
                      ScreenPlacement placement);
    void OpenRewardCards(CardDrop rewards, const RarirySettings* settings, OnComplete onComplete,
                         ScreenPlacement placement);
    void OpenCard(const CardDataWrapper& card, OnComplete onComplete);
    void Show();
    void Hide() { Close(true); }
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;

    void Skip();
    void Callback_OnContinueButtonClicked();
    bool CanContinue() const { return continueButton->Owner().IsActiveInTree() && opening.stage != Stage::Left; }
    const std::vector<View>& CardViews() const { return opening.views; }

    // For the bonus view.
    void GetBonusFromCard(const engine::Ref<CardData>& card);
    void MoveBonusTopGrid(const CardDataWrapper& card);
    void ShowFinalUI() { SetContinueButtonsAvailable(true); }

protected:
    void OnCreate() override;
    void OnDisable() override { _motions.Kill(); }
    void OnClosed() override;
    void OnApplicationQuit() override { CreditAllCards(); }

private:
    using Rectangle = engine::Ref<engine::RectTransform>;

    enum class Stage {
        Waiting,    // for the next card; a tap does nothing
        Revealing,  // the newest card; a tap puts it into its place
        Settling,   // it lies there, and a tap ends its last hop
        Complete,   // all cards lie in their places
        Left        // the player has gone on
    };
    struct Opening {
        CardDrop cards;           // in the order in which they come: bonus cards last
        std::vector<View> views;  // of those that have come
        Rectangle slot;           // of the newest one
        Stage stage = Stage::Waiting;
        bool hasPack = false;  // else the cards come out of nothing
        OnComplete onComplete;
        ScreenPlacement placement = ScreenPlacement::cardPackScreen;
        int number = 0;  // rises with each
    };

    void Begin(CardDrop shown, OnComplete onComplete, ScreenPlacement placement);
    void Reset();
    void Report(CardRarity packRarity) const;
    void CreditAllCards();

    const CardDataWrapper& Current() const { return opening.cards.at(opening.views.size() - 1); }
    bool HaveAllCome() const { return opening.views.size() >= opening.cards.size(); }
    void RevealCards();
    void InitCard(const CardDataWrapper& card);
    void RevealCard();
    void Unmask();
    void PlaceCard();
    void PrepareToPlace();
    void SettleInGrid();
    void OnCardPlaced();
    void OnCardPicked(View view);
    void FadeOverlay(float alpha);

    void OnCardPackComplete();
    void OfferToContinue();
    void SetContinueButtonsAvailable(bool available);
    bool OffersNextCup() const;
    engine::Task<> Continue(bool playNextCup);

    engine::Ref<CardPackGridView> cardPackGridView;
    View cardView;  // a template
    engine::Ref<CardPackV2View> pack;
    engine::Ref<engine::Image> revealOverlay;  // in the card holder: it dims all cards but the current one
    engine::Ref<CardPackBonusView> _bonusView;
    engine::Ref<engine::Button> playAgainButton, continueButton, backgroundButton;
    engine::Ref<engine::SceneObject> cardHolder;
    engine::Ref<engine::SceneObject> title;  // comes with the continue button
    engine::Ref<engine::Label> reasons;      // a line for each card that is a goal's reward
    Rectangle cardRevealStartPosition, cardRevealEndPosition;
    float continueDelay = 1;  // seconds

    Opening opening;
    bool isOpen = false;
    MotionGroup _motions;
    engine::TweenHandle overlayFade, continueTimer;
};

}  // namespace flumeway
