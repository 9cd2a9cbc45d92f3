#include "game/race/rivals/RubberBandingManager.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/motion/WaitForSecondsCache.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RubberBandingManager, maxRaceDifferenceSpeed)

namespace {

const std::vector<Ref<CharController>>& Ranking() { return RaceManager::Instance()->RacingCharacters(); }
bool IsBandFair() { return FeatureManager::IsOn(&FeatureConfiguration::FairRubberbanding); }
ClockWait FairPause() { return WaitForSecondsCache::GetRandom(1, 3); }

}  // namespace

void RubberBandingManager::StartRace() {
    StopRace();
    StartRoutine(UpdateRubberBanding());
}

float RubberBandingManager::SafeProgress(const Ref<PathFollower>& follower) {
    const float length = follower ? follower->SequenceTotalLength() : 0;
    return length > 0.01f ? follower->FollowerDistancePassed / length : 0;
}

float RubberBandingManager::CalculatePlayerLeaderDistance() {
    return Abs(SafeProgress(Ranking().front()->pathFollower) - SafeProgress(PlayerController::Rider()->pathFollower));
}

void RubberBandingManager::CalculatePlayerBotsDistances(std::vector<float>& distances) {
    distances.clear();
    const float players = PlayerController::Rider()->pathFollower->FollowerDistancePassed;
    for (const Ref<CharController>& racer : Ranking())
        if (racer && !racer->IsPlayer())
            distances.push_back(Abs(racer->pathFollower->FollowerDistancePassed - players));
}

Routine RubberBandingManager::UpdateRubberBanding() {
    constexpr float maxDistance = 0.15f;  // share of the track
    constexpr float TickSeconds = 0.2f, LeadSeconds = 1, LandAheadInterval = 10, RestAfterLandAhead = 5;
    double timePlayerWasNotLeader = Time::Now(), checkLandBotAheadTime = Time::Now(),
           prevLandBotAheadTime = Time::Now();
    for (;;) {
        if (Ranking().empty()) {
            co_await NextFrame();
            continue;
        }
        if (!Ranking().front()->IsPlayer()) {
            PlayerLeaderDistanceHardness = 1 - Min(CalculatePlayerLeaderDistance(), maxDistance) / maxDistance;
            ControlCharactersSpeeds();
            timePlayerWasNotLeader = Time::Now();
        } else if (Time::Now() - timePlayerWasNotLeader > LeadSeconds) {
            if (Time::Now() - checkLandBotAheadTime > LandAheadInterval) {
                if (TryLandBotAhead()) prevLandBotAheadTime = Time::Now();
                checkLandBotAheadTime = Time::Now();
            }
            if (IsBandFair()) co_await FairPause();
            if (CatchUp(Time::Now() - prevLandBotAheadTime > RestAfterLandAhead)) co_await FairPause();
        }
        co_await WaitForSecondsCache::Get(TickSeconds);
    }
}

Ref<BotController> RubberBandingManager::BotAtRank(size_t rank) {
    const auto* const rider =
        rank < Ranking().size() ? dynamic_cast<BotCharController*>(Ranking()[rank].Get()) : nullptr;
    return rider ? rider->botController : nullptr;
}

bool RubberBandingManager::TryLandBotAhead() {
    constexpr float LatestProgress = 0.7f;
    constexpr size_t Fourth = 3;
    if (Random::Range(0, 2) != 0 || SafeProgress(PlayerController::Rider()->pathFollower) >= LatestProgress)
        return false;
    const Ref<BotController> bot = BotAtRank(Fourth);
    if (bot) bot->LandAheadPlayer(0);
    return bool(bot);
}

bool RubberBandingManager::CatchUp(bool mayMoveBots) {
    constexpr float deltaDistance = 12, FasterThanPlayer = 10;
    const CharController& player = *PlayerController::Rider();
    const float passed = player.pathFollower->FollowerDistancePassed;
    CalculatePlayerBotsDistances(_cachedBotsDistances);
    int putBack = 0;
    for (size_t rank = 1; rank <= _cachedBotsDistances.size(); ++rank) {
        if (const Ref<BotController> bot = mayMoveBots ? BotAtRank(rank) : nullptr) {
            if (_cachedBotsDistances.front() > deltaDistance) {
                bot->RepositionBehindPlayer(passed - (deltaDistance + deltaDistance * float(rank - 1) * 0.5f));
                ++putBack;
            }
            bot->SetRaceSpeed(player.RaceSpeed() + FasterThanPlayer);
        }
        if (const int enough = Random::Range(1, 4); IsBandFair() && putBack >= enough) return true;
    }
    return false;
}

void RubberBandingManager::ControlCharactersSpeeds() const {
    constexpr float StartStretch = 50, HeldBack = -1.5f, Crawling = 10, Nudge = 1;
    PlayerController& player = *PlayerController::Instance();
    const CharController& rider = *player.characterController;
    const bool isNumbered = RaceManager::Instance()->raceNumber >= 0;
    player.SetRaceSpeed(isNumbered ? (1 - PlayerLeaderDistanceHardness) * maxRaceDifferenceSpeed : 0);
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        CharController& racer = *bot->characterController;
        if (isNumbered && racer.pathFollower->FollowerDistancePassed > StartStretch) bot->SetRaceSpeed(HeldBack);
        else if (isNumbered && rider.GetBotCopySpeed() < Crawling) bot->SetRaceSpeed(Nudge);
        else racer.CopySpeed(rider);
    }
}

}  // namespace flumeway
