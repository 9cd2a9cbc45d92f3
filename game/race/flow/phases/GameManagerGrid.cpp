// Who stands where before a race, and on which lane.
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

Ref<SceneManager> Generator() {
    const Ref<LevelManager> level = LevelManager::Registered();
    return level ? level->DefaultLevelGenerator : nullptr;
}

bool IsOnWideTubes() { return FeatureManager::IsOn(&FeatureConfiguration::WideTube) && LevelManager::IsNormalMode(); }

// Levels of the first cup say themselves how far down the track they begin.
bool IsAuthoredStartOffsetCup() {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    return race && race->cupNumber == 1 && RaceManager::Instance()->IsLaidOutByCup;
}

float GetCustomPlayerStartDistanceOffset() {
    const Ref<SceneManager> generator = Generator();
    const Ref<TubeSceneController> start = generator ? generator->StartingTube() : nullptr;
    if (!start || generator->PlayerStartOffset.LengthSquared() < 0.0001f) return 0;
    return Dot(generator->PlayerStartOffset, start->Owner().Forward() * float(start->followDirection));
}

int GetForcedPlayerPositionForCurrentLevel() {
    const Ref<SceneManager> generator = Generator();
    return generator ? generator->ForcedPlayerPosition : 0;
}

void AssignLane(const Ref<PathFollower>& follower, const TubeList* lane, float distance) {
    if (!follower || !lane) return;
    follower->SetLaneSequence(lane);
    follower->SetFollowOffsetDistance(distance);
}

}  // namespace

float GameManager::GetStartGridSpacing() { return IsOnWideTubes() ? 5 : 10; }

// Whoever stood further ahead would have arrived before the start.
int GameManager::LargestField() {
    constexpr float LongestGrid = 1850;
    return int(LongestGrid / GetStartGridSpacing());
}

int GameManager::GetBotsCountForCurrentRace() const {
    constexpr int OtherModes = 15;
    if (IsBotCountForced) return ForceBotCount;
    if (LevelManager::CurrentMode() == LevelMode::Slingshot) {
        const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
        return slingshot ? slingshot->NumBots() : OtherModes;
    }
    if (const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered())
        return elimination->GetPlayersCount() - 1;
    const Ref<RaceManager> race = RaceManager::Registered();
    return race ? race->BotsAmount : OtherModes;
}

int GameManager::GetPlayerPositionForCurrentRace(int total) const {
    if (const int forced = GetForcedPlayerPositionForCurrentLevel(); forced >= 1) {
        if (forced > total)
            Log::Warning("[GameManager] ForcedPlayerPosition {0} exceeds race size ({1} racers) — clamped to {2}.",
                         forced, total, total);
        return Min(forced, total);
    }
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    const bool hasSmartBots = FeatureManager::IsOn(&FeatureConfiguration::SmartBots);
    if (!LevelManager::IsNormalMode() || hasSmartBots || !elimination) return total;
    const int position = elimination->GetMainPlayerPosition() + 1;
    const std::optional<RaceInCups>& now = RaceInCups::Current();
    if (!now || !FeatureManager::IsOn(&FeatureConfiguration::EarlyRaceEaseConfig)) return position;
    const EarlyRaceEaseRemoteConfig& ease = FeatureManager::Configuration().EarlyRaceEaseConfig.Config();
    const int race = now->raceNumber,
              eased = ease.IsTargetRace(race) ? ease.GetPlayerStartPositionForRace(race, total) : 0;
    return eased >= 1 && eased <= position ? eased : position;
}

float GameManager::GetPlayerRaceStartOffset(int position, int total) const {
    constexpr float RACE_START_OFFSET = 35;
    const float first = IsAuthoredStartOffsetCup() ? GetCustomPlayerStartDistanceOffset() : RACE_START_OFFSET;
    return GetStartGridSpacing() * float(Max(total - position, 0)) + first;
}

float GameManager::GetTotalPlayersStartOffset() const {
    return GetPlayerRaceStartOffset(1, GetBotsCountForCurrentRace() + 1);
}

// Lanes.

void GameManager::AssignRacerLanes() {
    const Ref<SceneManager> generator = Generator();
    if (!generator) return;
    const int lanes = generator->LaneCount();
    if (lanes < 2) return ClearRacerLaneSequences();
    const Ref<PlayerController> player = PlayerController::Registered();
    const Ref<BotManager> bots = BotManager::Registered();
    const int playersLane = Clamp(generator->PlayerLaneIndex, 0, lanes - 1);
    if (player)
        AssignLane(player->characterController->pathFollower, generator->GetLaneSequence(playersLane),
                   player->RaceStartOffset);
    if (!bots) return;
    for (int i = 0; i < int(bots->Bots.size()); ++i)
        if (const Ref<BotController> bot = bots->Bots[size_t(i)])
            AssignLane(bot->characterController->pathFollower,
                       generator->GetLaneSequence((playersLane + i + 1) % lanes), bot->SpawnOffset);
}

void GameManager::ReassignRacerLanes() {
    if (!GameStarted() && PlayerController::Registered() && BotManager::Registered()) AssignRacerLanes();
}

void GameManager::ClearRacerLaneSequences() {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController) player->characterController->pathFollower->ClearLaneSequence();
    if (const Ref<BotManager> bots = BotManager::Registered())
        for (const Ref<BotController>& bot : bots->Bots)
            if (bot && bot->characterController) bot->characterController->pathFollower->ClearLaneSequence();
}

// On wide slides the bots stand to the left and right: 25, 25, 50, 50 degrees and again.
void GameManager::ApplyPlayersWideTubeFormation() {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!race) return;
    int number = 0;
    for (const Ref<CharController>& racer : race->RacingCharacters()) {
        if (!racer) continue;
        if (racer->IsPlayer()) {
            racer->SnapControlRoll(0);
            continue;
        }
        const float angle = number / 2 % 2 == 0 ? 25.0f : 50.0f;
        racer->SetCurrentRotation(number % 2 == 0 ? -angle : angle);
        ++number;
    }
}

const std::vector<Ref<BotController>>& GameManager::FindAvailableEnemies(int count,
                                                                         const PathFollower& follower) const {
    constexpr float Ahead = 1;
    static Static<std::vector<Ref<BotController>>> enemies;
    enemies->clear();
    const auto distance = [](const Ref<BotController>& bot) {
        return bot->characterController->pathFollower->FollowerDistancePassed;
    };
    if (const Ref<BotManager> bots = BotManager::Registered())
        for (const Ref<BotController>& bot : bots->Bots)
            if (bot && bot->characterController && distance(bot) > follower.FollowerDistancePassed + Ahead)
                enemies->push_back(bot);
    std::stable_sort(enemies->begin(), enemies->end(),
                     [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
    if (int(enemies->size()) > count) enemies->resize(size_t(Max(0, count)));
    return *enemies;
}

}  // namespace flumeway
