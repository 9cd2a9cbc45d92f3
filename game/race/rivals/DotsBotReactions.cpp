#include "game/race/rivals/DotsBotReactions.h"

#include "game/race/riders/CharController.h"
#include "game/race/simulation/Guarded.h"

#include <algorithm>

namespace flumeway {

void DotsBotReactions::Add(engine::Ref<CharController> character) {
    if (character && std::find(active.begin(), active.end(), character) == active.end()) active.push_back(character);
}

void DotsBotReactions::Step() {
    stepping = active;  // a reaction may add others
    for (const engine::Ref<CharController>& character : stepping) {
        if (character && character->HasDotsReactions())
            Guarded("a rider's reactions", [&] { character->DotsReactionsStep(); });
    }
    std::erase_if(active, [](const engine::Ref<CharController>& character) {
        return !character || !character->HasDotsReactions();
    });
}

}  // namespace flumeway
