#include "game/meta/shop/meter/RVMeterController.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(RVMeterAreaController, _text)
FIELDS(RVMeterAreaModel, Multiplier, RvMeterAreaController)
FIELDS(RVMeterController, RvMeterAreasModels, arrowRectTransform, containerRect)

void RVMeterAreaController::Init(int multiplier) { _text->SetText(Format("x{0}", multiplier)); }

void RVMeterAreaController::Highlight() {
    constexpr float HIGHLIGHT_SCALE = 1.2f, HIGHLIGHT_DURATION = 0.3f;
    StopHighlight();
    _textAnimationHandle = ScaleTo(_text->Owner(), HIGHLIGHT_SCALE, HIGHLIGHT_DURATION)
                               .Ease(Ease::InOutSine)
                               .Loops(-1, LoopType::Yoyo)
                               .Start();
}

void RVMeterAreaController::StopHighlight() {
    _textAnimationHandle.Cancel();
    SetScale(_text->Owner(), 1);
}

void RVMeterController::OnStart() {
    if (RvMeterAreasModels.empty()) {
        Log::Error("RvMeterAreasModels list is null or empty.");
        return SetEnabled(false);
    }
    for (const RVMeterAreaModel& area : RvMeterAreasModels)
        if (area.RvMeterAreaController) area.RvMeterAreaController->Init(area.Multiplier);
    const float width = (containerRect ? containerRect.Get() : RectTransform::Of(Owner()))->Width();
    if (width <= 0) {
        Log::Warning("Container width is {0}. Ensure layout is calculated.", width);
        return Owner().SetActive(false);
    }
    _areaWidth = width / float(RvMeterAreasModels.size());
    MoveArrow(0);
    const float seconds = FeatureManager::Configuration().rvMeterRemoteConfig.Config().MeterMoveTime;
    _arrowMovementHandle = Tween(0.0f, width, seconds, [this](float x) { MoveArrow(x); })
                               .Ease(Ease::InOutQuint)
                               .Loops(-1, LoopType::Yoyo)
                               .Link(*this)
                               .Start();
}

void RVMeterController::MoveArrow(float x) {
    if (!IsActiveAndEnabled()) return;
    arrowRectTransform->SetAnchoredPosition({x, arrowRectTransform->AnchoredPosition().y});
    CheckCurrentArea(x);
}

void RVMeterController::CheckCurrentArea(float x) {
    const size_t index = size_t(Clamp(int(x / _areaWidth), 0, int(RvMeterAreasModels.size()) - 1));
    if (RvMeterAreasModels[index].Multiplier == currentMultiplier) return;
    _currentAreaIndex = index;
    currentMultiplier = RvMeterAreasModels[index].Multiplier;
    OnMultiplierChanged.Raise(currentMultiplier);
}

void RVMeterController::PauseAndSelectCurrentMultiplier() {
    _arrowMovementHandle.SetSpeed(0);
    HighlightCurrentArea();
}
void RVMeterController::Pause() {
    _arrowMovementHandle.SetSpeed(0);
    StopAreasHighlight();
}
void RVMeterController::ResumeMovement() {
    _arrowMovementHandle.SetSpeed(1);
    StopAreasHighlight();
}

void RVMeterController::HighlightCurrentArea() {
    if (_currentAreaIndex >= RvMeterAreasModels.size()) return Log::Warning("Current area index is out of bounds.");
    if (const auto area = RvMeterAreasModels[_currentAreaIndex].RvMeterAreaController) area->Highlight();
}

void RVMeterController::StopAreasHighlight() {
    for (const RVMeterAreaModel& area : RvMeterAreasModels)
        if (area.RvMeterAreaController) area.RvMeterAreaController->StopHighlight();
}

}  // namespace flumeway
