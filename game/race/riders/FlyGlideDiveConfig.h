// Tunings of gliding and diving to choose from; one of them can be put over the remote configuration's.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

struct FlyDiveConfigPreset {
    float GlidingSpeed = 0.75f, GlidingGravity = -1;
    float DivingSpeed = 1.5f, DivingGravity = 1;
    static const engine::FieldTable& Fields();
};

class FlyGlideDiveConfig : public engine::DataAsset {
    OBJECT_TYPE(FlyGlideDiveConfig, engine::DataAsset)

public:
    std::vector<FlyDiveConfigPreset> Presets;
};

}  // namespace flumeway
