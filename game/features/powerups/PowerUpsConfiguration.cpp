/*
 * Turns a power-up's definition, a translation and a number into the texts a player reads, and
 * lists the data fields of the configuration types. Description and UpgradeUnit use the
 * translation unless it is blank, and then fall back on the definition. Nothing is kept between
 * calls, and a missing definition leads to an empty text, the default unit or no space.
 */
#include "game/features/powerups/PowerUpsConfiguration.h"

#include "engine/core/FormatCulture.h"
#include "game/foundation/texts/PlainText.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpV2Data, IsInitiallyUnlocked, EffectAmountToAdd)
FIELDS(PowerUpDefinition, controllerPrefab, nameLocKey, fallbackName, descriptionLocKey, descriptionFallbackFormat,
       upgradeUnitLocKey, upgradeUnitFallback, spaceBeforeUnit, effectIsInteger, unlimitedInSlingshot)
FIELDS(PowerUpSettings, type, iconSprite, data, definition)
FIELDS(StaticPowerUpSettings, startPercentage, endPercentage, numSteps, numTailedCoins)
FIELDS(PowerUpsConfiguration, powerUpSettings, staticPowerUpSettings)

std::string PowerUpTextFormatter::Description(Definition definition, std::string_view translation, float effectValue) {
    if (!definition) return {};
    // Sums of levels are not exact, and nobody wants to read 3.3000002.
    const std::string value = definition->effectIsInteger ? std::to_string(int(effectValue))
                                                          : FormatFor(Culture::Current(), "{0:0.###}", effectValue);
    return PlainText::IsBlank(translation) ? Format(definition->descriptionFallbackFormat, value)
                                           : ReplacePlaceholder(std::string(translation), value);
}

std::string PowerUpTextFormatter::ReplacePlaceholder(std::string input, std::string_view replacement) {
    // The search goes on behind the inserted text, so a replacement that holds the placeholder
    // itself cannot loop forever. In "{[x]} s" with "3.5", the next search starts at 3.
    for (size_t at = 0; (at = input.find(EffectPlaceholder, at)) != std::string::npos; at += replacement.size())
        input.replace(at, EffectPlaceholder.size(), replacement);
    return input;
}

std::string PowerUpTextFormatter::UpgradeUnit(Definition definition, std::string_view translation) {
    // Without a key the unit is DefaultUnit, whatever upgradeUnitFallback says. That one counts
    // only where a key exists and its translation is blank.
    if (!definition || definition->upgradeUnitLocKey.empty()) return std::string(DefaultUnit);
    return PlainText::IsBlank(translation) ? definition->upgradeUnitFallback : std::string(translation);
}

std::string PowerUpTextFormatter::UpgradeToaster(Definition definition, float addedEffect, std::string_view unit) {
    return Format("+{0}{1}{2}", ToText(addedEffect), definition && definition->spaceBeforeUnit ? " " : "", unit);
}

}  // namespace flumeway
