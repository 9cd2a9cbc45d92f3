// Carries a racer along an arc to a chosen place; nothing else moves it meanwhile. Bots fly a little differently each
// time, so that they don't fly as one.
#pragma once

#include "engine/async/Tween.h"

#include <optional>

namespace engine {
class SceneObject;
}

namespace flumeway {

class GuidedFlight {
public:
    struct Plan {
        engine::Vector3 end;
        float duration = 0;  // seconds; 0: as long as the way asks for
        float arcScale = 1;  // 0: a straight line
        engine::Ease ease = engine::Ease::InOutSine;
        std::optional<int> botStream;  // of chance; none for the player
    };

    // `arrived` is not called when the flight is cancelled.
    void Start(engine::SceneObject& container, Plan plan, std::function<void()> arrived);
    void Cancel() { tween.Cancel(); }
    void Hold(bool isHeld) { tween.SetSpeed(isHeld ? 0.0f : 1.0f); }  // in the air
    static int RacerNumber(int stream);  // for what shall differ from racer to racer, but not from race to race

private:
    struct Arc {
        engine::Vector3 start, end, middle;
        float peak = 0;
        bool isCurved = false;  // through `middle`
        engine::Vector3 At(float t) const;
    };
    static void Vary(Arc& arc, float& duration, const Plan& plan);
    engine::TweenHandle tween;
};

}  // namespace flumeway
