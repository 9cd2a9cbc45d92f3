// Speed changes and bumps of riders that the race world moves: stepped until they are over.
#pragma once

#include "engine/core/Object.h"

#include <vector>

namespace flumeway {

class CharController;

class DotsBotReactions {
public:
    void Reset() { active.clear(); }
    void Add(engine::Ref<CharController> character);
    void Step();

private:
    std::vector<engine::Ref<CharController>> active, stepping;
};

}  // namespace flumeway
