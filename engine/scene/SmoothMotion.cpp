#include "engine/scene/SmoothMotion.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"

namespace engine {

FIELDS(SmoothMotion)

namespace {
Static<std::vector<SmoothMotion*>> all;
Static<bool> somebodyDraws;

Pose PlaceOf(const SceneObject& object) { return {object.LocalPosition(), object.LocalRotation()}; }
}  // namespace

void SmoothMotion::SetShown(bool value) { somebodyDraws = value; }

void SmoothMotion::OnEnable() {
    before = latest = PlaceOf(Owner());
    all->push_back(this);
}
void SmoothMotion::OnDisable() {
    if (std::exchange(isShown, false) && PlaceOf(Owner()) == shown)
        Owner().SetLocalPlace(latest.position, latest.rotation);
    std::erase(*all, this);
}

void SmoothMotion::Remember() {
    before = std::exchange(latest, PlaceOf(Owner()));
    if (Distance(before.position, latest.position) > LongestWay) before = latest;
}

void SmoothMotion::EndStep() {
    if (*somebodyDraws)
        for (SmoothMotion* const motion : *all) motion->Remember();
}

float SmoothMotion::ShownPart() {
    return *somebodyDraws ? Clamp01(float((Time::Now() - Time::PhysicsNow()) / double(Time::FixedStep()))) : 1;
}

void SmoothMotion::Show() {
    if (!*somebodyDraws) return;
    const float part = ShownPart();
    for (SmoothMotion* const motion : *all) {
        SceneObject& object = motion->Owner();
        if (motion->before == motion->latest || PlaceOf(object) != motion->latest)
            continue;  // moved since by something else
        motion->shown = {Lerp(motion->before.position, motion->latest.position, part),
                         Slerp(motion->before.rotation, motion->latest.rotation, part)};
        motion->isShown = true;
        object.SetLocalPlace(motion->shown.position, motion->shown.rotation);
    }
}

void SmoothMotion::Restore() {
    if (!*somebodyDraws) return;
    for (SmoothMotion* const motion : *all)
        if (std::exchange(motion->isShown, false) && PlaceOf(motion->Owner()) == motion->shown)
            motion->Owner().SetLocalPlace(motion->latest.position, motion->latest.rotation);
}

}  // namespace engine
