// Small sparkles, gold and white in turn, that fly out of a place.
#pragma once

#include "engine/interface/Image.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

struct SparkleFlight {  // of one: it grows, then shrinks while it slows down
    static constexpr float FlySeconds = 0.55f;

    engine::Vector2 from;
    engine::Vector2 to;
    float size = 1;   // its largest scale
    float delay = 0;  // seconds
    float growSeconds = 0.18f;
    float spin = 0;  // degrees
    engine::TweenClock clock = engine::TweenClock::Scaled;

    static engine::Vector2 Direction(size_t index, size_t count);  // evenly round, with some jitter
    void Start(engine::Image& sparkle, size_t index, MotionGroup& motions) const;
};

class PowerSparkleBurst : public engine::Component {
    COMPONENT_TYPE(PowerSparkleBurst, engine::Component)

public:
    std::vector<engine::Ref<engine::Image>> sparkles;  // below it, anchored at its middle

    void Play(const engine::RectTransform& target);  // also while the game is paused
    void Stop();

protected:
    void OnDisable() override { Stop(); }

private:
    MotionGroup _motions;
};

}  // namespace flumeway
