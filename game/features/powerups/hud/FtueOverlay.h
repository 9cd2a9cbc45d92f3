// What the race's tutorials stand on: the screen dims, the game all but stops, and only the gauge stays lit.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"

namespace flumeway {

class FtueOverlay {
public:
    struct Settings {
        engine::Color dimColor;
        float timeScale = 1;
        float airTimeScale = 1;  // while the player flies
        float cameraTimeScale = 1;
        float fadeSeconds = 0;
    };
    Settings settings;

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
