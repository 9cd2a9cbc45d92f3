#include "game/race/braids/TrackBraids.h"

#include "engine/core/Log.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

void TrackBraids::ResolveIntertwinedRace() { NOT_BUILT_YET(); }
bool TrackBraids::PlanDownhillBraids() {
    NOT_BUILT_YET();
    return false;
}
void TrackBraids::NoteDownhillRaceForIntertwined() { NOT_BUILT_YET(); }
void TrackBraids::PlanBraidSection() { NOT_BUILT_YET(); }
void TrackBraids::PrewarmBraidPrefabs() { NOT_BUILT_YET(); }
bool TrackBraids::TryStepBraid() {
    NOT_BUILT_YET();
    return false;
}
void TrackBraids::ApplyDownhillJump(TubeSceneController&) { NOT_BUILT_YET(); }
void TrackBraids::TryBuildDownhillBraid() { NOT_BUILT_YET(); }
void TrackBraids::TryBuildIntertwinedSection() { NOT_BUILT_YET(); }
int TrackBraids::AuthoredTubeCount() const {
    NOT_BUILT_YET();
    return int(track.Tubes().size());
}
float TrackBraids::IntertwinedExtraLength() const {
    NOT_BUILT_YET();
    return 0;
}
void TrackBraids::FinishBraidTrack() { NOT_BUILT_YET(); }
void TrackBraids::FinishIntertwinedTrack() { NOT_BUILT_YET(); }
void TrackBraids::CompleteBraidSections() { NOT_BUILT_YET(); }
void TrackBraids::ReportDownhillBraids() { NOT_BUILT_YET(); }
void TrackBraids::DeleteBraidTubes() { NOT_BUILT_YET(); }
bool TrackBraids::IntertwinedRaceRequested() {
    NOT_BUILT_YET();
    return false;
}

uint32_t DownhillBraidRaces::Seed() {
    NOT_BUILT_YET();
    return 0;
}
bool DownhillBraidRaces::HasCurrent() {
    NOT_BUILT_YET();
    return false;
}
int DownhillBraidRaces::GenerationRaceNumber(int raceNumber) {
    NOT_BUILT_YET();
    return raceNumber;
}
bool DownhillBraidRaces::TryGetGenerationCupRace(int&, int&) {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
