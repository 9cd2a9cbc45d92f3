// One product in the shop. It knows only the id; a daily deal also
// shows whether it can be claimed, or how long until then.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/interface/ShineEffect.h"

namespace flumeway {

class RisingToast;

class IAPShopItemWidget : public engine::Component {
    COMPONENT_TYPE(IAPShopItemWidget, engine::Component)
public:
    void TryBuy();
    void Refresh();
    bool IsDailyDealWidget() const { return productId.starts_with("deal"); }

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void OnBuyResult(bool isBought);
    void OnShopBusy(bool isBusy);
    void Release();  // the button can be pressed again
    void OnVideoLoaded(bool) { Refresh(); }
    void TrySetDealsInfo(bool isRvCurrencyDeal);
    engine::Routine CountDown();

    // From the template; all but the button may be none.
    std::string productId;
    engine::Ref<engine::Label> priceText, quantityText, dealText;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::SceneObject> notification, adIcon, noVideoIcon;
    engine::Ref<engine::ShineEffect> uiShiny;
    engine::Ref<RisingToast> cantBuyToast;

    bool isWaiting = false;  // for the end of its purchase
};

}  // namespace flumeway
