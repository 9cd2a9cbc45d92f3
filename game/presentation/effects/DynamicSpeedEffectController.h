// Effects that follow a speed, mostly the player's: the view's width, speed lines, trails. Each gets a smoothed share
// between a low and a high speed, while a race runs.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/race/riders/ISpeedProvider.h"

namespace flumeway {

class IntertiaRotationConfig;

// The numbers of all of them.
class SlidingEffectsConfig : public engine::DataAsset {
    OBJECT_TYPE(SlidingEffectsConfig, engine::DataAsset)

public:
    struct Follow {  // a share rises from 0 to 1 between two speeds, by so much a second
        float minReferenceSpeed = 0, maxReferenceSpeed = 0, lerpSpeed = 0;
        static const engine::FieldTable& Fields();
    };
    struct Span {
        float min = 0, max = 0;
        static const engine::FieldTable& Fields();
    };
    bool useGlobalReferenceSpeed = false, useGlobalLerpSpeed = false;  // of `global`, for all
    Follow global, speedLines, fov, playerAnimation, playerParticles;
    engine::Ref<IntertiaRotationConfig> PlayerOpenTubeConfig, playerClosedTubeConfig, defaultConfig;
    Span SpeedLinesParticlesCount, SpeedLinesParticlesSpeed, Fov, PlayerAnimationSpeed;
    Span PlayerParticlesScale, PlayerParticlesTrailTime, PlayerParticlesTextureSpeed;

    Follow Resolve(const Follow& own) const;
};

class DynamicSpeedEffectController : public engine::Component {
    OBJECT_TYPE(DynamicSpeedEffectController, engine::Component)

public:
    engine::Ref<SlidingEffectsConfig> _config;
    bool _usePlayerSpeed = false;

    static bool SpeedGatedVisualsEnabled();  // off: no such effect is applied
    static void SetSpeedGatedVisualsEnabled(bool on);
    void Init(engine::Ref<ISpeedProvider> provider) { speedProvider = provider; }
    float TargetLerp() const;
    float SpeedLerp() const { return currentLerp; }
    virtual bool IsEffectActive() const;
    void DeactivateAndClear();

protected:
    virtual SlidingEffectsConfig::Follow GetFollow() const = 0;
    virtual void SetEffect() = 0;  // from SpeedLerp
    virtual void ClearEffect() {}
    virtual void OnRaceStart();
    virtual void OnGameCompleted() { DeactivateAndClear(); }
    virtual void OnRestartLevel() { DeactivateAndClear(); }
    virtual void OnCountDownStart() { DeactivateAndClear(); }
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    engine::Ref<ISpeedProvider> speedProvider;
    bool isRaceActive = false;
    float currentLerp = 0;
};

}  // namespace flumeway
