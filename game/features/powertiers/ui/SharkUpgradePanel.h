// The page of the shark's upgrades: the shark in a live preview, its level and form, and three cards.
// SharkUpgradeShop decides and pays.
#pragma once

#include "game/features/powertiers/ui/SharkUpgradeCardView.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class PanelToast;
class SharkRidePreview;

class SharkUpgradePanel : public engine::Component {
    COMPONENT_TYPE(SharkUpgradePanel, engine::Component)

public:
    engine::Ref<SharkUpgradeCardView> speedCard;
    engine::Ref<SharkUpgradeCardView> durationCard;
    engine::Ref<SharkUpgradeCardView> chargeCard;
    engine::Ref<SharkRidePreview> ridePreview;
    engine::Ref<engine::Label> formTitle;
    engine::Ref<engine::SceneObject> levelPill;
    engine::Ref<engine::Label> levelText;
    engine::Ref<engine::Image> levelBarFill;
    engine::Ref<engine::Label> nextFormText;
    engine::Ref<PanelToast> toast;
    engine::Ref<engine::Sprite> backgroundSprite;  // lent to the screen, as the next; each may be none
    engine::Ref<engine::Material> patternMaterial;

    void Refresh();
    void DressBackground(engine::Ref<engine::Image> gradient, engine::Ref<engine::Graphic> pattern) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool ShowCard(SharkUpgradeCardView& card);  // whether it offers a video
    void ShowSharkLevel();
    void UpdatePreview(bool replay);
    void Pop(engine::Ref<engine::SceneObject> part);
    void OnCurrencyBalanceChanged(CurrencyType type, int amount, engine::Ref<engine::SceneObject> origin);
    void OnCardClicked(engine::Ref<SharkUpgradeCardView> card);
    void WatchVideo(engine::Ref<SharkUpgradeCardView> card);
    void Celebrate(SharkUpgradeCardView& card);

    int _shownLevel = -1;  // -1: nothing since the page opened
    SharkForm _shownForm{};
    bool isVideoRunning = false;
    bool _isRvOfferShown = false;  // and reported
    MotionGroup _pops;
};

}  // namespace flumeway
