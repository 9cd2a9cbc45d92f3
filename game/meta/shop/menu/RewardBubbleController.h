// The bubble with gems that drifts over the main menu.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class RewardBubbleController : public SingletonMB<RewardBubbleController> {
    COMPONENT_TYPE(RewardBubbleController, SingletonMB<RewardBubbleController>)

public:
    void TryShow();
    void Hide();
};

}  // namespace flumeway
