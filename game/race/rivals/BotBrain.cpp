#include "game/race/rivals/BotBrain.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float NormalRideRotationLimit = 50;
constexpr float MoveTurnThreshold = 40;
constexpr float KillRange = 60;
constexpr float AttackRange = 75;
constexpr float AvoidRange = 45;

// One evaluation. The order of the draws is part of a race's story: a changed order changes every race.
struct Thought {
    BotBrain& brain;
    BotBrainInput& input;

    float Draw() {
        uint32_t& s = input.Random;
        const float value = float(s >> 9) / float(1 << 23);
        s ^= s << 13;
        s ^= s >> 17;
        s ^= s << 5;
        return value;
    }
    float DrawReaction() {
        const Vector2 range = brain.Profile.ReactionTime;
        return Min(range.x, range.y) + Abs(range.x - range.y) * Draw();
    }
    bool Roll(BotGate& gate, float chance) {
        if (input.Time < gate.Next) return gate.Result;
        gate.Result = chance >= Draw();
        gate.Next = input.Time + DrawReaction();
        return gate.Result;
    }

    // Moves. A forced one is made however far out the bot rides already.
    struct How {
        bool force = true, keepInside = true;
        float speed = 1;
    };
    BotSteer Turn(float direction, How how) const {
        BotSteer steer{.Steer = true, .Delta = direction * brain.Speed * how.speed * input.Interval};
        steer.Rotation = input.Rotation + steer.Delta;
        if (how.keepInside && input.OnTube)
            steer.Rotation = Clamp(steer.Rotation, -NormalRideRotationLimit, NormalRideRotationLimit);
        return steer;
    }
    BotSteer MoveRight(How how) const { return IsFarOut(how, input.Rotation > 70) ? BotSteer{} : Turn(1, how); }
    BotSteer MoveLeft(How how) const { return IsFarOut(how, input.Rotation < -70) ? BotSteer{} : Turn(-1, how); }
    BotSteer MoveCenter(How how) const {
        return IsFarOut(how, Abs(input.Rotation) <= 5) ? BotSteer{} : Turn(input.Rotation > 0 ? -1.0f : 1.0f, how);
    }
    bool IsFarOut(How how, bool there) const { return !how.force && brain.Accurate && there; }

    // Opponents are attacked only on the right.
    BotSteer SteerTowardsOpponent(float range, bool force) const {
        const float away = input.Senses.OpponentRotation - input.Rotation;
        return input.Senses.HasOpponentRotation && away < range && away > 0.1f ? MoveRight({.force = force})
                                                                               : BotSteer{};
    }
    BotSteer AvoidOpponent() const {
        const float away = input.Senses.OpponentRotation - input.Rotation;
        if (!input.Senses.HasOpponentRotation || away >= AvoidRange) return {};
        return away > 0 ? MoveLeft({}) : MoveRight({});
    }
    BotSteer AvoidObstacle() const {
        const How quick{.speed = 5};
        switch (input.Senses.ObstacleSide) {
            case BotObstacleSide::Left: return MoveRight(quick);
            case BotObstacleSide::Center: return input.Rotation < 0 ? MoveLeft(quick) : MoveRight(quick);
            case BotObstacleSide::Right: return MoveLeft(quick);
            case BotObstacleSide::LeftRight: return MoveCenter({});
            case BotObstacleSide::None: break;
        }
        return {};
    }
    BotSteer SteerTowards(Vector3 point, How how) const {
        Vector3 way = point - input.Position;
        way.y = 0;
        const float distance = way.Length();
        if (!(distance > 1)) return {};
        way = way / distance;
        const float ahead = Dot(way, input.Rotation3D * Vector3::Forward());
        if (ahead >= 0.99f || ahead <= 0) return {};
        const float side = (input.Rotation3D.Inverse() * way).x;
        return side < 0 ? MoveLeft(how) : side > 0 ? MoveRight(how) : BotSteer{};
    }

    void ScheduleMove() {
        brain.MoveSpeedMultiplier = 0.4f + 0.6f * Draw();
        brain.MoveNext = input.Time + 0.5f + Draw();
    }
    BotSteer Wander() {
        if (Abs(input.Rotation) >= MoveTurnThreshold) {
            brain.MoveDirection = input.Rotation > 0 ? -1 : 1;
            ScheduleMove();
        } else if (input.Time >= brain.MoveNext) {
            if (brain.MoveDirection == 0 || Draw() < 0.4f) brain.MoveDirection = Draw() < 0.5f ? -1 : 1;
            ScheduleMove();
        }
        const How how{.force = false, .speed = brain.MoveSpeedMultiplier};
        return brain.MoveDirection == 0 ? MoveCenter(how) : brain.MoveDirection < 0 ? MoveLeft(how) : MoveRight(how);
    }
    BotSteer Drift() {
        if (input.Time >= brain.AirNext) {
            brain.AirDirection = Draw() < 0.5f ? -1 : 1;
            brain.AirNext = input.Time + DrawReaction();
        }
        return brain.AirDirection == 0 ? BotSteer{} : brain.AirDirection < 0 ? MoveLeft({}) : MoveRight({});
    }

    BotSteer Ride() {
        const BotSenses& senses = input.Senses;
        const BotProfile& profile = brain.Profile;
        if (senses.Opponent) {
            if (!input.FtueRace && Roll(brain.Bump, profile.BumpChance)) {
                const bool kill = Roll(brain.Kill, profile.KillChance);
                return SteerTowardsOpponent(kill ? KillRange : AttackRange, kill);
            }
            if (Roll(brain.AvoidPlayer, profile.AvoidPlayerChance)) return AvoidOpponent();
        }
        if (senses.Obstacle && Roll(brain.AvoidObstacles, profile.AvoidObstaclesChance)) return AvoidObstacle();
        if (senses.Jump && input.PlayerOffTube && Roll(brain.Jump, profile.JumpChance))
            return SteerTowards(senses.JumpPoint, {.keepInside = false, .speed = 5});
        return Wander();
    }
    BotSteer Fly() {
        if (input.Senses.Land && Roll(brain.Land, brain.Profile.LandChance))
            return SteerTowards(input.Senses.LandPoint, {});
        return Roll(brain.MoveInAir, brain.Profile.MoveChance) ? Drift() : BotSteer{};
    }
};

}  // namespace

BotSteer BotBrainLogic::Evaluate(BotBrain& brain, BotBrainInput& input) {
    Thought thought{brain, input};
    return input.OnTube ? thought.Ride() : thought.Fly();
}

}  // namespace flumeway
