#include "game/meta/cards/packs/CardPackBonusView.h"

#include "game/meta/cards/packs/CardPackScreen.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/services/AdsController.h"

namespace flumeway {

using namespace engine;

FIELDS(CardPackBonusView, _cardPackScreen, bonusLabel, pickLabel, bonusButton, cancelButton, _afterRvDelay)

void CardPackBonusView::OnStart() {
    bonusButton->Clicked.AddOwned(this, [self = Ref(this)] {
        const auto receive = [self](bool success) {
            if (self) self->ReceiveBonus(success);
        };
        AdsController::Instance()->ShowRewarded(receive, "chest_bonus");
    });
    cancelButton->Clicked.AddOwned(this, [this] { OnCardPicked(nullptr); });
}

void CardPackBonusView::CreateCards(const CardDrop& bonusCards) {
    RvCards = SelectionCards = bonusCards;
    std::erase_if(RvCards, [](const CardDataWrapper& card) { return card.DropType != CardDropType::RV; });
    std::erase_if(SelectionCards, [](const CardDataWrapper& card) { return card.DropType != CardDropType::Pick; });
}

void CardPackBonusView::PlaceCard(CardDropType dropType) {
    if (dropType == CardDropType::Pick && HasPickBonus()) pickLabel->SetActive(true);
    if (dropType == CardDropType::RV && HasRvBonus()) bonusLabel->SetActive(true);
}

void CardPackBonusView::OnPackOpened() {
    bonusButton->Owner().SetActive(HasRvBonus());
    cancelButton->Owner().SetActive(HasRvBonus());
}

void CardPackBonusView::HideControls() {
    for (SceneObject* const part : {&bonusButton->Owner(), &cancelButton->Owner(), bonusLabel.Get(), pickLabel.Get()})
        part->SetActive(false);
}

void CardPackBonusView::OnReset() {
    StopAllRoutines();
    RvCards.clear();
    SelectionCards.clear();
    HideControls();
}

void CardPackBonusView::ReceiveBonus(bool success) {
    if (!success || !HasRvBonus()) return;
    const CardDrop claimed = std::exchange(RvCards, {});
    for (const CardDataWrapper& card : claimed) _cardPackScreen->GetBonusFromCard(card.Card);
    for (const CardDataWrapper& card : claimed) _cardPackScreen->MoveBonusTopGrid(card);
    StartRoutine(ContinueAfterVideo());
}

Routine CardPackBonusView::ContinueAfterVideo() {
    HideControls();
    co_await Seconds(_afterRvDelay);
    _cardPackScreen->ShowFinalUI();
}

void CardPackBonusView::OnCardPicked(Ref<RarityCardView> picked) {
    for (const Ref<RarityCardView>& view : _cardPackScreen->CardViews())
        if (view != picked &&
            (view->DropType() == CardDropType::Pick || (view->DropType() == CardDropType::RV && HasRvBonus())))
            view->Owner().SetActive(false);
    OnReset();
    _cardPackScreen->ShowFinalUI();
}

}  // namespace flumeway
