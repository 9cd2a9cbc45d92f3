// A catalogue from remote configuration is used whole, or not at all.
#pragma once

#include "game/features/powertiers/cards/PowerCardCatalogData.h"

namespace flumeway {

class PowerCardCatalog;

struct PowerCardCatalogValidator {
    static constexpr int CardsPerLevel = 2;
    static constexpr float MaxHeadStartCap = 3;  // a whole gauge
    static constexpr int MinOffersPerRepeatableEffect = 2;

    static std::vector<std::string> Validate(const PowerCardCatalogData* catalog);  // empty when it is sound
};

struct PowerCardPresentationValidator {
    static std::vector<std::string> Validate(const PowerCardCatalog* catalog);
};

struct PowerCardCatalogSource {
    // `error` says why an override was refused; else it is empty.
    static PowerCardCatalogData Resolve(std::string_view overrideJson, const PowerCardCatalogData& shipped,
                                        std::string& error);
};

}  // namespace flumeway
