#include "game/presentation/world/ElbowRoom.h"

#include "engine/core/Time.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(ElbowRoom, apart, besidePlayer)

namespace {

constexpr float Behind = 14, Ahead = 60;          // of the player, where pictures part
constexpr float MostAside = 3.7f, MostAlong = 5;  // from the slide's middle, and from the body
constexpr float ReturnSeconds = 0.25f;

}  // namespace

ElbowRoom::Rider::Rider(CharController& racer)
    : racer(&racer),
      picture(racer.charRigidContainer->GetComponent<SmoothMotion>()),
      figure(racer.CharVisualContainer->GetComponent<SmoothMotion>()),
      isPlayer(racer.IsPlayer()) {}

void ElbowRoom::Rider::FindPlace() {
    const SceneObject& container = *racer->charRigidContainer;
    const Quaternion rotation = container.Rotation();
    body = container.Position();
    right = rotation * Vector3::Right();
    forward = rotation * Vector3::Forward();
    isOnSlide = racer->IsOnTube() && racer->CharacterAlive;
    fromMiddle = Dot(body - racer->pathFollower->Owner().Position(), racer->pathFollower->Owner().Right());
}

void ElbowRoom::Rider::Fade(float seconds) {
    constexpr float TimeConstant = 0.5f;
    wish *= Exp(-seconds / TimeConstant);
}

void ElbowRoom::Rider::Move(Vector3 way) {
    wish.x = Clamp(wish.x + Dot(way, right), Min(-MostAside - fromMiddle, 0.0f), Max(MostAside - fromMiddle, 0.0f));
    wish.z = Clamp(wish.z + Dot(way, forward), -MostAlong, MostAlong);
}

void ElbowRoom::Rider::Follow(float seconds) {
    constexpr float SmoothSeconds = 0.1f, MostSpeed = 8, Least = 0.01f, Depth = 6, LeanRate = 15;
    shift = SmoothDamp(shift, wish, pace, SmoothSeconds, MostSpeed, seconds);
    if (shift.LengthSquared() < Least * Least) {
        picture->aside = {};
        picture->lean = lean = {};
        return;
    }
    const SceneObject& follower = racer->pathFollower->Owner();
    const Vector3 over = follower.Position() + follower.Right() * (fromMiddle + shift.x) + follower.Forward() * shift.z;
    Vector3 way = right * shift.x + forward * shift.z;  // where no floor is below
    RaceHit floor;
    if (RacePhysics::Raycast(over, -follower.Up(), floor, Depth, racer->SlideLayerMask(), TriggerRule::Ignore)) {
        way = floor.point - body;
        lean = Slerp(lean, Quaternion::FromTo(Cross(forward, right), floor.normal), 1 - Exp(-LeanRate * seconds));
    }
    picture->aside = way;
    picture->lean = lean;
}

// Others follow its body from now on. Only the figure inside is still seen aside, for a moment.
void ElbowRoom::Rider::LeaveSlide() {
    leftWith = racer->charRigidContainer->DirectionToLocal(picture->aside);
    returns = ReturnSeconds;
    picture->aside = wish = shift = pace = {};
    picture->lean = lean = {};
}

void ElbowRoom::OnFrame() {
    if (!SmoothMotion::IsShown() || Time::Delta() <= 0) return;
    FindRiders();
    const auto player = std::ranges::find(riders, true, &Rider::isPlayer);
    rivals.clear();
    pairs.clear();
    if (GameManager::GameStarted() && player != riders.end() && player->isOnSlide) FindPairs(*player);
    const float seconds = Time::Delta();
    for (Rider& rider : riders) {
        if (!rider.isOnSlide && rider.shift != Vector3()) rider.LeaveSlide();
        if (rider.returns > 0) {
            rider.returns = Max(rider.returns - seconds, 0.0f);
            rider.figure->aside = rider.leftWith * (rider.returns / ReturnSeconds);
        }
        rider.Fade(seconds);
    }
    if (!rivals.empty()) Part(*player);
    for (Rider& rider : riders)
        if (rider.isOnSlide && !rider.isPlayer) rider.Follow(seconds);
}

void ElbowRoom::FindRiders() {
    std::erase_if(riders, [](const Rider& rider) { return !rider.racer || !rider.picture || !rider.figure; });
    if (const Ref<RaceManager> race = RaceManager::Registered())
        for (const Ref<CharController>& racer : race->RacingCharacters())
            if (racer && std::ranges::find(riders, racer, &Rider::racer) == riders.end()) riders.emplace_back(*racer);
    for (Rider& rider : riders) rider.FindPlace();
}

void ElbowRoom::FindPairs(const Rider& player) {
    const float start = player.racer->pathFollower->FollowerDistancePassed;
    for (Rider& rider : riders) {
        const float lead = rider.racer->pathFollower->FollowerDistancePassed - start;
        if (rider.isOnSlide && !rider.isPlayer && lead > -Behind && lead < Ahead) rivals.push_back(&rider);
    }
    const float reach = apart + 2 * MostAlong;
    for (size_t i = 0; i < rivals.size(); ++i)
        for (size_t k = i + 1; k < rivals.size(); ++k)
            if ((rivals[i]->body - rivals[k]->body).LengthSquared() < reach * reach)
                pairs.push_back({rivals[i], rivals[k]});
}

void ElbowRoom::Part(const Rider& player) {
    constexpr int Rounds = 10;
    constexpr float Share = 0.25f, ShareBesidePlayer = 0.5f;  // of what is missing, in each round
    const auto missing = [this](Vector3 way, Vector3 side) {
        const float distance = way.Length();
        return distance >= apart ? Vector3() : (distance > 0.01f ? way / distance : side) * (apart - distance);
    };
    for (int round = 0; round < Rounds; ++round) {
        for (const auto& [one, other] : pairs) {
            const Vector3 way = missing(other->Wished() - one->Wished(), one->right) * Share;
            if (way == Vector3()) continue;
            one->Move(-way);
            other->Move(way);
        }
        for (Rider* const rival : rivals) {
            rival->Move(missing(rival->Wished() - player.body, player.right) * ShareBesidePlayer);
            UncoverPlayer(player, *rival);
        }
    }
}

// The camera looks over the heads of those behind.
void ElbowRoom::UncoverPlayer(const Rider& player, Rider& rival) const {
    constexpr float Nearest = 0.5f, Farthest = 9, Share = 0.5f;
    const Vector3 way = rival.Wished() - player.body;
    const float behind = -Dot(way, player.forward), aside = Dot(way, player.right);
    if (behind < Nearest || behind > Farthest || Abs(aside) >= besidePlayer) return;
    const float side = Abs(player.fromMiddle) > MostAside - besidePlayer ? -Sign(player.fromMiddle) : Sign(aside);
    rival.Move(player.right * ((side * besidePlayer - aside) * Share));
}

}  // namespace flumeway
