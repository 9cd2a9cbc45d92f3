// The race flow's handle on one bot.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class BotController : public engine::Component {
    COMPONENT_TYPE(BotController, engine::Component)
};

}  // namespace flumeway
