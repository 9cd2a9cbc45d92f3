// Watches the older count of coins, which the data manager keeps, and tells the game when it changes.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class MoneyControl : public engine::Component {
    COMPONENT_TYPE(MoneyControl, engine::Component)
protected:
    void OnStart() override;
    void OnFrame() override;

private:
    int lastMoney = 0;
};

}  // namespace flumeway
