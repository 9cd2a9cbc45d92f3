#include "game/presentation/quality/QualityController.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/system/Machine.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"

namespace flumeway {

using namespace engine;

FIELDS(PostProcessLayer)
FIELDS(QualityController, _qualityConfig)

int QualityController::QualityLevel() { return Quality::Level(); }
std::string QualityController::QualityLevelName() { return std::string(Quality::NameOf(Quality::Level())); }

void QualityController::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    _defaultMaximumDeltaTime = Time::MaximumDelta();
    if (_qualityConfig) SetQualityLevel(_qualityConfig->GetAndroidLevel());
}

void QualityController::OnEnable() { Listen(Scenes::Loaded(), &QualityController::SceneLoaded); }

void QualityController::SetQualityLevel(int level) {
    Quality::SetLevel(level);
    ApplyRuntimeSettings(Quality::Level());
    GraphicsStateWarmup::WarmUpCurrentQuality();
}

void QualityController::ApplyRuntimeSettings(int level) {
    Time::SetTargetFrameRate(_baseTargetFrameRate);
    _appliedTargetFrameRate = _baseTargetFrameRate;
    const bool isLowest = level <= LowestQualityLevel;
    Time::SetMaximumDelta(isLowest ? LOW_TIER_MAXIMUM_DELTA_TIME : _defaultMaximumDeltaTime);
    _hdrEnabled = !isLowest && !_isHdrForcedOff;
    _postProcessingEnabled = !isLowest && !_isPostProcessingForcedOff;
    _msaaEnabled = level >= Quality::Count() - 1;
    RenderPipelineSwitch::ApplyTier(_hdrEnabled, _msaaEnabled);
    ApplyCameraSettings();
}

void QualityController::ApplyCameraSettings() {
    for (const Ref<Camera>& camera : Camera::All(true)) {
        if (camera->target) continue;
        camera->allowHighRange = _hdrEnabled;
        camera->allowAntiAliasing = _msaaEnabled;
    }
    for (const Ref<PostProcessLayer>& layer : Scenes::FindComponents<PostProcessLayer>(true))
        if (layer->IsEnabled() != _postProcessingEnabled) layer->SetEnabled(_postProcessingEnabled);
}

bool QualityController::ApplyQualityTier(const FeatureBase& qualityTier) {
    if (!qualityTier) return false;
    const auto& record = dynamic_cast<const QualityTierRemoteConfig&>(*qualityTier.Record());
    if (!QualityTier::IsInMemoryBand(Machine::MemoryMegabytes(), record.MinSystemMemoryMb, record.MaxSystemMemoryMb))
        return false;
    // Our picture needs neither, so these two change nothing until a camera has a layer or a range to give up.
    _isHdrForcedOff = record.DisableHdr;
    _isPostProcessingForcedOff = record.DisablePostProcessing;
    _baseTargetFrameRate = QualityTier::TargetFrameRate(_defaultTargetFrameRate, record.TargetFrameRate);
    ApplyRuntimeSettings(Quality::Level());
    return true;
}

void QualityController::OnFrame() {
    int menuRate = 0;
    if (_runtimeBudget && *_runtimeBudget)
        menuRate = dynamic_cast<const RuntimeBudgetRemoteConfig&>(*_runtimeBudget->Record()).MenuTargetFrameRate;
    const int wanted = RuntimeBudget::TargetFrameRate(_baseTargetFrameRate, menuRate,
                                                      menuRate >= 1 && !IsTouched() && IsMainMenuIdle());
    if (wanted == _appliedTargetFrameRate) return;
    _appliedTargetFrameRate = wanted;
    Time::SetTargetFrameRate(wanted);
}

bool QualityController::IsTouched() {
    constexpr double SecondsToRest = 3;
    if (!Input::Touches().empty()) _lastTouch = Time::UnscaledNow();
    return Time::UnscaledNow() - _lastTouch < SecondsToRest;
}

bool QualityController::IsMainMenuIdle() {
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<LevelManager> level = LevelManager::Registered();
    if (!GameManager::IsMainMenuActive() || GameManager::GameStarted() || !game || game->GameInitialized || !level ||
        !level->IsLoaded())
        return false;
    const Ref<LoadingView> cover = LoadingView::Registered();
    return !cover || !cover->IsActiveAndEnabled();
}

}  // namespace flumeway
