/*
 * Gives the singleton an empty field list and holds the bodies of its calls. Its two queries
 * return neutral values: 1, which leaves a product unchanged, and false.
 */
#include "game/race/flow/SmartBotRubberBanding.h"

#include "engine/core/Log.h"

#include "game/race/riders/BotController.h"

namespace flumeway {

FIELDS(SmartBotRubberBanding)

void SmartBotRubberBanding::Activate() { NOT_BUILT_YET(); }
void SmartBotRubberBanding::Deactivate() { NOT_BUILT_YET(); }
void SmartBotRubberBanding::RecordRaceResult(bool) { NOT_BUILT_YET(); }
float SmartBotRubberBanding::GetBumpForceMultiplier(engine::Ref<BotController>) const {
    NOT_BUILT_YET();
    return 1;
}
bool SmartBotRubberBanding::IsStreakChaser(engine::Ref<BotController>) const {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
