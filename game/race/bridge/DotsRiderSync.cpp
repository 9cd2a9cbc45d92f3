/*
 * Keeps the list that ties each follower and character to a racer, and moves data across it before
 * and after the riders' step. PushInputs drops riders whose objects are gone, then reads the
 * steering; PullOutputs writes the poses to the followers, then places and steps the bots. Place
 * puts a rider on a tube outright. The hasPose mark says whether a pose was worked out yet, and
 * until then neither TryGetPose nor the bots are given one.
 */
#include "game/race/bridge/DotsRiderSync.h"

#include "engine/space/SplineFollower.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/simulation/Guarded.h"
#include "game/race/simulation/SlideRiderMath.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

void DotsRiderSync::Reset() {
    for (const Rider& rider : riders)
        if (rider.follower) rider.follower->DetachDots();
    riders.clear();
}

const DotsRiderSync::Rider* DotsRiderSync::Find(Ref<PathFollower> follower) const {
    const auto found =
        std::find_if(riders.begin(), riders.end(), [&](const Rider& rider) { return rider.follower == follower; });
    // A null argument is refused, as it could otherwise match a rider whose follower has been
    // destroyed.
    return follower && found != riders.end() ? &*found : nullptr;
}

Handle<Racer> DotsRiderSync::TryGetEntity(Ref<PathFollower> follower) const {
    const Rider* const rider = Find(follower);
    return rider ? rider->racer : Handle<Racer>{};
}

const SlideRiderPose* DotsRiderSync::TryGetPose(const RaceWorld& world, Ref<PathFollower> follower) const {
    const Rider* const rider = Find(follower);
    const Racer* const racer = rider && rider->hasPose ? world.racers.Find(rider->racer) : nullptr;
    // This points into the racer itself, so callers should copy the pose rather than keep the
    // pointer across steps.
    return racer ? &racer->Pose : nullptr;
}

Handle<Racer> DotsRiderSync::Register(RaceWorld& world, Ref<PathFollower> follower, Ref<CharController> character) {
    // Registering a follower again returns its first handle and changes nothing.
    if (const Rider* const known = Find(follower)) return known->racer;
    const Handle<Racer> racer = world.racers.Add({});
    ++world.structure;
    riders.push_back({follower, character, dynamic_cast<BotCharController*>(character.Get()), racer});
    follower->AttachDots();
    return racer;
}

void DotsRiderSync::ReadInputs(Rider& rider, SlideRider& inputs, bool readTransforms) const {
    inputs.Moving = rider.follower->splineFollower->follow;
    // The sign is dropped: followers at -12 and at 12 both report 12.
    inputs.Speed = Abs(rider.follower->splineFollower->followSpeed);
    rider.character->ReadDotsRiderInputs(inputs, readTransforms);
    // A bot's moved marks are cleared right after its angles were read, so that a mark found by
    // PushInputs later means that somebody else has turned it since.
    if (!readTransforms || !rider.bot) return;
    rider.anglesKnown = true;
    rider.bot->charControlGo->ClearMoved();
    rider.bot->charRigidContainer->ClearMoved();
}

void DotsRiderSync::RemoveDeadRiders(RaceWorld& world) {
    std::erase_if(riders, [&](const Rider& rider) {
        if (rider.follower && rider.character) return false;
        // The structure changes only if the racer was still there to be removed.
        if (world.racers.Remove(rider.racer)) ++world.structure;
        return true;
    });
}

void DotsRiderSync::PushInputs(RaceWorld& world) {
    RemoveDeadRiders(world);
    for (Rider& rider : riders) {
        Racer* const racer = world.racers.Find(rider.racer);
        const bool turnedByOthers = !rider.bot || !rider.anglesKnown || rider.bot->charControlGo->HasMoved() ||
                                    rider.bot->charRigidContainer->HasMoved();
        if (!racer) continue;
        Guarded("a rider's steering", [&] {  // who steers by what is no number keeps his last good course
            // ReadInputs fills a copy, so a bad value or an exception halfway leaves the racer's
            // stored steering whole.
            SlideRider next = racer->Rider;
            ReadInputs(rider, next, turnedByOthers);
            if (!next.IsSound()) throw std::domain_error("a rider steers by what is no number");
            racer->Rider = next;
        });
    }
}

void DotsRiderSync::PullOutputs(RaceWorld& world) {
    for (Rider& rider : riders) {
        const Racer* const racer = world.racers.Find(rider.racer);
        if (!racer || !racer->Rider.Tube || !rider.follower) continue;
        rider.hasPose = true;
        rider.follower->SetDotsPercent(racer->Pose.Percent);
        // A rider that stands still gets its percent, but its follower's object is left where it
        // is.
        if (racer->Rider.Moving)
            rider.follower->Owner().SetPlace(racer->Pose.FollowerPosition, racer->Pose.FollowerRotation);
    }
    MoveBots(world);
}

// All bots stand in their places before the first of them thinks about its own.
void DotsRiderSync::MoveBots(RaceWorld& world) {
    for (Rider& rider : riders) {
        BotCharController* const bot = rider.bot.Get();
        // Asked once and remembered, so the second loop steps the bots that were ticking before
        // any of them ran its code.
        rider.ticking = bot && bot->DotsMovementTicking();
        if (!rider.ticking || !rider.hasPose || !bot->DotsFollowsSpline()) continue;
        const SlideRiderPose& pose = world.racers.Find(rider.racer)->Pose;
        bot->charControlGo->SetPlace(pose.ControlPosition, pose.ControlRotation);
        if (bot->DotsAppliesVisualPose(pose)) {
            bot->charRigidContainer->SetPlace(pose.VisualPosition, pose.VisualRotation);
            bot->charRigidContainer->ClearMoved();
        }
        // These moves were our own. Marks left standing would make the next PushInputs read the
        // angles back as if somebody else had turned the bot.
        bot->charControlGo->ClearMoved();
    }
    for (size_t i = 0; i < riders.size(); ++i) {  // a bot's code may add and end riders
        // A copy, because adding a rider may move the vector's storage. Riders added meanwhile are
        // reached by the loop too, but they are not ticking yet and wait for the next step.
        const Rider rider = riders[i];
        if (!rider.ticking || !rider.bot) continue;
        Guarded("a bot's step", [&] {
            const Racer* const racer = rider.hasPose ? world.racers.Find(rider.racer) : nullptr;
            // The pose is copied as well, since the bot's code may add or remove racers while it
            // still reads it.
            if (racer) rider.bot->DotsFollowSplineAfterPose(SlideRiderPose(racer->Pose));
            else rider.bot->DotsFollowSplineUpdate();
            // The call before may have ended the bot, so it is checked again.
            if (rider.bot) rider.bot->DotsMovementStep();
        });
    }
}

void DotsRiderSync::Place(RaceWorld& world, Ref<PathFollower> follower, Handle<SlideTube> tubeHandle, double percent) {
    const SlideTube* const tube = world.tubes.Find(tubeHandle);
    for (Rider& rider : riders) {
        Racer* const racer = world.racers.Find(rider.racer);
        if (rider.follower != follower || !follower || !tube || !racer) continue;
        racer->Rider.Tube = tubeHandle;
        racer->Rider.Percent = percent;
        ReadInputs(rider, racer->Rider, true);
        // Working out the pose now, not at the next step, lets the follower's object and
        // TryGetPose show the new place at once.
        racer->Pose = SlideRiderMath::Step(racer->Rider, *tube, world.collisions, 0, 0);
        rider.hasPose = true;
        follower->Owner().SetPlace(racer->Pose.FollowerPosition, racer->Pose.FollowerRotation);
    }
}

}  // namespace flumeway
