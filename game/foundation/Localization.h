// The texts that the player reads, by key, in the chosen language.
#pragma once

#include "engine/async/Task.h"

#include <string>

namespace flumeway {

struct Localization {
    static engine::Task<> SetLanguageAsync(std::string code);
};

}  // namespace flumeway
