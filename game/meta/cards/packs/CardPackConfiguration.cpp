#include "game/meta/cards/packs/CardPackConfiguration.h"

namespace flumeway {

using namespace engine;

FIELDS(RarirySettings, cardPackRarity, cardRevealTransition, cardPlaceTransition, cardRaritySprite,
       packRevealRotationsCount, cardRevealSuspenseDuration, packRevealFX, packDisappearVFX, packSparklesFX,
       cardOpenRevealFX, cardRevealFX, cardRevealSuspenseFX, cardViewSparklesFX)
FIELDS(CardPackConfiguration, cardPackPlaceTransition, cardPlaceFastTransition, allPacksFirstCardSuspenseDuration,
       cardPackSettings)

const RarirySettings* CardPackConfiguration::GetCardPackSettings(CardRarity rarity) const {
    const auto found = std::ranges::find(cardPackSettings, rarity, &RarirySettings::cardPackRarity);
    return found == cardPackSettings.end() ? nullptr : &*found;
}

const RarirySettings& CardPackConfiguration::SettingsOf(CardRarity rarity) const {
    static constexpr RarirySettings Plain;
    const RarirySettings* const settings = GetCardPackSettings(rarity);
    return settings ? *settings : Plain;
}

}  // namespace flumeway
