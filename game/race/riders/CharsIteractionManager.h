// Who pushes whom when the player and a bot touch, and how hard. Bots among themselves pass through each other.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <functional>

namespace flumeway {

class CharController;
class CharRigidController;

class CharsIteractionManager : public SingletonMB<CharsIteractionManager> {
    COMPONENT_TYPE(CharsIteractionManager, SingletonMB<CharsIteractionManager>)

public:
    // Where the other one came from, seen by the first.
    enum class CollisionDirectionStatus {
        CollidedFromBack = 0,
        CollidedFromFront = 1,
        CollidedFromRight = 2,
        CollidedFromLeft = 3
    };

    // What its scene sets. Curves run over the duration; speeds in metres per second, forces in degrees a step.
    engine::Curve AccelerationCurve, BrakingCurve;
    float MaxAcceleration = 0, AccelerationDuration = 0;  // of who is pushed from behind
    float MaxBraking = 0, BrakingDuration = 0;            // of who ran into another; below 0
    float BumpForceK = 1;
    engine::Vector2 MinMaxBumpForce;
    float BumpForceDecreasingK = 0;  // per second

    bool CheckingEnabled = false;  // while a race is prepared, nobody touches
    void Init() { CheckingEnabled = false; }
    void StartChecking() { CheckingEnabled = true; }
    std::function<bool()> KillOnBumpFromBehind;  // may be missing

    void CharsCollided(CharRigidController& racer, CharRigidController& other);
    void RocketBotCollided(CharRigidController& bot);
    void ElectricBotCollided(CharRigidController& bot);
    static CollisionDirectionStatus GetCollisionDirecitonStatus(const CharController& racer,
                                                                const CharController& other, bool isShark);

private:
    struct Meeting {  // the player and the bot
        CharController &player, &bot;
    };
    static std::optional<Meeting> PlayerMeets(CharRigidController& bot);
    void PlayerBotCollided(Meeting who);
    void FrozenBotCollided(Meeting who);
    void PlayerBotCollidedOnShield(Meeting who);
    bool TrySharkBotPush(CharController& bot);

    float ForcePriority(Meeting who, float sidewaysOffset) const;
    float GetCollisionForcePriority(Meeting who);
    float GetCollisionForcePriorityOnShield(Meeting who) const;
    void BumpChar(CharController& bumped, bool toRight, float force, CharController& bumper, bool canKnockOut) const;
    void BumpBothWays(Meeting who, float force) const;
    void AccelerateChar(CharController& pushed, CharController& pusher) const;
    static void BrakeChar(CharController& racer);
    static void StopControl(CharController& racer);

    CollisionDirectionStatus colDirStatus =
        CollisionDirectionStatus::CollidedFromBack;  // of the last collision with a power-up in it
    int rand = 0;                                    // 0 to 9, drawn for it
};

}  // namespace flumeway
