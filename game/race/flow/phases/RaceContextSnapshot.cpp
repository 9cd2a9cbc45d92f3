#include "game/race/flow/phases/RaceContextSnapshot.h"

#include "engine/core/Static.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int UNKNOWN_SLOT = -1;
const PlayerPrefsInt attemptSlot("RaceContext_AttemptSlot", UNKNOWN_SLOT, true);
const PlayerPrefsInt attemptCount("RaceContext_AttemptCount", 0, true);
Static<std::optional<RaceContextSnapshot>> last;

}  // namespace

const std::optional<RaceContextSnapshot>& RaceContextSnapshot::Last() { return *last; }

void RaceContextSnapshot::Capture() {
    last->reset();
    const std::optional<RaceInCups>& now = RaceInCups::Current();
    if (!now) return;
    const int levels = now->RacesOfCup(now->cupIndex);
    *last = RaceContextSnapshot{.raceSlot = now->raceNumber,
                                .cupNumber = now->cupNumber,
                                .raceInCup = Clamp(now->raceInCup, 1, Max(levels, 1)),
                                .levelsPerCup = levels,
                                .attemptInSlot = CountAttempt(now->raceNumber),
                                .seedSource = RaceManager::Instance()->currentSeedSource,
                                .seedSalt = RaceManager::CuratedSeedSalt()};
}

int RaceContextSnapshot::CountAttempt(int slot) {
    const int count = attemptSlot.Value() == slot ? attemptCount.Value() + 1 : 1;
    attemptSlot.SetValue(slot);
    attemptCount.SetValue(count);
    return count;
}

}  // namespace flumeway
