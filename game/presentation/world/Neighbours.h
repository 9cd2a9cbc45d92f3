// Pictures beside one another, on the slide or in the air. Each gives way to those that it touches or is about to meet,
// and all to the player, who never moves. Flat ways lead to the right (x) and ahead (y).
#pragma once

#include "engine/core/Maths.h"

#include <vector>

namespace flumeway {

struct Neighbour {
    // Where its body is in this frame.
    engine::Vector3 body, right, up, forward;
    float fromMiddle = 0, speed = 0;  // of the slide, and along it
    bool isPlayer = false, isFlying = false;

    // How far from its body the picture is to be, and is.
    engine::Vector2 wish, shift, pace;

    void Wish(engine::Vector2 further);
    void Follow(float seconds);  // the wish, softly
    void Push(engine::Vector2 way);

private:
    engine::Vector2 Within(engine::Vector2 way) const;  // the slide, and not too far from the body
};

class Neighbours {
public:
    void Begin(float metresApart, engine::Vector3 camera);  // a frame: between the middles of two pictures
    void Add(Neighbour& one);
    void Part(float seconds);

private:
    struct Pair {
        Neighbour *one, *other;
        engine::Vector2 way;  // from one body to the other
        float room;           // that the two need between their middles
        float pace;           // at which the way gets longer ahead
        float height;         // of the other above the one
        bool HasPlayer() const { return one->isPlayer || other->isPlayer; }
        float RoomWithin(float distance) const;  // beside one another, for those so far apart in space
    };
    void GiveWay(const Pair& pair) const;
    static void KeepOff(const Pair& pair);
    void UncoverPlayer(Neighbour& rival) const;

    float apart = 0;
    engine::Vector3 eye;
    std::vector<Neighbour*> all;
    std::vector<Pair> pairs;  // that may come near
    const Neighbour* player = nullptr;
};

}  // namespace flumeway
