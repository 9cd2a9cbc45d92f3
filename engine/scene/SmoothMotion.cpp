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
bool SmoothMotion::IsShown() { return *somebodyDraws; }

void SmoothMotion::OnEnable() {
    before = latest = PlaceOf(Owner());
    all->push_back(this);
}
void SmoothMotion::OnDisable() {
    PutBack();
    std::erase(*all, this);
}

// Who only turned it meanwhile doesn't mean to leave it where it was drawn, nor the other way round.
void SmoothMotion::PutBack() {
    if (!std::exchange(isShown, false)) return;
    const Pose now = PlaceOf(Owner());
    Owner().SetLocalPlace(now.position == shown.position ? latest.position : now.position,
                          now.rotation == shown.rotation ? latest.rotation : now.rotation);
    if (!hadMoved && now == shown) Owner().ClearMoved();
}

void SmoothMotion::Remember() {
    before = std::exchange(latest, PlaceOf(Owner()));
    if (Distance(before.position, latest.position) > LongestWay || Angle(before.rotation, latest.rotation) > WidestTurn)
        before = latest;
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
        const Pose place = PlaceOf(object);
        if (place != motion->latest) motion->before = motion->latest = place;  // put there since, it goes on from there
        if (motion->before == motion->latest && motion->aside == Vector3()) continue;
        motion->shown = {Lerp(motion->before.position, motion->latest.position, part) + motion->aside,
                         motion->lean * Slerp(motion->before.rotation, motion->latest.rotation, part)};
        motion->isShown = true;
        motion->hadMoved = object.HasMoved();
        object.SetLocalPlace(motion->shown.position, motion->shown.rotation);
    }
}

void SmoothMotion::Restore() {
    if (!*somebodyDraws) return;
    for (SmoothMotion* const motion : *all) motion->PutBack();
}

}  // namespace engine
