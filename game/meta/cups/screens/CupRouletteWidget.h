// The card of a world: one of the roulette's carousel, or one that the unlock screen reveals.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/interface/Image.h"

namespace engine {
class ShineEffect;
}

namespace flumeway {

class Grayscale;

class CupRouletteWidget : public engine::Component {
    COMPONENT_TYPE(CupRouletteWidget, engine::Component)

public:
    using Widget = engine::Ref<CupRouletteWidget>;

    engine::Ref<engine::Image> image;
    engine::Ref<engine::ShineEffect> shiny;
    engine::Ref<Grayscale> grayscale;

    bool IsFinishingWidget = false;  // the roulette lands on it in this frame
    engine::Event<Widget> HasReachedTargetPosition;
    engine::Event<Widget> HasFinishedFinalMovement;

    const std::string& WorldId() const { return worldId; }
    void SetId(std::string id);
    void SetImage(engine::Ref<engine::Sprite> sprite) { image->SetSprite(sprite); }
    float Width() const { return Place().Width(); }
    engine::Vector2 Position() const { return Place().AnchoredPosition(); }
    void SetPositionX(float x) { Place().SetAnchoredPosition({x, Position().y}); }

    // In the carousel.
    void Initialize();  // grey, unless its cup is completed
    void SetMove(engine::Vector2 target);
    void StopMove() { mustMove = false; }
    void SetNonFinishingFinalAnimation() { Scale(0, engine::Ease::OutSine); }

    // On the unlock screen.
    void PrepareUnlockReveal();
    engine::TweenHandle PlayUnlockScaleIn();
    engine::TweenHandle PlayUnlockScaleOut() { return Scale(0, engine::Ease::InSine); }

protected:
    void OnFrame() override;
    void OnLateFrame() override;

private:
    engine::RectTransform& Place() const { return *engine::RectTransform::Of(Owner()); }
    engine::TweenHandle Scale(float scale, engine::Ease ease, std::function<void()> then = nullptr);
    void ScaleUpFinalSelection();
    void Shine();
    void StopShine();

    std::string worldId;
    engine::Vector2 targetAnchoredPosition;
    bool mustMove = false;
    bool isScalingUp = false;
    bool isScalingDown = false;
    engine::TweenHandle _scaleHandle;
};

}  // namespace flumeway
