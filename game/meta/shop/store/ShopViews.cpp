#include "game/meta/shop/store/ShopViews.h"

#include "game/foundation/texts/Translate.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

class IAPShopScreen;
class MainMenuScreen;

void ShopViews::GoToShop() {
    NavigationBar::Instance()->Hide(true);
    NavigationBar::Instance()->OpenTab<IAPShopScreen>();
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
