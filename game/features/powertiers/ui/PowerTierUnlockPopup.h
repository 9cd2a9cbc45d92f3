// Celebrates a new tier, piece by piece. A tap shows all at once; the next one closes it.
#pragma once

#include "engine/async/Routine.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/ui/views/UIView.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class PowerTierUnlockPopup : public UIPopup {
    COMPONENT_TYPE(PowerTierUnlockPopup, UIPopup)

public:
    engine::Ref<engine::ParticleSystem> _confettiTop;
    engine::Ref<engine::ParticleSystem> _confettiBottom;
    engine::Ref<engine::SceneObject> _iconRoot;
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::SceneObject> _title;
    engine::Ref<engine::Label> _tierLineText;
    engine::Ref<engine::Label> _titleText;
    engine::Ref<engine::SceneObject> _description;
    engine::Ref<engine::Label> _descriptionText;
    engine::Ref<engine::SceneObject> _continueButton;

    void SetTier(int tier, engine::Ref<engine::Sprite> icon, std::string description);
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnPopupClicked();

private:
    engine::Routine Reveal();
    void Pop(engine::Ref<engine::SceneObject> part, float seconds);

    engine::RoutineHandle reveal;
    MotionGroup _revealMotions;
};

}  // namespace flumeway
