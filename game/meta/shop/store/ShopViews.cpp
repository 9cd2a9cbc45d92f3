#include "game/meta/shop/store/ShopViews.h"

#include "game/foundation/texts/Translate.h"
#include "game/race/flow/phases/DataManager.h"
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

Tween ShopViews::Scale(Part part, Vector3 from, Vector3 to, float seconds) {
    return Tween(from, to, seconds, [part](Vector3 scale) { part->SetLocalScale(scale); }).Link(part);
}

Tween ShopViews::PopIn(Part part, float seconds) {
    part->SetLocalScale(Vector3::Zero());
    return Scale(part, Vector3::Zero(), Vector3::One(), seconds);
}

Tween ShopViews::MoveY(Part part, float by, float seconds) {
    const Ref<RectTransform> rect = RectTransform::Of(*part);
    const Vector2 from = rect->AnchoredPosition();
    return Tween(from, from + Vector2(0, by), seconds, [rect](Vector2 place) { rect->SetAnchoredPosition(place); })
        .Link(part);
}

Tween ShopViews::Fade(Ref<Graphic> graphic, float from, float to, float seconds) {
    return Tween(from, to, seconds, [graphic](float alpha) { graphic->SetColor({1, 1, 1, alpha}); }).Link(graphic);
}

int ShopViews::RaceIndex() { return DataManager::GetRaceSettings().RaceNum + 1; }

std::string ShopViews::NotEnough(CurrencyType lacking) {
    return lacking == CurrencyType::Gems    ? Translate("NOT_ENOUGH_GEMS")
           : lacking == CurrencyType::Coins ? Translate("NOT_ENOUGH_COINS")
                                            : "";
}

}  // namespace flumeway
