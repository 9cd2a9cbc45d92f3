// A short word beside what was touched: it floats up and fades. One at a time; it never leaves the screen.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class UITooltip : public SingletonMB<UITooltip> {
    COMPONENT_TYPE(UITooltip, SingletonMB<UITooltip>)

public:
    bool IsShowing() const;
    void ShowTooltip(const std::string& text, engine::Ref<engine::RectTransform> parent, engine::Vector2 localPosition);
    void HideTooltip();

protected:
    void OnCreate() override;
    void OnDestroy() override { _tooltipMotions.Kill(); }

private:
    void ClampInside(engine::RectTransform& container) const;
    void FadeOut();

    engine::Ref<engine::CanvasGroup> descriptionToasterCanvasGroup;  // of the tooltip
    engine::Ref<engine::Label> descriptionToasterDescriptionText;
    float _duration = 1;  // seconds of the way up

    MotionGroup _tooltipMotions;
    engine::Ref<engine::RectTransform> _descriptionToasterRectTransform;
    engine::Ref<engine::SceneObject> _tooltipHomeParent;
};

}  // namespace flumeway
