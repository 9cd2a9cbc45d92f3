// How packs and their cards are staged, by rarity. Effects are templates with a particle system on their root.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/meta/cards/CardSettings.h"
#include "game/ui/transitions/CardTransitions.h"

namespace flumeway {

struct RarirySettings {
    using Effect = engine::Ref<engine::SceneObject>;
    CardRarity cardPackRarity = CardRarity::None;

    // For a card of this rarity.
    engine::Ref<UICardRevealTransition> cardRevealTransition;  // out of the pack
    engine::Ref<UITransition> cardPlaceTransition;             // into the grid
    engine::Ref<engine::Sprite> cardRaritySprite;              // peeps out of the pack while it is the next
    float cardRevealSuspenseDuration = 0.5f;                   // seconds
    Effect cardRevealSuspenseFX;                               // of Epic cards alone
    Effect cardViewSparklesFX;

    // For a pack of this rarity.
    int packRevealRotationsCount = 1;
    Effect packRevealFX;      // when it has come in
    Effect packSparklesFX;    // from then until it is empty
    Effect cardOpenRevealFX;  // with its first card
    Effect cardRevealFX;      // with each later one
    Effect packDisappearVFX;

    static const engine::FieldTable& Fields();
};

class CardPackConfiguration : public engine::DataAsset {
    OBJECT_TYPE(CardPackConfiguration, engine::DataAsset)

public:
    engine::Ref<UITransition> cardPackPlaceTransition;  // from the middle to where cards are drawn
    engine::Ref<UITransition> cardPlaceFastTransition;  // of a bonus card that is claimed
    float allPacksFirstCardSuspenseDuration = 1;        // seconds, unless that card is Epic
    std::vector<RarirySettings> cardPackSettings;

    const RarirySettings* GetCardPackSettings(CardRarity rarity) const;  // the first; may be null
    const RarirySettings& SettingsOf(CardRarity rarity) const;           // without motions and effects, failing that
};

}  // namespace flumeway
