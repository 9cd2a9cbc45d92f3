#include "game/meta/shop/store/IAPShopManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(IAPShopManager)

bool IAPShopManager::Buy(const std::string&, std::function<void(bool)>) {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
