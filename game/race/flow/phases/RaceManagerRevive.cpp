// Where everybody goes on when a fallen player comes back.
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float ReviveRankLead = 2;  // metres, before the racer of the rank that the player keeps

const PathFollower* PlayersFollower() {
    const Ref<PlayerController> player = PlayerController::Registered();
    return player && player->characterController ? player->characterController->pathFollower.Get() : nullptr;
}

}  // namespace

void RaceManager::RecordGameStatus() {
    RacingCharacterStatuses.clear();
    for (const Racer& racer : racing)
        if (racer)
            RacingCharacterStatuses.push_back(
                {racer, racer->pathFollower->FollowerDistancePassed, racer->GetCharacterStatus(), HasFinished(racer)});
    _reviveRankIndex = CaptureReviveRank();
}

// In an elimination race a fall doesn't cost the last place that qualifies.
std::optional<int> RaceManager::CaptureReviveRank() {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player || !player->characterController || player->characterController->CharacterAlive()) return std::nullopt;
    return TryGetReviveRankIndex();
}

std::optional<int> RaceManager::TryGetReviveRankIndex() {
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    if ((level && level->Mode != LevelMode::Normal) || !elimination || !elimination->IsEnabled()) return std::nullopt;
    const int target = elimination->QualificationTarget();
    if (target <= 0 || racing.empty()) return std::nullopt;
    ForceUpdateRacePositions();
    const int rank = GetPlayerRacePosition();
    const int index = Min(rank, target - 1);
    return rank >= 0 && index < int(racing.size()) ? std::optional(index) : std::nullopt;
}

std::optional<float> RaceManager::TryBuildReviveRankDistance(int index) const {
    const std::optional<float> reference = TryGetDistanceLevelWith(index);
    const PathFollower* const follower = PlayersFollower();
    if (!reference || !follower || follower->SequenceTotalLength() <= 0) return std::nullopt;
    const float distance = Max(ClampReviveDistanceBehindRacerAhead(*reference + ReviveRankLead, index), *reference);
    return Clamp(distance, 0.0f, Max(follower->SequenceTotalLength() - ReviveRankLead, 0.0f));
}

float RaceManager::ClampReviveDistanceBehindRacerAhead(float distance, int index) const {
    const std::optional<float> ahead = TryGetDistanceLevelWith(index - 1);
    return ahead ? Min(distance, *ahead - ReviveRankLead) : distance;
}

// How far along the player's own way the racer of a rank is; none for one that has finished.
std::optional<float> RaceManager::TryGetDistanceLevelWith(int index) const {
    const PathFollower* const follower = PlayersFollower();
    if (!follower || index < 0 || index >= int(racing.size())) return std::nullopt;
    const Racer racer = racing[size_t(index)];
    if (!racer || HasFinished(racer) || !racer->pathFollower) return std::nullopt;
    if (!rankByRemaining) return racer->pathFollower->RaceSortDistance;
    if (follower->SequenceTotalLength() <= 0) return std::nullopt;
    return follower->SequenceTotalLength() - racer->pathFollower->RaceSortRemaining;
}

float RaceManager::ResolvePlayerReviveDistance(float passedDistance) {
    constexpr float ReviveRewindMinDistance = 100, ReviveRewindDistance = 10;
    if (const auto index = std::exchange(_reviveRankIndex, std::nullopt)) {
        SortRacers();  // who was in the air has landed since
        if (const auto ranked = TryBuildReviveRankDistance(*index)) return *ranked;
    }
    return passedDistance > ReviveRewindMinDistance ? passedDistance - ReviveRewindDistance : passedDistance;
}

void RaceManager::ReviveScene() {
    IsRaceActive = true;
    for (const RacingCharacterStatus& status : RacingCharacterStatuses) {
        if (!status.racer || status.racer->IsPlayer() || status.IsFinishedRace) continue;
        if (status.Status == CharacterStatus::OnTube) status.racer->ReviveCharacter(status.PassedDistance, false);
        else status.racer->Pause(false);
    }
    if (const PathFollower* const follower = PlayersFollower())
        PlayerController::Instance()->ReviveCharacter(ResolvePlayerReviveDistance(follower->FollowerDistancePassed));
    ForceUpdateRacePositions();
}

}  // namespace flumeway
