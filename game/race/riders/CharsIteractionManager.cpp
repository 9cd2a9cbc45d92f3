#include "game/race/riders/CharsIteractionManager.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(CharsIteractionManager, AccelerationCurve, BrakingCurve, MaxAcceleration, AccelerationDuration, MaxBraking,
       BrakingDuration, BumpForceK, MinMaxBumpForce, BumpForceDecreasingK)

namespace {

using Direction = CharsIteractionManager::CollisionDirectionStatus;

// A player who loses is pushed less in the first race.
float LosersDivisor() {
    const Ref<RaceManager> race = RaceManager::Registered();
    return race && race->raceNumber == 0 ? 3 : 2;
}

// How fast a racer moves to its own side, counted along the world's x.
float SidewaysMomentum(const CharController& racer, Vector3 offset) {
    return Abs(Project(racer.velocity() + offset, racer.charRigidController->Owner().Right()).x);
}

float RubberBandBumpMultiplier(const CharController& bot) {
    const Ref<SmartBotRubberBanding> banding = SmartBotRubberBanding::Registered();
    const auto* const rider = dynamic_cast<const BotCharController*>(&bot);
    const bool isOn = FeatureManager::IsOn(&FeatureConfiguration::SmartBots);
    return isOn && banding && rider ? banding->GetBumpForceMultiplier(rider->botController) : 1;
}

}  // namespace

std::optional<CharsIteractionManager::Meeting> CharsIteractionManager::PlayerMeets(CharRigidController& bot) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player || !player->characterController || !bot.charController) return std::nullopt;
    return Meeting{*player->characterController, *bot.charController};
}

// Who carries the push.

Direction CharsIteractionManager::GetCollisionDirecitonStatus(const CharController& racer, const CharController& other,
                                                              bool isShark) {
    constexpr float BackAngle = 30, FrontAngle = 150;
    const SceneObject& body = racer.charRigidController->Owner();
    const Vector3 way = (body.Position() - other.GetCurrentPosition()).Normalized();
    const Direction side = Angle(way, body.Right()) < 90 ? Direction::CollidedFromLeft : Direction::CollidedFromRight;
    if (isShark) return side;
    const float ahead = Angle(way, body.Forward());
    if (ahead <= BackAngle) return Direction::CollidedFromBack;
    if (racer.IsBoosting())
        return racer.charRidingStatus() == CharRidingStatus::Riding ? Direction::CollidedFromFront : side;
    return ahead > FrontAngle ? Direction::CollidedFromFront : side;
}

// Positive where the player carries the push; its size is the bump's force.
float CharsIteractionManager::ForcePriority(Meeting who, float sidewaysOffset) const {
    const float player = SidewaysMomentum(who.player, Vector3::Right() * sidewaysOffset),
                bot = SidewaysMomentum(who.bot, {});
    if (player >= bot) return Clamp(3 * player, MinMaxBumpForce.x, MinMaxBumpForce.y);
    return -MinMaxBumpForce.x / 3;
}

float CharsIteractionManager::GetCollisionForcePriority(Meeting who) {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    const bool counts = powers && (powers->isFreezed || std::exchange(powers->isRocketShot, false));
    const float full = std::numeric_limits<float>::max();
    return ForcePriority(who, !counts || colDirStatus != Direction::CollidedFromFront ? 0 : rand >= 6 ? -full : full);
}

float CharsIteractionManager::GetCollisionForcePriorityOnShield(Meeting who) const {
    constexpr float Offset = 5000;
    return ForcePriority(who, colDirStatus != Direction::CollidedFromFront ? 0 : rand >= 6 ? -Offset : Offset);
}

// What it does to them. Racers that are off the slide are left alone.

void CharsIteractionManager::BumpChar(CharController& bumped, bool toRight, float force, CharController& bumper,
                                      bool canKnockOut) const {
    if (!bumped.IsOnTube()) return;
    bumped.Impact();
    if (bumper.IsPlayer())
        EventBus::OnBump.Raise(toRight ? CharInteractionStatus::BumpedToRight : CharInteractionStatus::BumpedToLeft);
    if (toRight) bumped.BumpToRight(BumpForceK * force, &bumper, canKnockOut);
    else bumped.BumpToLeft(BumpForceK * force, &bumper, canKnockOut);
}

void CharsIteractionManager::BumpBothWays(Meeting who, float force) const {
    BumpChar(who.bot, false, force, who.player, true);
    BumpChar(who.bot, true, force, who.player, true);
}

void CharsIteractionManager::StopControl(CharController& racer) {
    if (!racer.IsOnTube()) return;
    racer.Impact();
    racer.BumpStopControl();
}

void CharsIteractionManager::BrakeChar(CharController& racer) {
    if (!racer.IsOnTube()) return;
    racer.Brake(false, 1, 1);
    racer.Impact();
}

void CharsIteractionManager::AccelerateChar(CharController& pushed, CharController& pusher) const {
    constexpr float KnockOutForce = 8, BoostForce = 2;
    if (!pushed.IsOnTube()) return;
    pushed.Accelerate(&pusher);
    pushed.Impact();
    if (!pusher.IsPlayer()) return;
    const bool knocksOut = KillOnBumpFromBehind && KillOnBumpFromBehind();
    if (!knocksOut && !pusher.IsBoosting()) return;
    const Vector3 away = pushed.GetCurrentPosition() - pusher.GetCurrentPosition();
    BumpChar(pushed, Angle(away, pushed.charRigidController->Owner().Right()) < 90,
             knocksOut ? KnockOutForce : BoostForce, pusher, true);
}

// Contacts.

void CharsIteractionManager::CharsCollided(CharRigidController& racer, CharRigidController& other) {
    if (!CheckingEnabled || !racer.charController->IsPlayer() || TrySharkBotPush(*other.charController)) return;
    const Meeting who{*racer.charController, *other.charController};
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    if (powers && powers->isShieldOn) return PlayerBotCollidedOnShield(who);
    if (!powers || !powers->isFreezed) return PlayerBotCollided(who);
    other.UnFreeze();
    FrozenBotCollided(who);
}

bool CharsIteractionManager::TrySharkBotPush(CharController& bot) {
    constexpr float SharkBotPushCooldown = 1;  // seconds
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!bot.IsBotSharkRiding() || !player || !player->characterController ||
        player->characterController->SharkModeEnabled())
        return false;
    CharController& rider = *player->characterController;
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    if (rider.IsBoosting() || rider.PowerTierWinsBumps || (powers && powers->isShieldOn) ||
        !bot.TryUseBotSharkPush(SharkBotPushCooldown))
        return true;
    const float force = Abs(GetCollisionForcePriority({rider, bot})) / LosersDivisor();
    BumpChar(rider, rider.GetCurrentRotation() >= bot.GetCurrentRotation(), force, bot, false);
    return true;
}

void CharsIteractionManager::PlayerBotCollided(Meeting who) {
    constexpr float HybridDamage = 6.5f / 30, Overwhelming = 999;
    auto& [player, bot] = who;
    const bool isStrong = player.SharkModeEnabled() || player.IsBoosting() || player.PowerTierWinsBumps;
    float priority = GetCollisionForcePriority(who);
    if (FeatureManager::IsOn(&FeatureConfiguration::HybridMeta))
        priority *= HybridDamage * (isStrong ? Overwhelming : 1);
    const bool playerWins = priority > 0 || isStrong;
    const float force = Abs(priority);
    const Direction direction = GetCollisionDirecitonStatus(player, bot, player.SharkModeEnabled());
    if (direction == Direction::CollidedFromFront) {
        BrakeChar(player);
        AccelerateChar(bot, player);
        SoundEffect::Play_AIHitBehind();
    } else if (direction == Direction::CollidedFromBack) {
        AccelerateChar(player, bot);
        BrakeChar(bot);
        SoundEffect::Play_TouchPlayerFromBehind();
    } else if (const bool botIsLeft = direction == Direction::CollidedFromLeft; playerWins) {
        player.charVisualController->SharkKill();
        BumpChar(bot, !botIsLeft, force, player, true);
        StopControl(player);
    } else {
        BumpChar(player, botIsLeft, force * RubberBandBumpMultiplier(bot) / LosersDivisor(), bot, true);
        StopControl(bot);
    }
}

void CharsIteractionManager::FrozenBotCollided(Meeting who) {
    constexpr float Force = 9000;
    rand = RaceDeterminism::Range(RaceDeterminism::InteractionsStream, 0, 10);
    const float force = Force * Abs(GetCollisionForcePriority(who));
    colDirStatus = GetCollisionDirecitonStatus(who.player, who.bot, who.player.SharkModeEnabled());
    if (auto* const rider = dynamic_cast<BotCharController*>(&who.bot); rider && rider->botController)
        rider->botController->Unfreeze();
    who.player.charVisualController->SharkKill();
    BumpBothWays(who, force);
}

void CharsIteractionManager::PlayerBotCollidedOnShield(Meeting who) {
    rand = RaceDeterminism::Range(RaceDeterminism::InteractionsStream, 0, 10);
    const float force = Abs(GetCollisionForcePriorityOnShield(who));
    colDirStatus = GetCollisionDirecitonStatus(who.player, who.bot, who.player.SharkModeEnabled());
    who.player.charVisualController->SharkKill();
    const bool isBeside = colDirStatus == Direction::CollidedFromLeft || colDirStatus == Direction::CollidedFromRight;
    BumpChar(who.bot, isBeside ? colDirStatus == Direction::CollidedFromRight : rand >= 6, force, who.player, true);
    StopControl(who.player);
}

// Hits of power-ups.

void CharsIteractionManager::RocketBotCollided(CharRigidController& bot) {
    constexpr float Force = 5000;
    const auto who = PlayerMeets(bot);
    if (!who || !who->bot.IsOnTube()) return;
    rand = RaceDeterminism::Range(RaceDeterminism::InteractionsStream, 0, 10);
    const float force = Force * Abs(GetCollisionForcePriority(*who));
    colDirStatus = GetCollisionDirecitonStatus(who->player, who->bot, who->player.SharkModeEnabled());
    who->player.charVisualController->SharkKill();
    BumpBothWays(*who, force);
    StopControl(who->player);
}

void CharsIteractionManager::ElectricBotCollided(CharRigidController& bot) {
    constexpr float Force = 5000;
    const auto who = PlayerMeets(bot);
    if (!who) return;
    const float force = Force * Abs(GetCollisionForcePriority(*who));
    colDirStatus = GetCollisionDirecitonStatus(who->player, who->bot, who->player.SharkModeEnabled());
    who->player.charVisualController->SharkKill();
    BumpChar(who->bot, !(RaceDeterminism::Value(RaceDeterminism::InteractionsStream) < 0.5f), force, who->player, true);
    StopControl(who->player);
}

}  // namespace flumeway
