/*
 * Prepares the cup's pinned races one after another in the running game and records each: the
 * slide's centre line, its tubes, the pool, the flights and the feet of the pillars. OfPinnedRaces
 * moves the game on to a race and runs the loop to let it get ready. CaptureRace then reads the
 * game's shared managers, so it sees whichever race stands prepared at that moment. AddFlights
 * comes last, as it plans with the seed already stored in the track and widens that track's reach.
 */
#include "tools/skyline/Capture.h"

#include "engine/scene/Loop.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/skyline/SkylineCityDirector.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SceneManagerSkyRouteLevelView.h"
#include "game/race/skyroutes/planning/SkyRoutePlanner.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TrackDressing.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float PointsApart = 2;             // metres
constexpr float DeathPlaneBelowPool = 4.3f;  // environments/parts/Finish

Vector3 ToCentimetres(Vector3 v) { return Vector3(Round(v.x * 100), Round(v.y * 100), Round(v.z * 100)) / 100; }

SkylinePolyline CentreLine(const SceneManager& level) {
    SkylinePolyline line;
    for (const Ref<TubeSceneController>& tube : level.Tubes()) {
        const SplineCurve& curve = tube->splineComputer->Curve();
        // A whole number of equal steps: a 45.4 m tube gets 23 of 1.97 m.
        const int count = RoundToInt(curve.Length() / PointsApart);
        // A tube's last point is the next one's first, so it is left out except on the finish
        // tube, where the line ends.
        for (int i = 0; i < count + int(tube == level.FinishTube()); ++i) {
            // A backward tube is sampled from its end, which keeps the line in the direction of
            // the ride: with 23 steps, from 23 down to 1.
            const int step = tube->followDirection == SplineDirection::Backward ? count - i : i;
            line.push_back(
                ToCentimetres(curve.Evaluate(curve.PercentAt(curve.Length() * float(step) / float(count))).position));
        }
    }
    return line;
}

void AddFlights(SceneManager& level, Capture& capture) {
    constexpr size_t StepsApart = 4;
    const FlyingRouteRules& rules = *FlyingRouteRules::Current();
    const SceneManagerSkyRouteLevelView view(level, rules);
    const SkyRoutePlanSettings settings{.minQuantity = 1, .maxQuantity = 1, .coinCap = 1000, .isReviewMode = true};
    const FlightArcParams arcParams = FlightArcParamsFactory::CreateFromRuntime(rules);
    SystemRouteRandom random(capture.track->_seed);
    const SkyRoutePlan plan = SkyRoutePlanner(view, random, rules, arcParams, settings, capture.track->_seed).Plan();
    for (const std::shared_ptr<SkyRoute>& route : plan.routes) {
        for (size_t i = 0; i < route->neutralArc.size(); i += StepsApart)
            capture.flights.push_back(route->neutralArc[i]);
        float& reach = capture.track->_measuredAirborneReach;
        // The longest flight counts, measured over the ground and rounded to a whole metre: from
        // (0, 50, 0) to (30, 10, 40) it is 50.
        reach = Max(reach, Round(Distance(route->launchPosition.XZ(), route->landingPosition.XZ())));
    }
}

Capture CaptureRace(int race) {
    SceneManager& level = *SceneManager::Instance();
    // The pool controller is dereferenced below, and an incomplete track would give a wrong line,
    // so either stops the bake.
    if (!SkylineCupRuntime::Race().IsPinned || !level.IsTrackComplete() || !GameManager::Instance()->poolController)
        throw std::runtime_error(Format("race {0} was not prepared on its pinned seed", race));
    SkylineTrackData& track = *new SkylineTrackData;
    track._raceInCup = race;
    track._seed = RaceManager::Instance()->CurrentLevelSeed;
    track._tubes = SkylineCityDirector::CurrentTubes(level);
    track._polyline = CentreLine(level);
    track._poolWaterPosition = GameManager::Instance()->poolController->PoolWater->Position();
    track._deathPlaneY = track._poolWaterPosition.y - DeathPlaneBelowPool;
    track._capturedWith = "tools/bake_skyline";
    Capture capture{.track = &track, .pillarFeet = level.GetComponent<TrackDressing>()->PillarFeet()};
    AddFlights(level, capture);
    return capture;
}

}  // namespace

std::vector<Capture> Capture::OfPinnedRaces() {
    constexpr float SecondsToPrepare = 5;
    std::vector<Capture> captures;
    for (int race = 1; race <= SkylinePinnedSeeds::RaceCount; ++race) {
        // The first race comes from the game's start; for the later ones the cup is moved on.
        // RaceNum is one less than the race, 2 for race 3. The loop has to run after the menu
        // opens, or the track would not be ready to capture.
        if (race > 1) {
            CupManager::Instance()->AddCurrentCupProgress();
            RaceSettings races = DataManager::GetRaceSettings();
            races.RaceNum = race - 1;
            DataManager::SetRaceSettings(races);
            GameManager::Instance()->OpenMenu();
        }
        Loop::RunFor(SecondsToPrepare);
        captures.push_back(CaptureRace(race));
    }
    return captures;
}

}  // namespace flumeway
