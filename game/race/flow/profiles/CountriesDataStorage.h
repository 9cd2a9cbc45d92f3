// The countries that racers come from.
#pragma once

#include "game/race/flow/profiles/PlayerProfile.h"

namespace flumeway {

class CountriesDataStorage : public engine::DataAsset {
    OBJECT_TYPE(CountriesDataStorage, engine::DataAsset)

public:
    engine::Ref<engine::Sprite> DefaultFlag;  // of who has no country
    std::vector<CountryData> Countries;

    std::optional<CountryData> GetCountryData(std::string_view code) const;  // in any case of letters
    std::optional<CountryData> GetRandomCountryData() const;                 // of those that bots come from
    const CountryData& GetCountryDataByIndex(int index) const { return Countries.at(size_t(index)); }
};

}  // namespace flumeway
