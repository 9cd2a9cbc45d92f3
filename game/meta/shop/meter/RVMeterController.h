// A bar of multipliers with an arrow that sweeps over it, beside a button for a rewarded video. Its owner stops the
// arrow at the press, and applies the multiplier after the video.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/interface/Label.h"

namespace flumeway {

class RVMeterAreaController : public engine::Component {
    COMPONENT_TYPE(RVMeterAreaController, engine::Component)

public:
    engine::Ref<engine::Label> _text;

    void Init(int multiplier);
    void Highlight();
    void StopHighlight();

private:
    engine::TweenHandle _textAnimationHandle;
};

struct RVMeterAreaModel {
    int Multiplier = 0;
    engine::Ref<RVMeterAreaController> RvMeterAreaController;  // may be none
    static const engine::FieldTable& Fields();
};

class RVMeterController : public engine::Component {
    COMPONENT_TYPE(RVMeterController, engine::Component)

public:
    std::vector<RVMeterAreaModel> RvMeterAreasModels;       // from the left, all equally wide
    engine::Ref<engine::RectTransform> arrowRectTransform;  // anchored at the bar's left end
    engine::Ref<engine::RectTransform> containerRect;       // the bar; none: its own rectangle
    engine::Event<int> OnMultiplierChanged;

    int CurrentMultiplier() const { return currentMultiplier; }  // 0 before its start
    bool IsPlaying() const { return _arrowMovementHandle.IsActive(); }
    void PauseAndSelectCurrentMultiplier();
    void Pause();
    void ResumeMovement();

protected:
    void OnStart() override;

private:
    void MoveArrow(float x);
    void CheckCurrentArea(float x);
    void HighlightCurrentArea();
    void StopAreasHighlight();

    float _areaWidth = 0;
    int currentMultiplier = 0;
    size_t _currentAreaIndex = 0;
    engine::TweenHandle _arrowMovementHandle;
};

}  // namespace flumeway
