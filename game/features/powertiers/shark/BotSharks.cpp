/*
 * Lets a rival ride a shark in some races. Plan counts the race and decides whether a ride is due;
 * RaceStep then waits for a suitable moment, picks the nearest fitting bot ahead of the player,
 * and swaps its body for a shark with a seated copy. While a bot rides, each step asks whether the
 * ride is over, and the end brings its body back. The schedule lives in the player's record and
 * starts anew when a ride begins, not when it is planned.
 */
#include "game/features/powertiers/shark/BotSharks.h"

#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/rider/PlayerShark.h"
#include "game/features/powerups/rider/SharkPassenger.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

bool BotSharkSchedule::OnRaceStart(PowerLevelSaveData& data, int minRaces) {
    // Below 1 the schedule is off, and the record stays untouched.
    if (minRaces < 1) return false;
    // The first interval is the shortest one; later ones are drawn.
    if (data.BotSharkInterval < 1) data.BotSharkInterval = minRaces;
    data.RacesSinceBotShark = CappedSum(data.RacesSinceBotShark, 1);
    // At least, not equal: with an interval of 3, the third race is due, and so is the fourth if
    // no ride began in the third.
    return data.RacesSinceBotShark >= data.BotSharkInterval;
}

void BotSharkSchedule::OnBotShark(PowerLevelSaveData& data, int nextInterval) {
    data.RacesSinceBotShark = 0;
    data.BotSharkInterval = nextInterval;
}

int BotSharkSchedule::DrawInterval(int minRaces, int maxRaces) {
    // A maximum below the minimum counts as the minimum: 4 and 2 pass the bounds 4 and 5.
    return RaceDeterminism::Range(RaceDeterminism::BotSharkStream, minRaces, Max(minRaces, maxRaces) + 1);
}

// Gives an index into the candidates, or -1 when none fits.
int BotSharkPick::Pick(std::span<const BotSharkCandidate> candidates) {
    int nearest = -1;
    for (size_t i = 0; i < candidates.size(); ++i) {
        const BotSharkCandidate& one = candidates[i];
        if (!one.IsEligible || one.Ahead < MinAhead || one.Ahead > MaxAhead) continue;
        // Strictly less, so of two at the same distance the first in the list stays.
        if (nearest < 0 || one.Ahead < candidates[size_t(nearest)].Ahead) nearest = int(i);
    }
    return nearest;
}

// The look.

bool BotSharkVisual::Show(const BotController& bot) {
    constexpr Vector3 SharkModelRestPosition{0, -0.12f, 0.51f}, SharkModelRestRotation{-7.03f, 0, 0};
    // Ends an earlier show first; otherwise its rider copy and hidden body would be forgotten when
    // the new ones are stored.
    Hide();
    const Ref<SceneObject> model = PlayerShark::Instance()->m_sharkVisualsPowerUp;
    const Ref<SceneObject> container = bot.characterController->CharVisualContainer;
    const Ref<HumanoidController> body = bot.characterController->charVisualController->humanoidController;
    if (!model || !container || !body) return false;
    // The model is copied once and used again for later rides, until Dispose destroys it.
    if (!_shark) {
        _shark = &Copy(*model);
        _shark->SetActive(false);
        SharkFormVisual::Strip(*_shark);
        _riderAnchor = _shark->FindBelow(SharkPassenger::RiderAnchorName);
        // Without an anchor in the model the rider sits at the shark's root.
        if (!_riderAnchor) _riderAnchor = _shark;
    }
    _shark->SetParent(container->Parent().Get(), false);
    // Places the shark as if it were a child of the container, though it is a sibling. With the
    // container at height 1, unrotated and at scale 2, the rest position becomes 0, -0.24, 1.02
    // and the shark stands at 0, 0.76, 1.02.
    _shark->SetLocalPlace(
        container->LocalPosition() + container->LocalRotation() * (container->LocalScale() * SharkModelRestPosition),
        container->LocalRotation() * Quaternion::Euler(SharkModelRestRotation));
    _shark->SetLocalScale(container->LocalScale() * model->LocalScale());
    _shark->SetActive(true);
    // Remembered so that Hide can show the bot's own body again, in whose place the copy rides.
    _hiddenBody = &body->Owner();
    _rider = &SharkPassenger::CopyOf(*_hiddenBody, _hiddenBody->Parent().Get());
    _rider->SetActive(true);
    _hiddenBody->SetActive(false);
    Pin();
    return true;
}

// Seats the rider on the anchor again; without a rider it does nothing.
void BotSharkVisual::Pin() {
    if (_rider && _riderAnchor) SharkPassenger::Seat(*_rider, *_riderAnchor);
}

void BotSharkVisual::Hide() {
    if (_shark) _shark->SetActive(false);
    Destroy(_rider);
    // The pointer is emptied in the same step, so a second Hide does not show that body again.
    SharkPassenger::ShowAgain(std::exchange(_hiddenBody, nullptr));
}

void BotSharkVisual::Dispose() {
    // Comes first, so that the bot has its body back before the shark is gone.
    Hide();
    Destroy(_shark);
}

// The ride.

void BotSharkRide::Plan() {
    // Asked before the debug switch is looked at, so a forced race counts in the schedule too.
    const bool isDue =
        BotSharkSchedule::OnRaceStart(runtime.Progress().Data, PowerTiersRuntime::Config().BotSharkMinRaces);
    _isBotSharkPlanned = isDue || PowerTiersDebug::Switches().ForceBotShark;
}

void BotSharkRide::OnRaceStep(bool isFinishJump) {
    if (_botSharkBot) {
        // A finish jump ends a running ride, and the branch below starts none during it.
        if (isFinishJump || IsOver()) EndBotShark();
    } else if (_isBotSharkPlanned && !isFinishJump) {
        TryStartBotShark();
    }
}

void BotSharkRide::TryStartBotShark() {
    const Ref<CharController> player = PlayerController::Rider();
    // Any of these only puts the ride off: the plan stays and the next step tries again.
    if (player->SharkModeEnabled() || !player->CharacterAlive() || !player->IsOnTube() ||
        runtime.Session()->Gauge.IsFull() || PowerUpsManager::Instance()->isPowerupCollected ||
        !FeatureManager::IsOn(&FeatureConfiguration::SmartBots))
        return;
    // A forced ride does not wait for its part of the race.
    if (!PowerTiersDebug::Switches().ForceBotShark) {
        // Percent to share: 45 becomes 0.45.
        const float progress = GameManager::Instance()->GetPlayerProgressPercent(player) / 100;
        // Gives up for this race. The schedule was not reset, so the next race is due again.
        if (BotSharkPick::IsWindowOver(progress)) _isBotSharkPlanned = false;
        if (!BotSharkPick::IsInWindow(progress)) return;
    }

    const PathFollower& way = *player->pathFollower;
    const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator;
    const std::vector<Ref<BotController>>& bots = BotManager::Instance()->Bots;
    // Bots that do not fit are listed too, as the picked index must point to the same place in
    // `bots`.
    _botSharkCandidates.clear();
    for (const Ref<BotController>& bot : bots) {
        const CharController& rival = *bot->characterController;
        const bool isRacing = bot->StartedRace && !bot->FinishedRace && rival.CharacterAlive() && rival.IsOnTube() &&
                              rival.pathFollower->IsFollowing();
        // Lanes matter only where the player's path has a lane sequence; elsewhere every bot
        // passes this test.
        const bool sharesLane =
            !way.HasLaneSequence() || rival.pathFollower->ResolveLaneIndex(*track) == way.ResolveLaneIndex(*track);
        // Positive when the rival is ahead: 130 passed against the player's 100 gives 30.
        _botSharkCandidates.push_back(
            {rival.pathFollower->FollowerDistancePassed - way.FollowerDistancePassed, isRacing && sharesLane});
    }
    if (const int picked = BotSharkPick::Pick(_botSharkCandidates); picked >= 0) StartBotShark(*bots[size_t(picked)]);
}

void BotSharkRide::StartBotShark(BotController& bot) {
    // Without the look nothing else has changed yet, so the plan holds and a later step can try
    // again.
    if (!Visual.Show(bot)) return;
    const PowerTiersRemoteConfig& config = PowerTiersRuntime::Config();
    _botSharkBot = &bot;
    // One ride per plan, even if this one ends early.
    _isBotSharkPlanned = false;
    _botSharkEndTime = RaceDeterminism::Time() + config.BotSharkDuration;
    bot.characterController->StartBotSharkRide(config.BotSharkSpeedMultiplier);
    runtime.Session()->OnBotShark(RaceDeterminism::Time());
    // Changes the record in memory; nothing is saved at this point.
    BotSharkSchedule::OnBotShark(runtime.Progress().Data,
                                 BotSharkSchedule::DrawInterval(config.BotSharkMinRaces, config.BotSharkMaxRaces));
}

bool BotSharkRide::IsOver() const {
    // Needs a riding bot, which RaceStep checks before it asks.
    const CharController& rival = *_botSharkBot->characterController;
    // The ride also ends with the player's own death, not just with the bot's.
    return RaceDeterminism::Time() >= _botSharkEndTime || !rival.IsBotSharkRiding() || !rival.CharacterAlive() ||
           !rival.IsOnTube() || _botSharkBot->FinishedRace || !PlayerController::Rider()->CharacterAlive();
}

void BotSharkRide::EndBotShark() {
    // Emptied before the bot is told, so the ride already counts as ended during that call. The
    // look is hidden even if the bot is gone.
    if (const Ref<BotController> bot = std::exchange(_botSharkBot, nullptr))
        bot->characterController->EndBotSharkRide();
    Visual.Hide();
}

}  // namespace flumeway
