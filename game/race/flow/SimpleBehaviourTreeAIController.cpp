/*
 * Gives the component an empty field list and a body to its overridable check for high detail.
 */
#include "game/race/flow/SimpleBehaviourTreeAIController.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(SimpleBehaviourTreeAIController)

bool SimpleBehaviourTreeAIController::DotsUseHighDetail() const {
    NOT_BUILT_YET();
    return true;
}

}  // namespace flumeway
