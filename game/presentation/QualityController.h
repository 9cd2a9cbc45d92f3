// Chooses the quality level for the device and the frame rate for what happens on the screen.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class FeatureBase;

class QualityController : public SingletonMB<QualityController> {
    COMPONENT_TYPE(QualityController, SingletonMB<QualityController>)

public:
    const FeatureBase* runtimeBudget = nullptr;  // of the feature configuration; the boot sets it
    bool hdrEnabled = true, msaaEnabled = true;

    bool ApplyQualityTier(const FeatureBase& qualityTier);  // whether it overrides the device's own
    static std::string QualityLevelName();
};

}  // namespace flumeway
