// Short changes of the gameplay camera's field of view at moments of a race.
#pragma once

#include "engine/async/Tween.h"
#include "engine/data/DataAsset.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

enum class AnimatedFOVType { Jump = 0, Obstacles = 1, Speed_Boost = 2, FinalJump = 3, RaceStart = 4, Diving = 5 };
ENUM_NAMES(AnimatedFOVType, Jump, Obstacles, Speed_Boost, FinalJump, RaceStart, Diving)

float WideTubeFieldOfView();  // what wide slides multiply every field of view by
// Vertical degrees. Pictures narrower than 9 : 16 show as much to the sides.
float FieldOfViewIn(float aspect, float fieldOfView);

class FovManager : public SingletonMB<FovManager> {
    COMPONENT_TYPE(FovManager, SingletonMB<FovManager>)

public:
    virtual bool IsEnabled() const = 0;
    virtual void DoAnimatedFOV(AnimatedFOVType type) = 0;
    virtual void StopAnimatedFOV() = 0;  // eases back
    virtual void Kill() = 0;             // back at once
};

struct AnimatedFOVvalues {
    bool IsEnabled = true;
    flumeway::AnimatedFOVType animatedFOVType{};
    engine::Ease EaseMode = engine::Ease::OutQuad;
    float EaseDuration = 0.5f;
    float FOVValue = 0;           // degrees
    float StopAfterXSeconds = 0;  // 0: only when it is told to
    static const engine::FieldTable& Fields();
};

class AnimatedFOVConfig : public engine::DataAsset {
    OBJECT_TYPE(AnimatedFOVConfig, engine::DataAsset)

public:
    float stopEaseDuration = 0.5f;
    engine::Ease stopEaseMode = engine::Ease::OutQuad;
    std::vector<AnimatedFOVvalues> animatedFOVvalues;

    const AnimatedFOVvalues* GetAnimatedFOVvalues(AnimatedFOVType type) const;  // the first that is on; null: none
};

class AnimatedFOVManager : public FovManager {
    COMPONENT_TYPE(AnimatedFOVManager, FovManager)

public:
    engine::Ref<AnimatedFOVConfig> Config;

    bool IsEnabled() const override { return true; }
    void DoAnimatedFOV(AnimatedFOVType type) override;
    void StopAnimatedFOV() override;
    void Kill() override;

protected:
    void OnStart() override;

private:
    engine::TweenHandle Move(float to, float duration, engine::Ease ease, std::function<void()> then = nullptr);
    engine::TweenHandle _doAnimatedFovHandle, _stopAnimatedFovHandle, _stopTimer;
};

}  // namespace flumeway
