#include "game/race/riders/TubeContacts.h"

#include "game/race/riders/PathFollower.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

namespace {

bool Contains(const std::vector<TubeContacts::Tube>& tubes, const TubeContacts::Tube& tube) {
    return std::find(tubes.begin(), tubes.end(), tube) != tubes.end();
}

}  // namespace

bool TubeContacts::IsCharacterOnTube(TubeType type) const {
    return std::ranges::any_of(touched, [type](const Tube& tube) { return tube && tube->GetTubeType() == type; });
}

TubeType TubeContacts::GetCurrentTubeType(const Tube& followed) const {
    if (followed && Contains(touched, followed)) return followed->RideTubeType();
    return Last() ? Last()->RideTubeType() : TubeType::Normal;
}

void TubeContacts::Touch(const Tube& tube) {
    if (!Contains(touched, tube)) touched.push_back(tube);
}

void TubeContacts::Leave(const Tube& tube) {
    std::erase(touched, tube);
    std::erase(_takeOffTubes, tube);
}

void TubeContacts::CleanupMissingTubes() { std::erase(touched, nullptr); }

void TubeContacts::RecordTakeOffTubes(const PathFollower* follower) {
    _takeOffTubes.clear();
    for (const Tube& tube : touched)
        if (tube && tube->Owner().IsActiveInTree()) _takeOffTubes.push_back(tube);
    _takeOffSlide = follower ? follower->CurrentSpline() : nullptr;
    _missedLandingSweepStart.reset();
}

bool TubeContacts::IsLeft(const Tube& tube) const { return Contains(_takeOffTubes, tube); }

bool TubeContacts::IsTouchingTubeSinceTakeOff() const {
    return std::any_of(touched.begin(), touched.end(), [this](const Tube& tube) { return tube && !IsLeft(tube); });
}

bool TubeContacts::IsTakeOffSlide(const Tube& tube, const PathFollower* follower) const {
    if (!tube || !_takeOffSlide) return false;
    Tube next;
    const auto leadsTo = [&](const Tube& from, const Tube& to) {
        return follower && follower->TryGetSuccessorTube(from, 1, next) && next == to;
    };
    return tube == _takeOffSlide || leadsTo(_takeOffSlide, tube) || leadsTo(tube, _takeOffSlide);
}

void TubeContacts::ForgiveTouch(const Tube& tube, const PathFollower* follower) {
    if (!IsLeft(tube) && IsTakeOffSlide(tube, follower)) _takeOffTubes.push_back(tube);
}

}  // namespace flumeway
