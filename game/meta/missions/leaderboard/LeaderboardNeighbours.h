// What leaderboards make up their players from: names, the colours of their rows, and flags.
#pragma once

#include "engine/interface/Image.h"
#include "game/foundation/SingletonMB.h"
#include "game/race/flow/profiles/PlayerProfile.h"

namespace flumeway {

class CountriesDataStorage;

class FakeNamesData : public engine::DataAsset {
    OBJECT_TYPE(FakeNamesData, engine::DataAsset)

public:
    std::vector<std::string> names;

    void ReadNames(std::string_view text);  // a line each; those that it has are left out
    std::string GetRandomNames() const;
};

struct ColorWithPercentages {
    engine::Color color;
    float percentage = 0;  // up to here
    static const engine::FieldTable& Fields();
};

class LeaderboardColorPicker : public engine::Component {
    COMPONENT_TYPE(LeaderboardColorPicker, engine::Component)

public:
    std::vector<ColorWithPercentages> colors;  // rising
    engine::Color defaultColor;

    engine::Color Evaluate(float percentage) const;
};

// The flag of the country that the device names.
class LeaderboardPlayerCountryController : public SingletonMB<LeaderboardPlayerCountryController> {
    COMPONENT_TYPE(LeaderboardPlayerCountryController, SingletonMB<LeaderboardPlayerCountryController>)

public:
    engine::Ref<CountriesDataStorage> _countryDataStorage;

    static std::string GetCountryCode();
    std::optional<CountryData> CheckCountryData(std::string_view code) const;
    engine::Ref<engine::Sprite> GetFlag() const { return _countryData ? _countryData->Flag : nullptr; }
    engine::Ref<engine::Sprite> GetRandomFlag() const;
    void SetFlag(engine::Image& image) const;  // unchanged where the country is not known

protected:
    void OnStart() override { _countryData = CheckCountryData(GetCountryCode()); }

private:
    std::optional<CountryData> _countryData;
};

}  // namespace flumeway
