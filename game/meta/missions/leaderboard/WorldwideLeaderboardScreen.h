// The screen of the worldwide leaderboard, which the player climbs after a round that was won, and small companions
// of leaderboards.
#pragma once

#include "engine/interface/Image.h"
#include "game/foundation/SingletonMB.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class CountriesDataStorage;
class Leaderboard;
class LeaderboardLayout;

class WorldwideLeaderboardScreen : public UIScreen {
    COMPONENT_TYPE(WorldwideLeaderboardScreen, UIScreen)

public:
    engine::Ref<engine::SceneObject> topConfettiFxObject;
    engine::Ref<engine::SceneObject> rvButtonObject;  // may be none
    engine::Ref<Leaderboard> worldwideLeaderboard;
    engine::Ref<LeaderboardLayout> leaderboardLayout;

    void SetPlayerScore(int currentScore, int lastRaceScore);
    int PreviousScore() const { return previousScore; }
    int NewScore() const { return newScore; }
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void ShowLeaderboard(std::function<void()> callback);  // when the player leaves it

    // One video for each showing.
    bool HasWorldwideRvBeenConsumed() const { return _worldwideRvConsumed; }
    void ResetWorldwideRvSession();
    void MarkWorldwideRvConsumed();
    void SyncRvButtonVisibility();

protected:
    void OnStart() override;

private:
    void OnRankProgression(int rank) { newRanks = rank; }
    void OnRankUpdated();

    int previousScore = 0;
    int newScore = 0;
    int newRanks = 0;  // climbed so far
    bool _worldwideRvConsumed = false;
};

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
