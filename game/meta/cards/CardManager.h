// The cards that the player has: characters, rings and gliders.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CardData;

enum class CardType { Character = 0, Floatie = 1, Glider = 2, Currency = 3, AdsFreePeriod = 4 };

class CardManager : public SingletonMB<CardManager> {
    COMPONENT_TYPE(CardManager, SingletonMB<CardManager>)

public:
    std::string SelectedCardName(CardType type) const;
    int UnlockedItemCardCount(CardType type) const;
    int FirstUpgradeCost() const;  // coins, of the first card
    std::vector<engine::Ref<CardData>> GetSelectedCards() const;
    std::vector<engine::Ref<CardData>> GetAllCardsExclude(const std::vector<engine::Ref<CardData>>& excluded) const;
    engine::Ref<engine::SceneObject> GetView(
        const std::string& cardId) const;                               // the template of its looks; may be none
    void ShowInPreview(engine::SceneObject& look, bool isInitialized);  // in the menu, while that is open
    engine::Vector3 PlayerHumanoidElevation() const;                    // of a rider on its ring
};

}  // namespace flumeway
