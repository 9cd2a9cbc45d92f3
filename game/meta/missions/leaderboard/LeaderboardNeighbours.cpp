#include "game/meta/missions/leaderboard/LeaderboardNeighbours.h"

#include "game/foundation/ListUtils.h"
#include "game/race/flow/profiles/CountriesDataStorage.h"
#include "game/sdk/core/Extensions.h"

namespace flumeway {

using namespace engine;

FIELDS(FakeNamesData, names)
FIELDS(ColorWithPercentages, color, percentage)
FIELDS(LeaderboardColorPicker, colors, defaultColor)
FIELDS(LeaderboardPlayerCountryController, _countryDataStorage)

void FakeNamesData::ReadNames(std::string_view text) {
    for (size_t from = 0; from <= text.size();) {
        const size_t end = std::min(text.find('\n', from), text.size());
        const std::string_view name = text.substr(from, end - from);
        if (std::ranges::find(names, name) == names.end()) names.emplace_back(name);
        from = end + 1;
    }
}
std::string FakeNamesData::GetRandomNames() const { return ExtensionMethodsList::GetRandomValue(names); }

Color LeaderboardColorPicker::Evaluate(float percentage) const {
    for (const ColorWithPercentages& band : colors)
        if (band.percentage >= percentage) return band.color;
    return defaultColor;
}

std::string LeaderboardPlayerCountryController::GetCountryCode() { return PrivacyUtils::GetLocale(); }
std::optional<CountryData> LeaderboardPlayerCountryController::CheckCountryData(std::string_view code) const {
    return _countryDataStorage->GetCountryData(code);
}
Ref<Sprite> LeaderboardPlayerCountryController::GetRandomFlag() const {
    return ExtensionMethodsList::GetRandomValue(_countryDataStorage->Countries).Flag;
}
void LeaderboardPlayerCountryController::SetFlag(Image& image) const {
    if (const Ref<Sprite> flag = GetFlag()) image.SetSprite(flag);
}

}  // namespace flumeway
