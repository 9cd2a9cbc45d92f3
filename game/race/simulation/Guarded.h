// Code of one racer or one trigger that fails is logged and leaves the others' step alone.
#pragma once

#include "engine/core/Log.h"

namespace flumeway {

template <typename Call>
void Guarded(std::string_view origin, Call call) {
    try {
        call();
    } catch (...) { engine::Log::CurrentException(origin); }
}

}  // namespace flumeway
