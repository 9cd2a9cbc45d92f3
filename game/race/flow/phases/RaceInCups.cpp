#include "game/race/flow/phases/RaceInCups.h"

#include "engine/core/Static.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

namespace {

Static<std::optional<RaceInCups>> current;

}  // namespace

int RaceInCups::RacesOfCup(int index) const { return racesOfCups.at(size_t(index) % racesOfCups.size()); }

const std::optional<RaceInCups>& RaceInCups::Current() { return *current; }
const std::optional<RaceInCups>& RaceInCups::Played() {
    static const std::optional<RaceInCups> none;
    return LevelManager::IsNormalMode() ? *current : none;
}
int RaceInCups::RaceNumberOrLevel() { return Played() ? Played()->raceNumber : FeatureManager::CurrentLevel(); }
void RaceInCups::Set(RaceInCups race) { current = std::move(race); }

}  // namespace flumeway
