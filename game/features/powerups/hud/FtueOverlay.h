// What the race's tutorials stand on: the screen dims, the game all but stops, and only the gauge stays lit.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"

namespace flumeway {

class FtueOverlay {
public:
    engine::Color _ftueDimColor{0, 0, 0, 0.7f};
    float _ftueTimeScale = 0.02f;
    float _ftueAirTimeScale = 0.1f;  // while the player flies
    float _ftueCameraTimeScale = 0.3f;
    float _ftueDimFadeDuration = 0.25f;  // seconds
    static const engine::FieldTable& Fields();

    void BeginFtueOverlay(engine::Canvas& screen, engine::SceneObject& gauge);
    void TickFtueSlowMotion();
    void End();
    bool IsActive() const { return slowMotion.IsOn(); }

private:
    void ApplyFtueSpeed();

    engine::TimeFactor slowMotion;
    float _ftueAppliedSpeed = 0;
    engine::Ref<engine::CanvasGroup> _ftueDimGroup;
    engine::Ref<engine::Canvas> _ftueGaugeCanvas;
    engine::TweenHandle _ftueDimFadeHandle;
};

}  // namespace flumeway
