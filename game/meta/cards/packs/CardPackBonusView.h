// The cards that a drop engine may add to a pack: those that a video gives together, and those of which the player
// picks one. They are shown like the others, but given only when they are claimed.
#pragma once

#include "engine/interface/Selectable.h"
#include "game/meta/cards/CardData.h"

namespace flumeway {

class CardPackScreen;
class RarityCardView;

class CardPackBonusView : public engine::Component {
    COMPONENT_TYPE(CardPackBonusView, engine::Component)

public:
    CardDrop RvCards;
    CardDrop SelectionCards;
    bool HasRvBonus() const { return !RvCards.empty(); }
    bool HasPickBonus() const { return !SelectionCards.empty(); }

    void CreateCards(const CardDrop& bonusCards);
    void PlaceCard(CardDropType dropType);  // shows its caption
    void OnPackOpened();
    void OnCardPicked(engine::Ref<RarityCardView> picked);  // none: the player wants no bonus
    void OnReset();

protected:
    void OnStart() override;

private:
    void ReceiveBonus(bool success);
    void HideControls();
    engine::Routine ContinueAfterVideo();

    engine::Ref<CardPackScreen> _cardPackScreen;
    engine::Ref<engine::SceneObject> bonusLabel, pickLabel;
    engine::Ref<engine::Button> bonusButton, cancelButton;
    float _afterRvDelay = 0.5f;  // seconds
};

}  // namespace flumeway
