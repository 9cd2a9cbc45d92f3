// Every card of the game. The order of its lists is the order of cards everywhere else.
#pragma once

#include "game/foundation/ExportableScripableObject.h"
#include "game/meta/cards/CardSettings.h"

namespace flumeway {

class CardConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(CardConfiguration, ExportableScripableObject)

public:
    using Items = std::vector<ItemCardSettings>;
    using CurrencyList = std::vector<CurrencyCardSettings>;

    // Packs pay no currency whose feature is off.
    struct RewardFeatureFilter {
        std::string _feature;  // the type of its record; empty: no rule
        CurrencyType _type = CurrencyType::None;

        void FilterRewards(CurrencyList& rewards) const;
        static const engine::FieldTable& Fields();
    };

    const Items& Characters() const { return _characters; }
    const Items& Floaties() const { return _floaties; }
    const Items& Gliders() const { return _gliders; }
    const CurrencyList& Currencies() const { return _filteredCurrencies; }  // empty before Init
    const CurrencyList& SlingshotCurrencies() const { return _slingshotCurrencies; }

    void Validate();  // numbers blank ids by their place, and gives each card the kind of its list
    void Init() { FilterCurrencies(); }
    void FilterCurrencies();
    const CardSettings* GetCardSettings(CardType type, std::string_view id) const;                // may be null
    const CurrencyCardSettings* GetCurrencySettings(CardRarity rarity, CurrencyType type) const;  // may be null
    static void AssignItemCardIdIfEmpty(CardSettings& settings, std::string id);
    void PrintRaritiesCount() const;  // into the log

protected:
    void OnLoaded() override { Validate(); }

private:
    std::vector<RewardFeatureFilter> _filters;
    Items _characters, _floaties, _gliders;
    CurrencyList _currencies, _slingshotCurrencies, _filteredCurrencies;
};

}  // namespace flumeway
