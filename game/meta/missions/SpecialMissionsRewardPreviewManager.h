// The stage on which the event's final reward is shown.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class SpecialMissionsRewardPreviewManager : public SingletonMB<SpecialMissionsRewardPreviewManager> {
    COMPONENT_TYPE(SpecialMissionsRewardPreviewManager, SingletonMB<SpecialMissionsRewardPreviewManager>)

public:
    bool isTouchingPreviewZone = false;

protected:
    void OnStart() override;
};

}  // namespace flumeway
