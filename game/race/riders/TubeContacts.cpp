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

void TubeContacts::Touch(const Tube& tube) {
    if (!Contains(touched, tube)) touched.push_back(tube);
}

void TubeContacts::Leave(const Tube& tube) {
    std::erase(touched, tube);
    std::erase(left, tube);
}

void TubeContacts::RemoveDestroyed() { std::erase(touched, nullptr); }

void TubeContacts::RecordTakeOff(const PathFollower* follower) {
    left.clear();
    for (const Tube& tube : touched)
        if (tube && tube->Owner().IsActiveInTree()) left.push_back(tube);
    leftSlide = follower ? follower->CurrentSpline() : nullptr;
    sweepStart.reset();
}

bool TubeContacts::IsLeft(const Tube& tube) const { return Contains(left, tube); }

bool TubeContacts::TouchesNewTube() const {
    return std::any_of(touched.begin(), touched.end(), [this](const Tube& tube) { return tube && !IsLeft(tube); });
}

void TubeContacts::ForgiveTouch(const Tube& tube, const PathFollower* follower) {
    if (!tube || !leftSlide || IsLeft(tube)) return;
    Tube next;
    const auto leadsTo = [&](const Tube& from, const Tube& to) {
        return follower && follower->TryGetSuccessorTube(from, 1, next) && next == to;
    };
    if (tube == leftSlide || leadsTo(leftSlide, tube) || leadsTo(tube, leftSlide)) left.push_back(tube);
}

}  // namespace flumeway
