#include "game/meta/shop/store/ShopViews.h"

#include "game/foundation/texts/Translate.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

class MainMenuScreen;

void ShopViews::GoToShop() {
    NavigationBar::Instance()->Hide(true);
    NavigationBar::Instance()->OpenTab<IAPShopScreen>();
}

void ShopViews::ReturnToShop() {
    if (const Ref<IAPShopScreen> shop = IAPShopScreen::Loaded()) shop->KeepPlace();
    GoToShop();
}

void ShopViews::GoToMainMenu() {
    NavigationBar::Instance()->Hide(true);
    NavigationBar::Instance()->OpenTab<MainMenuScreen>();
}

std::string ShopViews::NotEnough(CurrencyType lacking) {
    return lacking == CurrencyType::Gems    ? Translate("NOT_ENOUGH_GEMS")
           : lacking == CurrencyType::Coins ? Translate("NOT_ENOUGH_COINS")
                                            : "";
}

}  // namespace flumeway
