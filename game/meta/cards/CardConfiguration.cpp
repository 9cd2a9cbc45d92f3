/*
 * Prepares the card catalogue and searches it. Validate completes ids and kinds when the asset
 * loads; FilterCurrencies then copies the currencies into a second list without those whose
 * feature is off. Lookups of currencies read that second list, so they find nothing until it is
 * built. The pointers they return lead into the lists, and filtering again makes the ones to
 * currencies stale.
 */
#include "game/meta/cards/CardConfiguration.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/texts/PlainText.h"

namespace flumeway {

using namespace engine;

FIELDS(CardConfiguration::RewardFeatureFilter, _feature, _type)
FIELDS(CardConfiguration, _filters, _characters, _floaties, _gliders, _currencies, _slingshotCurrencies)

void CardConfiguration::RewardFeatureFilter::FilterRewards(CurrencyList& rewards) const {
    // A rule without a feature, or whose feature has no record, removes nothing; the second case
    // is logged.
    if (_feature.empty()) return;
    const FeatureConfig* const record = FeatureManager::Configuration().GetConfigOfType(_feature);
    if (!record) return Log::Error("Didnt find config of type {0}", _feature);
    if (record->GetIsEnabledValue()) return;
    // Matches by type alone, so the currency goes in all its rarities.
    std::erase_if(rewards, [this](const CurrencyCardSettings& card) { return card.GetCurrencyType() == _type; });
}

void CardConfiguration::AssignItemCardIdIfEmpty(CardSettings& settings, std::string id) {
    if (PlainText::IsBlank(settings._id)) settings._id = std::move(id);
}

void CardConfiguration::Validate() {
    const auto validate = [](auto& cards, std::string_view pattern, CardType type) {
        for (size_t i = 0; i < cards.size(); ++i) {
            // Numbers start at 1: a blank id at index 2 of the characters becomes "character_3".
            // Moving a card whose id is blank in the asset gives it another id, and with it other
            // stored progress.
            AssignItemCardIdIfEmpty(cards[i], Format(pattern, i + 1));
            cards[i]._type = type;
        }
    };
    validate(_characters, "character_{0}", CardType::Character);
    validate(_floaties, "floatie_{0}", CardType::Floatie);
    validate(_gliders, "glider_{0}", CardType::Glider);
    validate(_currencies, "currency_{0}", CardType::Currency);
    validate(_slingshotCurrencies, "slingshot_currency_{0}", CardType::Currency);
}

void CardConfiguration::FilterCurrencies() {
    // Starts from the full list, so a currency comes back once its feature is on again.
    _filteredCurrencies = _currencies;
    for (const RewardFeatureFilter& filter : _filters) filter.FilterRewards(_filteredCurrencies);
}

const CardSettings* CardConfiguration::GetCardSettings(CardType type, std::string_view id) const {
    const auto find = [id](const auto& cards) -> const CardSettings* {
        const auto found = std::ranges::find(cards, id, &CardSettings::_id);
        return found == cards.end() ? nullptr : &*found;
    };
    switch (type) {
        case CardType::Character: return find(_characters);
        case CardType::Floatie: return find(_floaties);
        case CardType::Glider: return find(_gliders);
        // Slingshot currencies have this type too but are not searched here.
        case CardType::Currency: return find(_filteredCurrencies);
        default: return nullptr;
    }
}

const CurrencyCardSettings* CardConfiguration::GetCurrencySettings(CardRarity rarity, CurrencyType type) const {
    for (const CurrencyCardSettings& card : _filteredCurrencies)
        if (card.Rarity() == rarity && card.GetCurrencyType() == type) return &card;
    return nullptr;
}

void CardConfiguration::PrintRaritiesCount() const {
    std::string text;
    const auto count = [&](std::string_view heading, const auto& cards) {
        text += Format("{0}\n", heading);
        // A rarity is printed at the first card that has it, so each appears once, in order of
        // first appearance.
        for (auto card = cards.begin(); card != cards.end(); ++card)
            if (std::ranges::find(cards, card->Rarity(), &CardSettings::_rarity) == card)
                text += Format("{0}: {1}\n", EnumName(card->Rarity()),
                               std::ranges::count(cards, card->Rarity(), &CardSettings::_rarity));
    };
    count("Characters:", _characters);
    count("Floaties:", _floaties);
    count("Gliders:", _gliders);
    // This is the unfiltered list, so currencies whose feature is off are counted too.
    count("Currencies:", _currencies);
    Log::Info("{0}", text);
}

}  // namespace flumeway
