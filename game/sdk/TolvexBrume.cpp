#include "game/sdk/TolvexBrume.h"

#include "engine/core/Log.h"

namespace flumeway {

void TolvexBrume::LogException(std::exception_ptr error) {
    NOT_BUILT_YET();
    engine::Log::Exception(error, "a report to the maker");
}

}  // namespace flumeway
