/*
 * Predicts whether a rider who soon leaves the slide will come down on a slide again. The course
 * is sampled once, at construction, together with the flight parameters and the take-off speed.
 * HasLanding then walks the samples that lie within the rider's next seconds, and LandsFrom flies
 * a simulated arc from each rim and casts rays along it against the scene's colliders.
 */
#include "game/meta/cups/tutorials/JumpForesight.h"

#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyLaneBuilder.h"
#include "game/race/track/SceneManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

JumpForesight::JumpForesight() : course(SkyLaneBuilder::Build(0, SceneManager::Instance()->Tubes())) {
    const Ref<FlyingRouteRules> rules = Assets::Get<FlyingRouteRules>(FlyingRouteRules::ADDRESS);
    flight = FlightArcParamsFactory::CreateFromRuntime(*rules);
    takeOffSpeed = rules->jumpTubeLocalSpeed / rules->playerJumpZSpeedDivisor;
}

bool JumpForesight::HasLanding(const CharController& rider, float seconds) const {
    constexpr int NoTakeOff = ESkyTubeFlags::CLOSED | ESkyTubeFlags::CUT_TUBE | ESkyTubeFlags::RAMP_LIP;
    constexpr int Stride = 2;         // samples
    constexpr float RimAside = 4.5f;  // metres
    const float here = rider.pathFollower->FollowerDistancePassed, end = here + rider.CurrentSpeed() * seconds;
    const auto first = std::ranges::lower_bound(course.samples, here, {}, &SkyLaneSample::distance);
    const auto last = std::ranges::lower_bound(course.samples, end, {}, &SkyLaneSample::distance);
    // A stretch that reaches past the last sample counts as having no landing, and this keeps the
    // loop below, which includes last, inside the samples.
    if (last == course.samples.end()) return false;
    // Flags are tested at each sample, the costly flights at offsets 0, 2, 4 and so on from the
    // first. One forbidden flag, or one rim without a landing, rejects the whole stretch.
    for (auto edge = first; edge <= last; ++edge)
        if (edge->flags & NoTakeOff || ((edge - first) % Stride == 0 &&
                                        !(LandsFrom(*edge, RimAside, rider) && LandsFrom(*edge, -RimAside, rider))))
            return false;
    return true;
}

bool JumpForesight::LandsFrom(const SkyLaneSample& edge, float aside, const CharController& rider) const {
    constexpr float FirstLanding = 0.8f, LongestFlight = 5, Look = 0.1f;  // seconds
    const Vector2 ahead = edge.forward.XZ().Normalized();
    FlightArcSimulator glide(flight);
    // The offset is level and square to the direction of travel: heading along +z, an aside of 4.5
    // starts the flight 4.5 metres towards +x, and -4.5 starts it at the other rim.
    glide.Reset(edge.position + Vector3{ahead.y, 0, -ahead.x} * aside,
                {ahead.x * takeOffSpeed, rider.defaultJumpHeight, ahead.y * takeOffSpeed}, ESkyArcMode::NEUTRAL);
    for (float seconds = Look; seconds < LongestFlight; seconds += Look) {
        const Vector3 from = glide.position;
        while (glide.elapsedTime < seconds) glide.Step();
        const Vector3 way = glide.position - from;
        RaceHit hit;
        // The ray follows the straight line between two positions a tenth of a second apart, so
        // nothing between them is skipped. Hits in the early part of the flight do not count as a
        // landing.
        if (seconds > FirstLanding && RacePhysics::Raycast(from, way, hit, way.Length(), rider.SlideLayerMask()))
            return true;
    }
    return false;
}

}  // namespace flumeway
