// Behind the advertisement banner. Pages of the interface end above it.
#pragma once

#include "engine/interface/Image.h"

namespace flumeway {

class BannerBackground : public engine::Component {
    COMPONENT_TYPE(BannerBackground, engine::Component)

public:
    engine::Ref<engine::Image> background;
};

}  // namespace flumeway
