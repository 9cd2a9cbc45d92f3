// The tuning of flight routes: one data asset, loaded when a race needs it.
#pragma once

#include "engine/data/DataAsset.h"

namespace flumeway {

class FlyingRouteRules : public engine::DataAsset {
    OBJECT_TYPE(FlyingRouteRules, engine::DataAsset)

public:
    static void StartLoad();  // unless it is there, or coming
};

}  // namespace flumeway
