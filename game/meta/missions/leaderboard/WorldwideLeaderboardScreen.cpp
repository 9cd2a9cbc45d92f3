#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"

#include "game/foundation/ListUtils.h"
#include "game/meta/missions/leaderboard/Leaderboard.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/profiles/CountriesDataStorage.h"
#include "game/sdk/core/Extensions.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(WorldwideLeaderboardScreen, topConfettiFxObject, rvButtonObject, worldwideLeaderboard, leaderboardLayout)
FIELDS(FakeNamesData, names)
FIELDS(ColorWithPercentages, color, percentage)
FIELDS(LeaderboardColorPicker, colors, defaultColor)
FIELDS(LeaderboardPlayerCountryController, _countryDataStorage)

void WorldwideLeaderboardScreen::OnStart() {
    UIScreen::OnStart();
    leaderboardLayout->rankProgressionProcessed.Add(this, &WorldwideLeaderboardScreen::OnRankProgression);
    leaderboardLayout->rankUpdated.Add(this, &WorldwideLeaderboardScreen::OnRankUpdated);
}

void WorldwideLeaderboardScreen::SetPlayerScore(int currentScore, int lastRaceScore) {
    previousScore = currentScore - lastRaceScore;
    newScore = currentScore;
}

void WorldwideLeaderboardScreen::Open(bool, TransitionParams transitionParams) {
    UIScreen::Open(true, std::move(transitionParams));
    EventBus::OnWorldWideLeaderboardShow.Raise();
    topConfettiFxObject->SetActive(true);
}

void WorldwideLeaderboardScreen::ShowLeaderboard(std::function<void()> callback) {
    ResetWorldwideRvSession();
    worldwideLeaderboard->Show(previousScore, newScore, std::move(callback));
}

void WorldwideLeaderboardScreen::ResetWorldwideRvSession() {
    _worldwideRvConsumed = false;
    SyncRvButtonVisibility();
}
void WorldwideLeaderboardScreen::MarkWorldwideRvConsumed() {
    _worldwideRvConsumed = true;
    SyncRvButtonVisibility();
}
void WorldwideLeaderboardScreen::SyncRvButtonVisibility() { ShowPart(rvButtonObject, !_worldwideRvConsumed); }

// So near the top a video would not be worth it.
void WorldwideLeaderboardScreen::OnRankUpdated() {
    constexpr int TooFewRanks = 6;
    if (leaderboardLayout->RankLogic().GetPlayerRank() - newRanks > TooFewRanks) return;
    ShowPart(rvButtonObject, false);
    newRanks = 0;
}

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
