#include "game/ui/race/RaceHud.h"

#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

void RaceHud::Open() {
    const Ref<UIManager> interface = UIManager::Instance();
    if (!interface) return;
    NOT_BUILT_YET();
    interface->CloseCurrent(true);
}

}  // namespace flumeway
