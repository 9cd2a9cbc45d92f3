/*
 * Connects the three upgrade cards, the shark's level and the ride preview to the shop. Refresh
 * redraws cards and level from the runtime's progress; it runs on opening, after a purchase and
 * when the coins change. A click goes to the shop, either straight away for coins or by way of a
 * rewarded video, and a successful purchase ends in Celebrate. What was last shown is remembered,
 * so that level and form pop only on a change seen while the panel is open.
 */
#include "game/features/powertiers/ui/SharkUpgradePanel.h"

#include "engine/core/FormatCulture.h"
#include "engine/picture/Material.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/ui/PanelToast.h"
#include "game/features/powertiers/ui/SharkRidePreview.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

FIELDS(SharkUpgradePanel, speedCard, durationCard, chargeCard, ridePreview, formTitle, levelPill, levelText,
       levelBarFill, nextFormText, toast, backgroundSprite, patternMaterial)

void SharkUpgradePanel::OnCreate() {
    // Each handler keeps its own copy of the card's Ref, because the list in this loop is gone by
    // the time of a click.
    for (const Ref<SharkUpgradeCardView>& card : {speedCard, durationCard, chargeCard})
        card->_button->Clicked.AddOwned(this, [this, card] { OnCardClicked(card); });
}

void SharkUpgradePanel::DressBackground(Ref<Image> gradient, Ref<Graphic> pattern) const {
    // Both parts are optional: without a sprite or a material of the panel's own, the given
    // background stays as it is.
    if (gradient && backgroundSprite) {
        gradient->SetSprite(backgroundSprite);
        gradient->SetEnabled(true);
    }
    if (pattern && patternMaterial) pattern->SetMaterial(patternMaterial);
}

void SharkUpgradePanel::OnEnable() {
    Listen(CurrencyManager::Instance()->CurrencyBalanceChanged, &SharkUpgradePanel::OnCurrencyBalanceChanged);
    // A video that was still open when the panel closed doesn't block the offers of this visit.
    isVideoRunning = false;
    Refresh();
    UpdatePreview(false);
    // Last, so that the scene is built once, with the form from Refresh and the values from
    // UpdatePreview.
    ridePreview->Show();
}

void SharkUpgradePanel::OnDisable() {
    _pops.Complete();
    // Lets the next opening report its video offer again.
    _isRvOfferShown = false;
    // Marks that nothing has been shown, so the first level after opening appears without a pop.
    _shownLevel = -1;
}

void SharkUpgradePanel::OnCurrencyBalanceChanged(CurrencyType type, int, Ref<SceneObject>) {
    if (type == CurrencyType::Coins) Refresh();
}

void SharkUpgradePanel::Refresh() {
    bool offersVideo = false;
    // With |= every card is drawn, even after one has offered a video.
    for (const Ref<SharkUpgradeCardView>& card : {speedCard, durationCard, chargeCard}) offersVideo |= ShowCard(*card);
    // Reports the offer once when it appears, not at each Refresh. The exchange stands first so
    // that the flag is also cleared when the offer goes.
    if (!std::exchange(_isRvOfferShown, offersVideo) && offersVideo)
        TolvexBrume::OnRewardedVideoButtonShown(SharkUpgradeShop::RvPlacement);
    ShowSharkLevel();
    PowerTiersRuntime::Instance()->RefreshPowersBadge();
}

bool SharkUpgradePanel::ShowCard(SharkUpgradeCardView& card) {
    const SharkUpgradeShop& shop = PowerTiersRuntime::Instance()->SharkShop();
    const SharkUpgradeProgress progress = shop.Progress();
    SharkUpgradeCardView::State state{.level = progress.GetLevel(card.upgrade),
                                      .maxLevel = progress.Settings.MaxLevel,
                                      .price = shop.GetPrice(card.upgrade)};
    const bool offersVideo = state.price.Kind == SharkUpgradePriceKind::Rv;
    // A video costs no coins, so its card counts as payable whatever the balance.
    state.isAvailable = offersVideo || progress.CanBuyWithCoins(card.upgrade, SharkUpgradeShop::Coins());
    switch (card.upgrade) {
        case SharkUpgradeType::Speed:
            state.title = PowerTiersText::Localize(PowerTiersText::SharkSpeedKey, PowerTiersText::SharkSpeedFallback);
            // The same sum as in the ride preview, so card and ride agree: a bonus of 0.3 shows
            // x1.50.
            state.value =
                FormatFor(Culture::Current(), "x{0:0.00}", SharkRidePreview::SharkBaseSpeed + progress.SpeedBonus());
            break;
        case SharkUpgradeType::Duration:
            state.title =
                PowerTiersText::Localize(PowerTiersText::SharkDurationKey, PowerTiersText::SharkDurationFallback);
            state.value = PowerTiersText::GetSeconds(
                FormatFor(Culture::Current(), "{0:0.0}",
                          PowerTiersRuntime::Config().SharkBaseDuration + progress.DurationBonus()));
            break;
        case SharkUpgradeType::Charge:
            state.title = PowerTiersText::Localize(PowerTiersText::SharkChargeKey, PowerTiersText::SharkChargeFallback);
            // The bonus is a share: 0.125 shows +12.5%, and 0.1 shows +10%.
            state.value = FormatFor(Culture::Current(), "+{0:0.#}%", progress.ChargeBonus() * 100);
            break;
    }
    card.Show(state);
    return offersVideo;
}

void SharkUpgradePanel::ShowSharkLevel() {
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    const SharkLevelSettings settings = PowerTiersRuntime::SharkLevels();
    const int upgrades = runtime.SharkUpgrades().TotalUpgrades();
    const int level = settings.GetLevel(upgrades), nextFormLevel = settings.GetNextFormLevel(level);
    const SharkForm form = settings.GetForm(level);
    levelText->SetText(PowerTiersText::GetSharkLevel(level));
    levelBarFill->SetFillAmount(settings.GetLevelProgress(upgrades));
    // Three cases: a further form is named with its level; with no form left but levels to go, the
    // line is empty; at the top it says so.
    nextFormText->SetText(
        nextFormLevel > 0 ? PowerTiersText::GetSharkNextForm(settings.GetForm(nextFormLevel), nextFormLevel)
        : level < settings.MaxLevel
            ? ""
            : PowerTiersText::Localize(PowerTiersText::SharkMaxLevelKey, PowerTiersText::SharkMaxLevelFallback));
    formTitle->SetText(ToUpper(PowerTiersText::GetSharkFormName(form)));
    ridePreview->SetForm(form, runtime.SharkRegalia());
    // Both comparisons need the old values, so these are stored afterwards. A second Refresh at
    // the same level then pops nothing.
    if (_shownLevel >= 0 && level > _shownLevel) Pop(levelPill);
    if (_shownLevel >= 0 && form != _shownForm) Pop(&formTitle->Owner());
    _shownLevel = level;
    _shownForm = form;
}

void SharkUpgradePanel::Pop(Ref<SceneObject> part) {
    constexpr float PopScale = 1.25f, PopSeconds = 0.35f;
    // Starts enlarged and settles to normal size, also while the game is paused.
    _pops.Track(PartMotions::Scale(part, PopScale, 1, PopSeconds).Ease(Ease::OutBack).Unscaled().Start());
}

void SharkUpgradePanel::UpdatePreview(bool replay) {
    const SharkUpgradeProgress progress = PowerTiersRuntime::Instance()->SharkUpgrades();
    ridePreview->SetValues(PowerTiersRuntime::Config().SharkBaseDuration + progress.DurationBonus(),
                           progress.SpeedBonus(), replay);
}

// Buying.

void SharkUpgradePanel::OnCardClicked(Ref<SharkUpgradeCardView> card) {
    // Asks the shop for the price at the click instead of trusting what the card shows.
    SharkUpgradeShop& shop = PowerTiersRuntime::Instance()->SharkShop();
    const SharkUpgradePriceKind kind = shop.GetPrice(card->upgrade).Kind;
    // A running video blocks other video offers, while cards priced in coins can still be bought.
    if (kind == SharkUpgradePriceKind::Max || (kind == SharkUpgradePriceKind::Rv && isVideoRunning)) return;
    if (kind == SharkUpgradePriceKind::Rv) WatchVideo(card);
    else if (shop.TryBuyWithCoins(card->upgrade)) Celebrate(*card);
    else if (!toast->OpenShopOrShow(CurrencyType::Coins)) SharkUpgradeCardView::PlayRefused();
}

void SharkUpgradePanel::WatchVideo(Ref<SharkUpgradeCardView> card) {
    // The video may outlast the panel, so the callback holds a Ref and checks it. If the panel is
    // merely closed, the flag is cleared without a celebration, and the next opening shows the new
    // level.
    const auto ended = [self = Ref(this), card](bool isBought) {
        if (!self) return;
        self->isVideoRunning = false;
        if (isBought && self->IsActiveAndEnabled()) self->Celebrate(*card);
    };
    // Set before the call, in case ended comes while TryWatchRv is still running; set afterwards,
    // the flag would stay on and block later videos.
    isVideoRunning = true;
    if (SharkUpgradeShop::IsAdAvailable() &&
        PowerTiersRuntime::Instance()->SharkShop().TryWatchRv(card->upgrade, ended))
        return;
    // Reached when no ad is ready or the shop doesn't start one.
    isVideoRunning = false;
    SharkUpgradeCardView::PlayRefused();
    toast->Show(PowerTiersText::Localize(PowerTiersText::NoAdKey, PowerTiersText::NoAdFallback));
}

// Called after the purchase, so GetLevel gives the new level. The flash starts before Refresh,
// which then leaves the full bar alone and just renews the fill it will rest at. The preview jumps
// to the shark, so that the gain is seen at once.
void SharkUpgradePanel::Celebrate(SharkUpgradeCardView& card) {
    card.PlayUpgraded(PowerTiersRuntime::Instance()->SharkShop().GetLevel(card.upgrade));
    UpdatePreview(true);
    Refresh();
}

}  // namespace flumeway
