/*
 * Registers the component without fields; Init is a placeholder that keeps none of its arguments.
 */
#include "game/presentation/InertiaRotation.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(InertiaRotation)

void InertiaRotation::Init(engine::Ref<CharController>, engine::Ref<engine::SceneObject>, engine::Ref<PathFollower>) { NOT_BUILT_YET(); }

}  // namespace flumeway
