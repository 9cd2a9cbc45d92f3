#include "game/features/powerups/hud/FtueOverlay.h"

#include "game/features/powertiers/ui/BuiltParts.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

void FtueOverlay::BeginFtueOverlay(Canvas& screen, SceneObject& gauge) {
    slowMotion = TimeFactor(1, true);
    _ftueAppliedSpeed = 1;
    ApplyFtueSpeed();
    if (!_ftueDimGroup) _ftueDimGroup = &BuiltParts::NewDim("PowerUpGaugeFtueDim", screen.Owner(), settings.dimColor);
    _ftueDimGroup->Owner().SetActive(true);
    _ftueDimFadeHandle.Cancel();
    _ftueDimFadeHandle =
        PartMotions::Fade(_ftueDimGroup, _ftueDimGroup->alpha, 1, settings.fadeSeconds).Unscaled().Start();
    _ftueGaugeCanvas = &BuiltParts::Lift(gauge);
}

void FtueOverlay::TickFtueSlowMotion() {
    if (IsActive()) ApplyFtueSpeed();
}

void FtueOverlay::ApplyFtueSpeed() {
    const Ref<CharController> rider = PlayerController::Rider();
    const bool flies = rider && !rider->IsOnTube() && rider->GetCharacterStatus() != CharacterStatus::InSlingshot;
    const float speed = flies ? settings.airTimeScale : settings.timeScale;
    const bool isNew = std::exchange(_ftueAppliedSpeed, speed) != speed;
    if (isNew) slowMotion.Set(speed);
    // What is left of the last whole step passes first, in many short ones. In the camera's own pace each would count for
    // more, and the view would leap: so until then it keeps to the game's.
    TutorialSlowMotion::Begin(speed, isNew ? speed : settings.cameraTimeScale);
}

void FtueOverlay::End() {
    if (!IsActive()) return;
    slowMotion.End();
    TutorialSlowMotion::End();
    if (_ftueGaugeCanvas) _ftueGaugeCanvas->SetOverrideSorting(false);
    _ftueDimFadeHandle.Cancel();
    if (const Ref<CanvasGroup> dim = _ftueDimGroup)
        _ftueDimFadeHandle = PartMotions::Fade(dim, dim->alpha, 0, settings.fadeSeconds)
                                 .Unscaled()
                                 .OnComplete([=] { dim->Owner().SetActive(false); })
                                 .Start();
}

}  // namespace flumeway
