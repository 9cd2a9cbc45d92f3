// While the animator beside it is in one state, blends from one idle variant to another every few seconds.
#pragma once

#include "engine/picture/Animator.h"

namespace flumeway {

class IdleVariationRandomizer : public engine::Component {
    COMPONENT_TYPE(IdleVariationRandomizer, engine::Component)

public:
    std::string state = "idle";
    std::string parameterName = "IdleVariation";  // of the animator: the variant's number
    int variantCount = 5;
    float minInterval = 4;  // seconds
    float maxInterval = 5;
    float blendDuration = 0.35f;
    bool pickAdjacentOnly = true;  // the next or the previous variant, not any

    int PickVariant() const;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void EnterState();
    void PickNext();

    engine::Ref<engine::Animator> animator;
    bool isInState = false;
    float _timer = 0, _interval = 0, _target = 0;
    int _lastPick = -1;  // kept when the state is left and entered again
};

}  // namespace flumeway
