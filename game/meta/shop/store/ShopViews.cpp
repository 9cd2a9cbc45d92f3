#include "game/meta/shop/store/ShopViews.h"

#include "game/foundation/texts/Translate.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

class IAPShopScreen;
class MainMenuScreen;

FIELDS(CantBuyToast, text)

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

void CantBuyToast::Show(CurrencyType lacking, const SceneObject& place, std::function<void()> onGone) {
    constexpr float TOAST_RISE = 150, TOAST_RISE_DURATION = 1, TOAST_FADE_DURATION = 0.5f;
    if (motion.IsActive()) return;
    const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    Owner().SetActive(true);
    Owner().SetPosition(place.Position());
    group->alpha = 1;
    if (lacking == CurrencyType::Gems) text->SetText(Translate("NOT_ENOUGH_GEMS"));
    else text->SetText(lacking == CurrencyType::Coins ? Translate("NOT_ENOUGH_COINS") : "");
    motion = Sequence()
                 .Append(ShopViews::MoveY(&Owner(), TOAST_RISE, TOAST_RISE_DURATION).Ease(Ease::OutQuad))
                 .Append(Tween(1.0f, 0.0f, TOAST_FADE_DURATION, [group](float alpha) { group->alpha = alpha; })
                             .Ease(Ease::OutQuad))
                 .OnComplete([this, onGone] {
                     motion = {};
                     Owner().SetActive(false);
                     if (onGone) onGone();
                 })
                 .Link(*this)
                 .Start();
}

}  // namespace flumeway
