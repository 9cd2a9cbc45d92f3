#include "game/race/flow/profiles/CountriesDataStorage.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/foundation/texts/PlainText.h"

#include <algorithm>
#include <cctype>

namespace flumeway {

using namespace engine;

FIELDS(CountriesDataStorage, DefaultFlag, Countries)

std::optional<CountryData> CountriesDataStorage::GetCountryData(std::string_view code) const {
    for (const CountryData& country : Countries)
        if (!code.empty() && PlainText::EqualsIgnoringCase(country.Code, code)) return country;
    Log::Warning("Failed to find Country Data with code: {0}", code);
    return std::nullopt;
}

std::optional<CountryData> CountriesDataStorage::GetRandomCountryData() const {
    const int count = int(std::ranges::count(Countries, true, &CountryData::Randomizable));
    if (count == 0) {
        Log::Warning("Countries Data Storage is empty or there are no randomizable countries!");
        return std::nullopt;
    }
    int left = Random::Range(0, count);
    for (const CountryData& country : Countries)
        if (country.Randomizable && left-- == 0) return GetCountryData(country.Code);
    return std::nullopt;
}

}  // namespace flumeway
