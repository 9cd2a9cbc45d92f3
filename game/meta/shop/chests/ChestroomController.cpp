#include "game/meta/shop/chests/ChestroomController.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(ChestroomController)

int ChestroomController::KeysCount() const {
    NOT_BUILT_YET();
    return 0;
}
bool ChestroomController::CanSpawnKey() const {
    NOT_BUILT_YET();
    return false;
}
void ChestroomController::OpenWhenClear(std::string_view) { NOT_BUILT_YET(); }

}  // namespace flumeway
