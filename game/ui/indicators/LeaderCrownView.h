// The crown over whoever leads. Hidden, it stays for a second in which it leaves; shown again meanwhile, it stays.
#pragma once

#include "engine/async/Task.h"
#include "engine/scene/Component.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class LeaderCrownView : public engine::Component {
    COMPONENT_TYPE(LeaderCrownView, engine::Component)

public:
    engine::Ref<engine::Animator> _animator;  // with the flag "Enabled" and the states "Crown_Appear" and "Crown_Idle"
    engine::Ref<engine::ParticleSystem> _appearanceFx, _disappearanceFx, _idleFx;  // all of these may be missing

    void SetShown(bool shown);
    bool IsShown() const { return _isShown; }

protected:
    void OnEnable() override { ApplyAnimatorState(true); }

private:
    void ApplyAnimatorState(bool atOnce) const;
    engine::Task<> DeactivateLater(int requestId, engine::CancelToken life);
    bool _isShown = false;
    int _hideRequestId = 0;  // rises with each change: only the latest wish may deactivate it
    bool _hideScheduled = false;
};

class LeaderCrownSpin : public engine::Component {
    COMPONENT_TYPE(LeaderCrownSpin, engine::Component)

public:
    float _speed = 1;
    engine::Vector3 _eulerAngles;  // degrees per second at speed 1, also while the game is paused

protected:
    void OnFrame() override;
};

}  // namespace flumeway
