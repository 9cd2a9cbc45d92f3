// Bodies may ride inside one another, and what decides a race counts on it. So only their pictures part: each gives way
// to its neighbours, and all to the player, whom nobody covers. Riders in the air are drawn where they are.
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SmoothMotion.h"

namespace flumeway {

class CharController;

class ElbowRoom : public engine::Component {
    COMPONENT_TYPE(ElbowRoom, engine::Component)

public:
    // Metres between the middles of two pictures; and to the player's side, of those behind him.
    float apart = 2.3f, besidePlayer = 2.3f;

protected:
    void OnFrame() override;

private:
    struct Rider {
        explicit Rider(CharController& racer);
        void FindPlace();
        void Wish(engine::Vector3 shift);
        void Move(engine::Vector3 way);  // the wish, as far as the slide allows
        void Follow(float seconds);      // the wish, softly
        void LeaveSlide();

        engine::Ref<CharController> racer;
        engine::Ref<engine::SmoothMotion> picture, figure;  // of the whole body, and of what sits inside it
        engine::Vector3 wish, shift, pace;                  // from the body, to the right and ahead
        engine::Quaternion lean;
        engine::Vector3 leftWith;  // the shift that one in the air still has
        float returns = 0;         // seconds until it is gone

        engine::Vector3 body, right, forward, wished;  // in this frame
        float fromMiddle = 0;                          // of the slide
        bool isPlayer = false, isOnSlide = false;
    };
    struct Pair {
        Rider *one, *other;
    };
    void FindRiders();
    void FindPairs(const Rider& player);
    void Part(const Rider& player);
    engine::Vector3 MissingBetween(engine::Vector3 one, engine::Vector3 other, engine::Vector3 side) const;
    void UncoverPlayer(const Rider& player, Rider& rival) const;

    std::vector<Rider> riders;
    std::vector<Rider*> rivals;  // round the player
    std::vector<Pair> pairs;     // that may touch
};

}  // namespace flumeway
