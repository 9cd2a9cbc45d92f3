// Fills packs without regard to rarity: up to a third with new items, the rest with copies of those that are owned.
#pragma once

#include "engine/core/Random.h"
#include "game/meta/cards/drops/CardDropEngine.h"

namespace flumeway {

class BasicCardDropEngine : public ICardDropEngine {
public:
    explicit BasicCardDropEngine(Cards cards) : _cards(std::move(cards)) {}

    CardDrop DropCards(int count, CardRarity rarity) override;
    CardDrop DropBonus(CardRarity) override { return {}; }
    static CardType GetRandomCardType();

    template <class T>
    static void Shuffle(std::vector<T>& list) {
        for (int n = int(list.size()); n > 1; --n)
            std::swap(list[size_t(engine::Random::Range(0, n))], list[size_t(n - 1)]);
    }

private:
    Card Draw(bool isUnlocked) const;
    Cards _cards;
};

}  // namespace flumeway
