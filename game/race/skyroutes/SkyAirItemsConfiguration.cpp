/*
 * Checks the settings of air items and turns them into plans. FindFault goes from the
 * configuration down to items and effects, and returns the first fault as text, or an empty string
 * if there is none; each level puts its own place in front of the text from below. FindWarning
 * reports settings that are valid but have no effect. CreatePlan looks up the names again by
 * itself and returns no plan for an unknown one, so it doesn't depend on an earlier check.
 */
#include "game/race/skyroutes/SkyAirItemsConfiguration.h"

#include "game/race/flow/mechanics/LevelMechanics.h"

namespace flumeway {

using namespace engine;

FIELDS(SkyAirEffectSettings, kind, multiplier, duration)
FIELDS(SkyAirItemSettings, id, maxChancePerRoute, slot, slotMinFraction, slotMaxFraction, minLaunchDistance, scale,
       effects, forceFlag, affectsPlannedPath, hideOnTrigger, firstTimeAppearance)
FIELDS(SkyAirItemsConfiguration, racesToMaxChance, items)

// Comparisons are written so that what is no number fails them.

std::string SkyAirEffectSettings::FindFault() const {
    const std::optional<ESkyAirEffect> effect = EnumValue<ESkyAirEffect>(kind);
    if (!effect) return Format("has unknown kind '{0}'", kind);
    const bool isPositive = multiplier > 0 && duration > 0;
    // SPIN uses neither number, so it passes even with both at 0.
    return effect == ESkyAirEffect::SPIN || isPositive ? "" : "FLIGHT_SPEED needs a multiplier and a duration above 0";
}

std::string SkyAirItemSettings::FindFault() const {
    if (id.empty()) return "has an empty id";
    if (!(maxChancePerRoute >= 0 && maxChancePerRoute <= 1)) return Format("{0}: maxChancePerRoute must be 0 to 1", id);
    if (!EnumValue<ESkyAirSlot>(slot)) return Format("{0}: unknown slot '{1}'", id, slot);
    // Min <= max also covers the two bounds not tested: min can't exceed 1, nor max fall below 0.
    // So 0.2 to 0.6 passes and 0.6 to 0.2 fails.
    if (!(slotMinFraction >= 0 && slotMaxFraction <= 1 && slotMinFraction <= slotMaxFraction))
        return Format("{0}: slot range must stay in 0 to 1 with min <= max", id);
    if (!(minLaunchDistance >= 0)) return Format("{0}: minLaunchDistance must be 0 or more", id);
    if (!(scale > 0)) return Format("{0}: scale must be above 0", id);
    // An empty flag is valid and means the item is never forced.
    if (!forceFlag.empty() && !EnumValue<LevelMechanicType>(forceFlag))
        return Format("{0}: unknown forceFlag '{1}'", id, forceFlag);
    if (effects.empty()) return Format("{0}: has no effects", id);
    // For an item "ring" whose second effect has the kind "FOO", the text is "ring: effects[1] has
    // unknown kind 'FOO'", and the configuration adds "items[0] " if the item is its first.
    for (size_t i = 0; i < effects.size(); ++i)
        if (const std::string fault = effects[i].FindFault(); !fault.empty())
            return Format("{0}: effects[{1}] {2}", id, i, fault);
    return {};
}

bool SkyAirItemSettings::HasIgnoredSlotFractions() const {
    // The full range of 0 to 1 counts as not set, so it raises no warning.
    return slot == EnumName(ESkyAirSlot::FIRST) && (slotMinFraction > 0 || slotMaxFraction < 1);
}

std::optional<SkyAirItemPlan> SkyAirItemSettings::CreatePlan(int itemIndex, LevelMechanicType activeMechanics) const {
    using enum LevelMechanicType;
    const std::optional<ESkyAirSlot> planSlot = EnumValue<ESkyAirSlot>(slot);
    // Keeps two cases apart: an empty flag gives None and goes on, an unknown one gives no value
    // and ends in no plan.
    const std::optional<LevelMechanicType> flag = forceFlag.empty() ? None : EnumValue<LevelMechanicType>(forceFlag);
    if (!planSlot || !flag) return {};
    // isForced needs all bits of the flag among the active mechanics: with two bits and only one
    // of them active it is false. None is ruled out first, since a flag without bits would match
    // any mechanics.
    SkyAirItemPlan plan{.itemIndex = itemIndex,
                        .id = id,
                        .maxChancePerRoute = maxChancePerRoute,
                        .slot = *planSlot,
                        .slotMinFraction = slotMinFraction,
                        .slotMaxFraction = slotMaxFraction,
                        .minLaunchDistance = minLaunchDistance,
                        .scale = scale,
                        .effects = {},
                        .isForced = *flag != None && (*flag & activeMechanics) == *flag,
                        .affectsPlannedPath = affectsPlannedPath,
                        .hideOnTrigger = hideOnTrigger,
                        .firstTimeAppearance = firstTimeAppearance};
    for (const SkyAirEffectSettings& effect : effects) {
        const std::optional<ESkyAirEffect> kind = EnumValue<ESkyAirEffect>(effect.kind);
        // One unknown effect drops the whole plan, so no item appears with part of its effects.
        if (!kind) return {};
        plan.effects.push_back({*kind, effect.multiplier, effect.duration});
    }
    return plan;
}

std::string SkyAirItemsConfiguration::FindFault() const {
    if (racesToMaxChance < 1) return "racesToMaxChance must be above 0";
    if (items.empty()) return "items is empty";
    for (size_t i = 0; i < items.size(); ++i) {
        if (const std::string fault = items[i].FindFault(); !fault.empty()) return Format("items[{0}] {1}", i, fault);
        // Looks only at earlier items, so the later one is blamed: the ids a, b, a give "items[2]
        // repeats the id a".
        for (size_t earlier = 0; earlier < i; ++earlier)
            if (items[earlier].id == items[i].id) return Format("items[{0}] repeats the id {1}", i, items[i].id);
    }
    return {};
}

std::string SkyAirItemsConfiguration::FindWarning() const {
    // Stops at the first such item; others show up only once that one is changed.
    for (const SkyAirItemSettings& item : items)
        if (item.HasIgnoredSlotFractions())
            return Format(
                "{0}: slot is FIRST, so slotMinFraction {1:F2} and slotMaxFraction {2:F2} are ignored and the item "
                "always takes the first coin past minLaunchDistance. Set slot to MIDDLE to use them.",
                item.id, item.slotMinFraction, item.slotMaxFraction);
    return {};
}

float SkyAirItemsConfiguration::GetProgress(int raceNumber) const {
    // With racesToMaxChance at 10, race 3 gives 0.3 and race 15 is held at 1. A setting below 1
    // gives 0 instead of a division by zero.
    return racesToMaxChance < 1 ? 0 : Clamp01(float(raceNumber) / float(racesToMaxChance));
}

}  // namespace flumeway
