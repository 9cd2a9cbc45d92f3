#include "game/presentation/world/Neighbours.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float Foresight = 0.7f;  // seconds before they meet, in which two begin to part
constexpr float MostAside = 3.7f;  // metres from the slide's middle

// By so much, and towards there, the other has to move away.
Vector2 Missing(Vector2 way, float room) {
    const float square = way.LengthSquared();
    if (square >= room * room) return {};
    const float distance = Sqrt(square);
    return (distance > 0.01f ? way / distance : Vector2{1, 0}) * (room - distance);
}

}  // namespace

Vector2 Neighbour::Within(Vector2 way) const {
    constexpr float MostAlong = 5;  // from the body
    return {Clamp(way.x, Min(-MostAside - fromMiddle, 0.0f), Max(MostAside - fromMiddle, 0.0f)),
            Clamp(way.y, -MostAlong, MostAlong)};
}

void Neighbour::Wish(Vector2 further) {
    if (!isPlayer) wish = Within(wish + further);
}

void Neighbour::Push(Vector2 way) {
    if (!isPlayer) shift = Within(shift + way);
}

void Neighbour::Follow(float seconds) {
    constexpr float SmoothSeconds = 0.07f, MostSpeed = 10;
    shift.x = SmoothDamp(shift.x, wish.x, pace.x, SmoothSeconds, MostSpeed, seconds);
    shift.y = SmoothDamp(shift.y, wish.y, pace.y, SmoothSeconds, MostSpeed, seconds);
}

void Neighbours::Begin(float metresApart, Vector3 camera) {
    apart = metresApart;
    eye = camera;
    all.clear();
    pairs.clear();
    player = nullptr;
}

void Neighbours::Add(Neighbour& one) {
    constexpr float Reach = 10;         // metres: twice as far as a picture leaves its body
    constexpr float Bend = 3.5f;        // that the slide may make between them; who is further aside rides on another
    constexpr float HomePace = 2;       // at which pictures return to their bodies, per second
    constexpr float WiderInAir = 1.5f;  // are gliders than rings
    for (Neighbour* const other : all) {
        const Vector3 between = other->body - one.body;
        Vector2 way{Dot(between, one.right), Dot(between, one.forward)};
        float room = apart, pace = 0, height = 0;
        if (one.isFlying || other->isFlying) {
            room *= WiderInAir;
            height = Dot(between, one.up);
            if (Abs(height) >= room) continue;
        } else {
            const float aside = other->fromMiddle - one.fromMiddle;
            if (Abs(way.x - aside) > Bend) continue;
            way.x = aside;
            pace = other->speed - one.speed - (other->wish.y - one.wish.y) * HomePace;
        }
        if (Abs(way.y) < Reach + Abs(pace) * Foresight) pairs.push_back({&one, other, way, room, pace, height});
    }
    all.push_back(&one);
    if (one.isPlayer) player = &one;
}

float Neighbours::Pair::RoomWithin(float distance) const {
    return height == 0 ? distance : Sqrt(Max(distance * distance - height * height, 0.0f));
}

void Neighbours::Part(float seconds) {
    constexpr int Rounds = 10, LastRounds = 3;
    constexpr float FadeSeconds = 0.3f;
    for (Neighbour* const one : all) one->wish *= Exp(-seconds / FadeSeconds);
    for (int round = 0; round < Rounds; ++round) {
        for (const Pair& pair : pairs) GiveWay(pair);
        if (player)
            for (Neighbour* const one : all) UncoverPlayer(*one);
    }
    for (Neighbour* const one : all) one->Follow(seconds);
    for (int round = 0; round < LastRounds; ++round)
        for (const Pair& pair : pairs) KeepOff(pair);
}

// By what they lack now, or will lack when they meet: then one has to pass beside the other.
void Neighbours::GiveWay(const Pair& pair) const {
    constexpr float Share = 0.25f;  // of what is missing, in each round
    const Vector2 now = pair.way + pair.other->wish - pair.one->wish;
    Vector2 way = Missing(now, pair.RoomWithin(pair.room));
    const float meeting = pair.pace != 0 ? -now.y / (pair.pace * Foresight) : 0;
    if (meeting > 0 && meeting < 1) {
        const Vector2 then = Missing({now.x, 0}, pair.room * (1 - meeting * meeting));
        if (then.LengthSquared() > way.LengthSquared()) way = then;
    }
    if (way == Vector2()) return;
    way *= pair.HasPlayer() ? 2 * Share : Share;
    pair.one->Wish(-way);
    pair.other->Wish(way);
}

// In the thickest crowd wishes fall short, or come late. Who would sit in another's ring is pushed out of it at once.
void Neighbours::KeepOff(const Pair& pair) {
    constexpr float Ring = 1.9f;
    Vector2 way = Missing(pair.way + pair.other->shift - pair.one->shift, pair.RoomWithin(Ring));
    if (way == Vector2()) return;
    if (!pair.HasPlayer()) way *= 0.5f;
    pair.one->Push(-way);
    pair.other->Push(way);
}

// Nobody stays between him and the camera. On the slide, where it looks over their heads, rivals leave to the side.
void Neighbours::UncoverPlayer(Neighbour& rival) const {
    constexpr float Nearest = 0.5f, Clear = 2.2f, Share = 0.5f, HalfHeight = 0.9f;
    constexpr float FallBack = 0.5f;  // for each metre to the side, where others may be in the way
    const Vector3 view = eye - player->body - player->up * HalfHeight, sight = view.Normalized(),
                  way = rival.body + rival.right * rival.wish.x + rival.forward * rival.wish.y - player->body;
    const float towards = Dot(way, sight);
    if (towards < Nearest || towards * towards > view.LengthSquared()) return;
    const Vector3 off = way - sight * towards;
    const float missing = Clear * Clear - off.LengthSquared();
    if (missing <= 0) return;
    if (player->isFlying) {
        const float distance = off.Length();
        const Vector3 further = off * ((Clear / Max(distance, 0.01f) - 1) * Share);
        return rival.Wish({Dot(further, rival.right), Dot(further, rival.forward)});
    }
    const float aside = Dot(off, player->right), room = Sqrt(aside * aside + missing);
    const float side = Abs(player->fromMiddle) > MostAside - room ? -Sign(player->fromMiddle) : Sign(aside);
    const float leaving = (side * room - aside) * Share;
    rival.Wish({leaving, -Abs(leaving) * FallBack});
}

}  // namespace flumeway
