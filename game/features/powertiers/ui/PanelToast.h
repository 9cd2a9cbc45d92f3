// What a panel answers when something cannot be bought: the way to the shop, or else a short text.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Label.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class PanelToast : public engine::Component {
    COMPONENT_TYPE(PanelToast, engine::Component)

public:
    engine::Ref<engine::Label> toastText;
    float ToastSeconds = 2;  // whatever the game's time does

    void Show(std::string text);
    bool OpenShopOrShow(CurrencyType lacking);  // true: the shop opens at that currency

protected:
    void OnDisable() override { hiding.Complete(); }

private:
    engine::TweenHandle hiding;
};

}  // namespace flumeway
