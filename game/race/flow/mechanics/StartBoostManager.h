// A finger that is held during the countdown charges a boost for the start: the rider shakes harder and harder.
// Letting go loses the charge, and holding too long burns the start out.
#pragma once

#include "engine/async/Tween.h"
#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

namespace engine {
class ParticleSystem;
}

namespace flumeway {

enum class SFXAudioType;
struct StartBoostRemoteConfiguration;

class StartBoostConfiguration : public engine::DataAsset {
    OBJECT_TYPE(StartBoostConfiguration, engine::DataAsset)

public:
    using Template = engine::Ref<engine::SceneObject>;

    Template startBoostBuildUpFX, startBoostBurnOutFX;
    Template _newWaterStartBoostBuildUpPrefab;  // its first two children spray to the right and to the left
    engine::Vector3 startBoostBuildUpPosition;  // of both, under the rider's looks
    float maxShakeForce = 2;                    // units
    float shakeForceIncreaseRate = 0.2f;        // units per second
    float maxBoostDuration = 2;                 // seconds
    SFXAudioType startBoostBuildUpSFX{}, startBoostSFX{}, burnOutSFX{};
    std::string burnedOutText = "Burn Out", startBoostText = "Start Boost";

    static const StartBoostRemoteConfiguration& Remote();
};

class StartBoostManager : public engine::Component {
    COMPONENT_TYPE(StartBoostManager, engine::Component)

public:
    engine::Ref<StartBoostConfiguration> config;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    using Effect = engine::Ref<engine::ParticleSystem>;

    void OnCountDownStarted();
    void OnCountDownFinished();
    void ClearCharge();
    void InitVFX();
    void DestroyVFX();
    Effect AddEffect(const StartBoostConfiguration::Template& effect) const;

    void StartShakeWithIncreasingForce();
    void ApplyShake();
    void ResetPlayerPosition();
    void CancelStartBoost();
    void BurnOut();
    void StartBoostSuccess();

    bool startInput = false;  // the charge is accepted
    bool chargeStarted = false, shakingStarted = false, isHaptic = false, burnedOut = false, startBoostSucceed = false;
    double startTime = 0;                     // of the press
    float touchTime = 0, boostDuration = 0;   // seconds held
    engine::Ref<engine::SceneObject> player;  // the rider's looks
    engine::Vector3 playerOriginalPosition{0, 0.5f, 0};
    Effect burnOutVFX, startBoostBuildUpVFX, startBoostBuildUpRightVFX, startBoostBuildUpLeftVFX;
    float _currentShakeForce = 0;
    engine::TweenHandle _burnOutHandle;
};

}  // namespace flumeway
