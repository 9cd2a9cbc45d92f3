// What the shop sells, and every way to pay for it.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <functional>

namespace flumeway {

class IAPShopManager : public SingletonMB<IAPShopManager> {
    COMPONENT_TYPE(IAPShopManager, SingletonMB<IAPShopManager>)

public:
    // False: another purchase or advertisement runs, and `onResult` is never called.
    bool Buy(const std::string& productId, std::function<void(bool success)> onResult);
};

}  // namespace flumeway
