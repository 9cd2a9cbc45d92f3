// Counters of time, with the units of the chosen language:
//
//     FormatTime("{0}d{1}h", 1, 11)      "1d11h", in German "1T11h", in Japanese "1日11時間"
#pragma once

#include "engine/core/Format.h"

namespace flumeway {

std::string WithLocalUnits(std::string_view pattern);  // a "d", "h", "m" or "s" after a place or a number is a unit

template <class... Values>
std::string FormatTime(std::string_view pattern, const Values&... values) {
    return engine::Format(WithLocalUnits(pattern), values...);
}

}  // namespace flumeway
