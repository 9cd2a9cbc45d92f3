// The places where the cards of an opening come to rest.
#pragma once

#include "engine/interface/RectTransform.h"
#include "game/meta/cards/CardData.h"

namespace flumeway {

class CardPackGridView : public engine::Component {
    COMPONENT_TYPE(CardPackGridView, engine::Component)

public:
    using Slot = engine::Ref<engine::RectTransform>;

    void Initialize(int cardCount, bool hasBonus);
    Slot GetCardPositionRectTransform(CardDropType dropType);  // of the next such card; asking takes a pick's place
    void IncreaseIndex(engine::SceneObject& placedCard);       // a free card has taken its place

private:
    Slot singleCard, bonusCard, pickLeftCard, pickRightCard;
    std::vector<Slot> allCards;
    int _cardCount = 0;
    int _cardIndex = 0;
    bool _isLeftOptionOccupied = false;
};

}  // namespace flumeway
