/*
 * Defines SetLanguageAsync as a coroutine that returns no value.
 */
#include "game/foundation/Localization.h"

#include "engine/core/Log.h"

namespace flumeway {

engine::Task<> Localization::SetLanguageAsync(std::string) {
    NOT_BUILT_YET();
    co_return;
}

}  // namespace flumeway
