/*
 * Registers the component without fields; its one query is a placeholder answering false.
 */
#include "game/presentation/KoOnScreenPresenter.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(KoOnScreenPresenter)

bool KoOnScreenPresenter::IsTrackingSpecialKo(engine::Ref<CharController>) const {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
