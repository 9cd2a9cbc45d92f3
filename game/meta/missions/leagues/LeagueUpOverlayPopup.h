// Announces a new rank, piece by piece. A tap shows the rest at once; the next one closes it.
#pragma once

#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/ui/views/UIView.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class LeaguesRankView;
struct LeaguesRankData;

class LeagueUpOverlayPopup : public UIPopup {
    COMPONENT_TYPE(LeagueUpOverlayPopup, UIPopup)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void SetLeague(const LeaguesRankData& rank);
    void OnPopupClicked();

private:
    using Object = engine::Ref<engine::SceneObject>;

    engine::Routine Reveal();
    void Pop(const Object& part, float seconds);
    void SkipReveal();
    void CompleteReveal();

    engine::Ref<LeaguesRankView> _leaguesRankView;
    engine::Ref<engine::Image> _raysImage;
    engine::Ref<engine::ParticleSystem> _confettiTop, _confettiBottom;
    Object _leagueIcon, _title, _description, _continueButton;
    engine::Ref<engine::Button> _backgroundButton;

    MotionGroup _revealMotions;
    engine::RoutineHandle reveal;
    bool _revealCompleted = false;
};

}  // namespace flumeway
