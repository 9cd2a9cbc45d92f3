/*
 * Checks a catalogue against the rules for levels, cards, prices, offers and caps, and decides
 * whether a JSON override replaces the shipped catalogue. Resolve looks for null entries in the
 * parsed text, reads it strictly, and validates the result; an error at one of these steps gives
 * back the shipped catalogue with a reason. Validation gathers its findings instead of stopping at
 * the first. Presentations have a check of their own, which goes by effect.
 */
#include "game/features/powertiers/cards/PowerCardCatalogValidator.h"

#include "engine/core/Format.h"
#include "engine/data/Json.h"
#include "game/features/powertiers/PowerTierUnlocks.h"
#include "game/features/powertiers/cards/PowerCardCatalog.h"
#include "game/features/powertiers/cards/PowerCardRecipes.h"
#include "game/foundation/records/PowerLevelPricing.h"
#include "game/foundation/texts/PlainText.h"

#include <cmath>

namespace flumeway {

using namespace engine;

namespace {

template <class E>
std::string NameOrNumber(E value) {
    // Values without a name can reach the messages, and then show as their number.
    const std::string_view name = EnumName(value);
    return name.empty() ? std::to_string(int(value)) : std::string(name);
}

// The constructor runs the whole check and leaves the findings in `errors`. One object serves one
// catalogue, because ids and offers are gathered across its levels.
class CatalogCheck {
public:
    std::vector<std::string> errors;

    explicit CatalogCheck(const PowerCardCatalogData& catalog) {
        if (catalog.LevelCount() != PowerLevelPricing::LevelCount)
            Add("catalogue: {0} levels, expected {1}", catalog.LevelCount(), PowerLevelPricing::LevelCount);
        int number = 0;
        // `number` is the place in the list, not what the level says of itself: a level numbered 7
        // in fifth place is reported as "level 5", numbered 7.
        for (const PowerCardLevel& level : catalog.levels) ValidateLevel(level, ++number);
        // Comes after the levels, because the offers of an effect are complete only when every
        // level has been counted.
        for (int effect = 0; effect < PowerCardEffects::Count; ++effect) {
            ValidateOffers(PowerCardEffect(effect));
            ValidateCap(catalog, PowerCardEffect(effect));
        }
    }

private:
    using Rules = PowerCardCatalogValidator;

    template <class... Args>
    void Add(std::string_view pattern, const Args&... args) {
        errors.push_back(Format(pattern, args...));
    }

    void ValidateLevel(const PowerCardLevel& level, int number) {
        const std::string name = Format("level {0}", number);
        if (const int first = PowerCardRecipes::GetFirstLevel(level.theme); number < first)
            Add("{0}: {1} cards before level {2}, where their tier unlocks", name, NameOrNumber(level.theme), first);
        if (level.level != number)
            Add("{0}: numbered {1}, levels must be 1-{2} in order", name, level.level, PowerLevelPricing::LevelCount);
        // Ends the check of this level. Its cards are then not counted as offers either, so one
        // wrong level can also bring errors about effects.
        if (level.cards.size() != Rules::CardsPerLevel)
            return Add("{0}: {1} cards, expected {2}", name, level.cards.size(), Rules::CardsPerLevel);
        for (size_t i = 0; i < level.cards.size(); ++i) {
            const PowerCard& card = level.cards[i];
            const std::string cardName = name + " card " + card.id;
            const bool isBinary = PowerCardEffects::IsBinary(card.effect);
            // Level 1 has no such slot even when both its cards cost coins, since IsCoinsOnlyLevel
            // leaves it out.
            const bool isReuseSlot = i > 0 && PowerCardReuse::IsCoinsOnlyLevel(level);
            if (card.id.empty()) Add("{0}: a card has no id", name);
            ValidateCard(level, i, cardName);
            ValidatePrice(card, i, cardName);
            if (isReuseSlot && isBinary)
                Add("{0}: yes/no effect second on a coins-only level, where a reused card takes its slot", cardName);
            // Cards on tier unlock levels count for no offer, since the unlock card may stand
            // there alone. Repeatable effects are allowed on them, but must reach their minimum
            // elsewhere.
            if (PowerCardRecipes::IsTierUnlockLevel(number)) {
                if (isBinary)
                    Add("{0}: yes/no effect on a tier unlock level, where the unlock card is offered alone", cardName);
            } else if (!isReuseSlot && PowerCardEffects::IsDefined(card.effect)) {
                // The test for a defined effect also keeps the index inside the array.
                ++offers[size_t(card.effect)];
            }
        }
    }

    void ValidateCard(const PowerCardLevel& level, size_t index, const std::string& name) {
        const PowerCard& card = level.cards[index];
        // Ids must be unique in the whole catalogue, not just in a level: FindCard stops at the
        // first level that has the id, so a later card with the same id could not be found.
        if (!card.id.empty() && !ids.insert(card.id).second) Add("{0}: id used twice", name);
        if (PowerCardReuse::IsReusedId(card.id)) Add("{0}: ids ending in _reused are kept for reused cards", name);
        if (PowerTierUnlockCards::IsUnlockId(card.id)) Add("{0}: tier unlock ids are kept for the unlock cards", name);
        // Stops here, because the checks below need the effect's name and theme.
        if (!PowerCardEffects::IsDefined(card.effect)) return Add("{0}: unknown effect {1}", name, int(card.effect));
        const std::string_view effect = EnumName(card.effect);
        if (index > 0 && level.cards[0].effect == card.effect)
            Add("{0}: effect {1} offered twice in the level", name, effect);
        if (const PowerCardTheme theme = PowerCardEffects::GetTheme(card.effect); theme != level.theme)
            Add("{0}: effect {1} is {2}, the level is {3}", name, effect, EnumName(theme), NameOrNumber(level.theme));
        // Written as a negation so that NaN, which fails every comparison, is refused as well.
        // Infinity is above 0 and needs its own test.
        if (!(card.value > 0) || std::isinf(card.value)) Add("{0}: value {1}, must be above 0", name, card.value);
        if (PowerCardEffects::IsBinary(card.effect) && card.value != 1)
            Add("{0}: yes/no effect with value {1}, must be 1", name, card.value);
    }

    void ValidatePrice(const PowerCard& card, size_t index, const std::string& name) {
        // Without a known currency the rules below cannot be applied, while an unknown rarity is
        // only noted.
        if (EnumName(card.currency).empty()) return Add("{0}: unknown currency {1}", name, int(card.currency));
        if (EnumName(card.rarity).empty()) Add("{0}: unknown rarity {1}", name, int(card.rarity));
        if (card.currency != PowerCardCurrency::Coins) {
            if (index == 0) Add("{0}: first card for {1}, it must cost coins", name, EnumName(card.currency));
        } else if (card.rarity >= PowerCardRarity::Epic) {
            // An unknown rarity numbered above Epic also lands here, after its own error, so its
            // name may be missing.
            Add("{0}: {1} for coins, Epic and Legendary cost RVs or gems", name, NameOrNumber(card.rarity));
        }
    }

    void ValidateOffers(PowerCardEffect effect) {
        // Holds only what ValidateLevel counted, so a yes/no effect placed in a reuse slot or on a
        // tier unlock level shows up here as offered 0 times.
        const int count = offers[size_t(effect)];
        if (PowerCardEffects::IsBinary(effect)) {
            if (count != 1)
                Add("effect {0}: offered {1} times, a yes/no effect is offered once", EnumName(effect), count);
        } else if (count < Rules::MinOffersPerRepeatableEffect) {
            Add("effect {0}: offered {1} times, at least {2}", EnumName(effect), count,
                Rules::MinOffersPerRepeatableEffect);
        }
    }

    void ValidateCap(const PowerCardCatalogData& catalog, PowerCardEffect effect) {
        // These two effects give charge without play, so their cap is held below a whole gauge:
        // 2.9 passes and 3 is refused.
        const bool chargesGauge = effect == PowerCardEffect::SharkAfterglow || effect == PowerCardEffect::StartCharge;
        float cap = 0;
        if (!catalog.TryGetCap(effect, cap)) Add("effect {0}: no cap", EnumName(effect));
        else if (!(cap > 0)) Add("effect {0}: cap {1}, must be above 0", EnumName(effect), cap);
        else if (chargesGauge && cap >= Rules::MaxHeadStartCap)
            Add("effect {0}: cap {1}, must stay below {2} or the Shark fires by itself", EnumName(effect), cap,
                Rules::MaxHeadStartCap);
    }

    std::array<int, PowerCardEffects::Count> offers{};  // that a player can really meet
    std::set<std::string> ids;
};

// A catalogue cannot hold such gaps, so they are looked for in its text.
std::vector<std::string> FindMissingEntries(const Json& catalog) {
    std::vector<std::string> errors;
    int number = 0;
    for (const Json& level : catalog["levels"].Elements()) {
        const std::string name = Format("level {0}", ++number);
        if (level.IsNull()) errors.push_back(Format("level {0}: missing", number));
        int place = 0;
        // Both counters advance on null entries too, so the places match the text: a null second
        // card in the fourth level reads "level 4: card 2 missing".
        for (const Json& card : level["cards"].Elements())
            if (++place; card.IsNull()) errors.push_back(Format("{0}: card {1} missing", name, place));
    }
    return errors;
}

// Unknown keys are passed over; a value of the wrong kind rejects the text.
class StrictCatalogReading final : public ReadContext {
public:
    void Problem(const Json& place, std::string_view what) override {
        // Goes by how the message begins, so this depends on the reader's wording. The exception
        // ends the reading and is caught in Resolve.
        if (!what.starts_with("unknown")) throw JsonError(std::string(what), place.Line(), 0);
    }
    Object* FindObject(const Json&, std::string_view, const Type*) override { return nullptr; }
};

}  // namespace

std::vector<std::string> PowerCardCatalogValidator::Validate(const PowerCardCatalogData* catalog) {
    // Resolve passes null when "levels" is not an array, which gives this one message instead of a
    // list of errors about counts, offers and caps.
    if (!catalog) return {"catalogue: no levels"};
    return CatalogCheck(*catalog).errors;
}

std::vector<std::string> PowerCardPresentationValidator::Validate(const PowerCardCatalog* catalog) {
    if (!catalog) return {"presentation: no catalogue"};
    std::vector<std::string> errors;
    // PresentedCount goes beyond Count: it takes in effects that have texts but no worth in the
    // recipes.
    for (int effect = 0; effect < PowerCardEffects::PresentedCount; ++effect) {
        const auto add = [&](std::string_view pattern) {
            errors.push_back(Format(pattern, EnumName(PowerCardEffect(effect))));
        };
        const PowerCardPresentation* const shown = catalog->GetPresentation(PowerCardEffect(effect));
        if (!shown) {
            add("effect {0}: no presentation");
            continue;
        }
        // Can fail after OnLoaded too: an entry that brings its own title key is not filled in
        // there.
        if (shown->titleFallback.empty()) add("effect {0}: no title");
        if (shown->descriptionFallbackFormat.empty()) add("effect {0}: no effect text");
        if (shown->titleLocKey.empty() || shown->descriptionLocKey.empty()) add("effect {0}: missing loc key");
        if (!shown->icon) add("effect {0}: no icon");
    }
    return errors;
}

PowerCardCatalogData PowerCardCatalogSource::Resolve(std::string_view overrideJson, const PowerCardCatalogData& shipped,
                                                     std::string& error) {
    error.clear();
    // Blank text means that there is no override, and so is no error.
    if (PlainText::IsBlank(overrideJson)) return shipped;
    // Starts empty and is not merged with the shipped catalogue. An override has to bring its caps
    // as well as its levels, or ValidateCap reports each effect without one.
    PowerCardCatalogData parsed;
    std::vector<std::string> errors;
    try {
        const Json json = Json::Parse(overrideJson);
        errors = FindMissingEntries(json);
        if (errors.empty()) {
            StrictCatalogReading reading;
            ReadFields(PowerCardCatalogData::Fields(), &parsed, json, reading);
            errors = PowerCardCatalogValidator::Validate(json["levels"].IsArray() ? &parsed : nullptr);
        }
    } catch (const JsonError& rejection) {
        // Reading may have stopped halfway, so `parsed` can be partly filled here and is dropped.
        error = std::string("CardCatalogJson does not parse: ") + rejection.what();
        return shipped;
    }
    if (errors.empty()) return parsed;
    // Only the first finding is quoted, with the total beside it, as in "level 4: missing (3
    // errors)".
    error = Format("CardCatalogJson ignored: {0} ({1} errors)", errors.front(), errors.size());
    return shipped;
}

}  // namespace flumeway
