// A popup that celebrates something piece by piece: its icon, confetti, a title and a description, at last the button
// that closes it. A tap shows the rest at once; the next one closes it.
#pragma once

#include "engine/async/Routine.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/ui/views/UIView.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class RevealPopup : public UIPopup {
    COMPONENT_TYPE(RevealPopup, UIPopup)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnPopupClicked();

protected:
    using Object = engine::Ref<engine::SceneObject>;
    virtual Object Icon() const = 0;

private:
    engine::Routine Reveal();
    void Pop(const Object& part, float seconds);
    void SkipReveal();

    engine::Ref<engine::ParticleSystem> _confettiTop, _confettiBottom;
    Object _title, _description, _continueButton;
    engine::Ref<engine::Button> _backgroundButton;  // takes the taps before the other one is there

    engine::RoutineHandle reveal;
    MotionGroup _revealMotions;
};

}  // namespace flumeway
