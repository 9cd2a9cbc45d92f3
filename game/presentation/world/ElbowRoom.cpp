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

constexpr float Sight = 60;                       // metres from the player, in which pictures part
constexpr float MostAside = 3.7f, MostAlong = 5;  // from the slide's middle, and from the body
constexpr float ReturnSeconds = 0.25f, FadeSeconds = 0.5f;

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
    isOnSlide = racer->IsOnTube() && racer->CharacterAlive();
    fromMiddle = Dot(body - racer->pathFollower->Owner().Position(), racer->pathFollower->Owner().Right());
}

void ElbowRoom::Rider::Wish(Vector3 shift) {
    wish = shift;
    wished = body + right * wish.x + forward * wish.z;
}

void ElbowRoom::Rider::Move(Vector3 way) {
    const float leftMost = Min(-MostAside - fromMiddle, 0.0f), rightMost = Max(MostAside - fromMiddle, 0.0f);
    Wish({Clamp(wish.x + Dot(way, right), leftMost, rightMost), 0,
          Clamp(wish.z + Dot(way, forward), -MostAlong, MostAlong)});
}

void ElbowRoom::Rider::Follow(float seconds) {
    constexpr float SmoothSeconds = 0.1f, MostSpeed = 14, Least = 0.01f, Depth = 6, LeanRate = 15;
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
    const float seconds = Time::Delta(), fading = Exp(-seconds / FadeSeconds);
    FindRiders();
    for (Rider& rider : riders) {
        if (!rider.isOnSlide && rider.shift != Vector3()) rider.LeaveSlide();
        if (rider.returns > 0) {
            rider.returns = Max(rider.returns - seconds, 0.0f);
            rider.figure->aside = rider.leftWith * (rider.returns / ReturnSeconds);
        }
        rider.Wish(rider.wish * fading);
    }
    const auto player = std::ranges::find(riders, true, &Rider::isPlayer);
    if (GameManager::GameStarted() && player != riders.end()) Part(*player);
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
    constexpr float Room = 1.5f;  // that one frame's moves may take
    const float reach = apart + Room;
    rivals.clear();
    pairs.clear();
    for (Rider& rider : riders) {
        if (!rider.isOnSlide || rider.isPlayer || (rider.body - player.body).LengthSquared() > Sight * Sight) continue;
        for (Rider* const other : rivals)
            if ((rider.wished - other->wished).LengthSquared() < reach * reach) pairs.push_back({&rider, other});
        rivals.push_back(&rider);
    }
}

// By so much, and towards there, the other has to move away; `side` is for two in one place.
Vector3 ElbowRoom::MissingBetween(Vector3 one, Vector3 other, Vector3 side) const {
    const Vector3 way = other - one;
    const float square = way.LengthSquared();
    if (square >= apart * apart) return {};
    const float distance = Sqrt(square);
    return (distance > 0.01f ? way / distance : side) * (apart - distance);
}

void ElbowRoom::Part(const Rider& player) {
    constexpr int Rounds = 10;
    constexpr float Share = 0.25f, ShareBesidePlayer = 0.5f;  // of what is missing, in each round
    FindPairs(player);
    for (int round = 0; round < Rounds; ++round) {
        for (const auto& [one, other] : pairs) {
            const Vector3 way = MissingBetween(one->wished, other->wished, one->right) * Share;
            if (way == Vector3()) continue;
            one->Move(-way);
            other->Move(way);
        }
        if (!player.isOnSlide) continue;
        for (Rider* const rival : rivals) {
            const Vector3 way = MissingBetween(player.body, rival->wished, player.right) * ShareBesidePlayer;
            if (way != Vector3()) rival->Move(way);
            UncoverPlayer(player, *rival);
        }
    }
}

// The camera looks over the heads of those behind.
void ElbowRoom::UncoverPlayer(const Rider& player, Rider& rival) const {
    constexpr float Nearest = 0.5f, Farthest = 9, Share = 0.5f;
    const Vector3 way = rival.wished - player.body;
    const float behind = -Dot(way, player.forward), aside = Dot(way, player.right);
    if (behind < Nearest || behind > Farthest || Abs(aside) >= besidePlayer) return;
    const float side = Abs(player.fromMiddle) > MostAside - besidePlayer ? -Sign(player.fromMiddle) : Sign(aside);
    rival.Move(player.right * ((side * besidePlayer - aside) * Share));
}

}  // namespace flumeway
