// A card's frame and title: one pair for each rarity, of which that of the card is shown.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/meta/cards/CardData.h"

namespace flumeway {

struct RarityState {
    CardRarity Rarity = CardRarity::None;
    engine::Ref<engine::Image> Frame;
    engine::Ref<engine::Label> Title;
    engine::Ref<engine::Sprite> NoNameFrame;  // without room for the title; may be none
    static const engine::FieldTable& Fields();
};

class RarityStateView : public engine::Component {
    COMPONENT_TYPE(RarityStateView, engine::Component)

public:
    void SetRarity(const CardData& card, bool useNoNameFrame = false);  // a currency's title is its amount
    void DisableTitle();
    engine::Ref<engine::Image> GetActiveFrame() const;  // may be none

private:
    std::vector<RarityState> _rarityStates;
    std::map<CardRarity, engine::Ref<engine::Sprite>> _defaultFrameSprites;
};

}  // namespace flumeway
