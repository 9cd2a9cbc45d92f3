/*
 * Answers a purchase that the player cannot afford. OpenShopOrShow leads to the shop if that is
 * enabled at the current level and its tab is unlocked; otherwise it shows a text that hides
 * itself.
 */
#include "game/features/powertiers/ui/PanelToast.h"

#include "game/features/powertiers/PowerTiersText.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/navigation/NavigationTab.h"

namespace flumeway {

using namespace engine;

FIELDS(PanelToast, toastText, ToastSeconds)

void PanelToast::Show(std::string text) {
    Owner().SetActive(true);
    toastText->SetText(std::move(text));
    // Without this the earlier countdown would hide the new text too soon: shown at 0 and again at
    // 1.5 seconds, it stays until 3.5.
    hiding.Cancel();
    hiding = After(
        ToastSeconds, *this, [this] { Owner().SetActive(false); }, TweenClock::Unscaled);
}

bool PanelToast::OpenShopOrShow(CurrencyType lacking) {
    NavigationBar& bar = *NavigationBar::Instance();
    if (!FeatureManager::Configuration().Shop.Config().IsUiEnabled(FeatureManager::CurrentLevel()) ||
        !bar.FindTab<IAPShopScreen>()->IsUnlocked()) {
        Show(PowerTiersText::GetNotEnough(lacking));
        return false;
    }
    bar.OpenTab<IAPShopScreen>();
    if (const Ref<IAPShopScreen> shop = IAPShopScreen::Loaded()) shop->Focus(lacking);
    return true;
}

}  // namespace flumeway
