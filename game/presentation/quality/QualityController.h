// Chooses the quality level for the device at the start, keeps every camera at what that level allows, and lowers the
// frame rate while nothing happens in the main menu.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/presentation/quality/QualityConfig.h"

namespace engine {
class Scene;
}

namespace flumeway {

class FeatureBase;

// What is laid over a finished picture derives from this. It is off where the device is too weak for it.
class PostProcessLayer : public engine::Component {
    COMPONENT_TYPE(PostProcessLayer, engine::Component)
};

class QualityController : public SingletonMB<QualityController> {
    COMPONENT_TYPE(QualityController, SingletonMB<QualityController>)

public:
    static constexpr int LowestQualityLevel = 0;
    static constexpr float LOW_TIER_MAXIMUM_DELTA_TIME = 0.03f;  // seconds: a slow device falls behind rather than jump
    engine::Ref<QualityConfig> _qualityConfig;

    static int QualityLevel();
    static std::string QualityLevelName();
    static bool PrefersRuntimeLevelBuild() { return QualityLevel() <= LowestQualityLevel; }
    bool IsHdrEnabled() const { return _hdrEnabled; }
    bool IsMsaaEnabled() const { return _msaaEnabled; }

    void SetQualityLevel(int level);  // clamped
    void IncreaseQualityLevel() { SetQualityLevel(QualityLevel() + 1); }
    void DecreaseQualityLevel() { SetQualityLevel(QualityLevel() - 1); }

    void SetTargetFrameRate(int frames) { _baseTargetFrameRate = frames; }  // outside the idle menu

    // What remote configuration asks of devices with so much memory. False where it doesn't speak of this one.
    bool ApplyQualityTier(const FeatureBase& qualityTier);
    void ApplyRuntimeBudget(const FeatureBase& runtimeBudget) { _runtimeBudget = &runtimeBudget; }
    void ApplyCameraSettings();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void ApplyRuntimeSettings(int level);
    void SceneLoaded(engine::Scene*) { ApplyCameraSettings(); }
    static bool IsMainMenuIdle();
    bool IsTouched();  // now or just before: what a finger has set in motion still moves

    static constexpr int _defaultTargetFrameRate = 60;
    float _defaultMaximumDeltaTime = 0;
    bool _hdrEnabled = true, _postProcessingEnabled = true, _msaaEnabled = true;
    int _baseTargetFrameRate = _defaultTargetFrameRate;
    bool _isHdrForcedOff = false, _isPostProcessingForcedOff = false;
    const FeatureBase* _runtimeBudget = nullptr;  // of the feature configuration
    int _appliedTargetFrameRate = -1;
    double _lastTouch = -engine::Infinity;
};

}  // namespace flumeway
