#include "game/meta/cards/packs/CardPackGridView.h"

namespace flumeway {

using namespace engine;

FIELDS(CardPackGridView, singleCard, bonusCard, pickLeftCard, pickRightCard, allCards)

void CardPackGridView::Initialize(int cardCount, bool hasBonus) {
    _isLeftOptionOccupied = false;
    _cardCount = cardCount;
    _cardIndex = 0;
    for (int i = 0; i < int(allCards.size()); ++i)
        allCards[size_t(i)]->Owner().SetActive(cardCount > 1 && i < cardCount);
    if (cardCount < 2) singleCard->Owner().SetActive(true);
    else bonusCard->Owner().SetActive(hasBonus);
}

CardPackGridView::Slot CardPackGridView::GetCardPositionRectTransform(CardDropType dropType) {
    switch (dropType) {
        case CardDropType::Pick: return std::exchange(_isLeftOptionOccupied, true) ? pickRightCard : pickLeftCard;
        case CardDropType::RV: return bonusCard;
        case CardDropType::Free:
            if (_cardCount == 1) return singleCard;
            return _cardIndex < Min(_cardCount, int(allCards.size())) ? allCards[size_t(_cardIndex)] : nullptr;
        default: return nullptr;
    }
}

void CardPackGridView::IncreaseIndex(SceneObject& placedCard) {
    if (const Slot slot = GetCardPositionRectTransform(CardDropType::Free)) {
        placedCard.SetPosition(slot->Owner().Position());
        placedCard.SetLocalScale(slot->Owner().LocalScale());
    }
    placedCard.SetAsLastSibling();
    ++_cardIndex;
}

}  // namespace flumeway
