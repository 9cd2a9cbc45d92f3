#include "game/meta/cards/drops/CardDropEngine.h"

namespace flumeway {

using namespace engine;

FIELDS(CardPackDropConfig, CardPackRarity, CardCount, GuaranteedRarityCardCount, ItemCardChance, CommonCardChance,
       RareCardChance, EpicCardChance, GuaranteedRewards)
FIELDS(CardDropConfiguration, CardPackDropConfigs)

const CardPackDropConfig* CardDropConfiguration::Find(CardRarity packRarity) const {
    const auto found = std::ranges::find(CardPackDropConfigs, packRarity, &CardPackDropConfig::CardPackRarity);
    return found == CardPackDropConfigs.end() ? nullptr : &*found;
}

}  // namespace flumeway
