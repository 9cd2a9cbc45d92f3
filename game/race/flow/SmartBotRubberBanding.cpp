#include "game/race/flow/SmartBotRubberBanding.h"

#include "game/race/riders/BotController.h"

namespace flumeway {

FIELDS(SmartBotRubberBanding)

bool SmartBotRubberBanding::IsStreakChaser(engine::Ref<BotController>) const {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
