#include "game/features/powertiers/ui/PowerLevelPanel.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/ui/PanelToast.h"
#include "game/features/powertiers/ui/PowerSparkleBurst.h"
#include "game/features/powertiers/ui/PowerTierUnlockPopup.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/navigation/NavigationTab.h"
#include "game/ui/views/PopupManager.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerLevelPanel, levelText, levelFill, levelProgressText, subtitleText, cards, summit, sparkles, learnedButton,
       learnedOverlay, learnedTitleText, learnedListText, toast, rarityColors, unlockCardColor)
METHODS(PowerLevelPanel, OnLearnedClicked, OnLearnedCloseClicked)

void PowerLevelPanel::OnCreate() {
    for (const Ref<PowerCardView>& view : cards)
        view->priceButton->Clicked.AddOwned(this, [this, view] { OnCardClicked(view); });
}

void PowerLevelPanel::OnEnable() {
    Listen(CurrencyManager::Instance()->CurrencyBalanceChanged, &PowerLevelPanel::OnCurrencyBalanceChanged);
    _isRvShowing = false;
    OnLearnedCloseClicked();
    Refresh();
    FitCards();
    animation = StartRoutine(PresentOffer());
}

void PowerLevelPanel::OnDisable() { _isHoldingCards = false; }

// A grey video button lights up when one has loaded.
void PowerLevelPanel::OnFrame() {
    constexpr double RvCheckSeconds = 1;
    if (Time::UnscaledNow() < _nextRvCheckTime) return;
    _nextRvCheckTime = Time::UnscaledNow() + RvCheckSeconds;
    if (TolvexBrume::IsRewardedVideoAvailable() != _wasRvLoaded) Refresh();
}

void PowerLevelPanel::OnCurrencyBalanceChanged(CurrencyType type, int, Ref<SceneObject>) {
    if (type == CurrencyType::Coins || type == CurrencyType::Gems) Refresh();
}

// What it shows.

void PowerLevelPanel::Refresh() {
    if (_isHoldingCards) return;
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    const PowerLevelProgress& progress = runtime.Progress();
    const PowerLevelOffer offer = runtime.Shop().GetOffer();
    const PowerTierUnlockLevels unlockLevels = PowerLevelShop::UnlockLevels();
    const PowerTierUnlocks unlocks =
        PowerTierUnlockCards::GetRaceUnlocks(progress.Level(), unlockLevels, progress.LearnedCards());
    _wasRvLoaded = TolvexBrume::IsRewardedVideoAvailable();
    levelText->SetText(PowerTiersText::Fill(PowerTiersText::LevelKey, PowerTiersText::LevelFallback, progress.Level()));
    levelBar.ShowLevel(progress.Level());
    levelBar.ShowMarker(1, unlockLevels.SpeedFromLevel, unlocks.IsSpeedUnlocked);
    levelBar.ShowMarker(2, unlockLevels.FlyingFromLevel, unlocks.IsFlyingUnlocked);
    learnedButton->Owner().SetActive(!progress.LearnedCards().empty());
    const int unlockedTier = offer.Cards.size() == 1 ? PowerTierUnlockCards::GetTier(offer.Cards[0].Card.effect) : 0;
    subtitleText->SetText(offer.IsMaxLevel ? PowerTiersText::Localize(PowerTiersText::MaxLevelHintKey,
                                                                      PowerTiersText::MaxLevelHintFallback)
                                           : PowerTiersText::GetOfferSubtitle(unlockedTier));
    ShowCards(offer);
    summit->SetActive(offer.IsMaxLevel);
    runtime.RefreshPowersBadge();
}

PowerCardFace PowerLevelPanel::FaceOf(const PowerCard& card) const {
    const bool isUnlock = PowerCardEffects::IsTierUnlock(card.effect);
    PowerCardFace face{.tag = isUnlock ? PowerTiersText::Localize(PowerTiersText::NewKey, PowerTiersText::NewFallback)
                                       : PowerTiersText::GetRarityLabel(card.rarity),
                       .color = isUnlock                                    ? unlockCardColor
                                : size_t(card.rarity) < rarityColors.size() ? rarityColors[size_t(card.rarity)]
                                                                            : Color::White(),
                       .title = std::string(EnumName(card.effect))};
    const PowerCardPresentation* const shown = PowerTiersRuntime::Instance()->catalog->GetPresentation(card.effect);
    if (!shown) return face;
    const PowerTiersRemoteConfig& config = PowerTiersRuntime::Config();
    const float tierBonus = card.effect == PowerCardEffect::Tier1Speed   ? config.Tier1SpeedBonus
                            : card.effect == PowerCardEffect::Tier2Speed ? config.Tier2SpeedBonus
                                                                         : 0;
    face.title = PowerTiersText::Localize(shown->titleLocKey, shown->titleFallback);
    face.description = PowerCardTextFormatter::FormatDescription(
        PowerTiersText::Localize(shown->descriptionLocKey, shown->descriptionFallbackFormat), shown->valueKind,
        card.value, tierBonus);
    face.icon = shown->icon;
    return face;
}

void PowerLevelPanel::ShowCards(const PowerLevelOffer& offer) {
    for (size_t i = 0; i < cards.size(); ++i) {
        if (i >= offer.Cards.size()) {
            cards[i]->Hide();
            continue;
        }
        const PowerOfferedCard& offered = offer.Cards[i];
        const bool costsVideos = offered.Card.currency == PowerCardCurrency::Rv;
        const std::string price = offered.Price == 0
                                      ? PowerTiersText::Localize(PowerTiersText::FreeKey, PowerTiersText::FreeFallback)
                                  : costsVideos ? Format("{0}/{1}", Min(offer.RvBank, offered.Price), offered.Price)
                                                : FormatFor(Culture::Current(), "{0:N0}", offered.Price);
        cards[i]->Show(offered.Card, FaceOf(offered.Card));
        cards[i]->ShowPrice(price, offered.Price == 0,
                            costsVideos && !offer.CanAfford(offered) && !_wasRvLoaded && !_isRvShowing);
    }
}

// They grow downwards, as far as the navigation bar lets them.
void PowerLevelPanel::FitCards() {
    constexpr float MaxCardsScale = 1.45f, CardsBottomMargin = 40;
    SceneObject& row = *cards.front()->Owner().Parent();
    row.SetLocalScale(Vector3::One());
    cards.front()->pricePop->SetLocalScale(Vector3::One());
    Canvas::ForceUpdate();
    const float top = RectTransform::Of(row)->WorldRect().Top();
    const float needed = top - RectTransform::Of(cards.front()->priceButton->Owner())->WorldRect().y;
    const float bar =
        RectTransform::Of(NavigationBar::Instance()->FindTab<PowerUpsUIV2Screen>()->Owner())->WorldRect().Top();
    const float room = top - bar - CardsBottomMargin * Owner().WorldScale().y;
    if (needed > 0) row.SetLocalScale(Vector3::One() * Clamp(room / needed, 1, MaxCardsScale));
}

void PowerLevelPanel::OnLearnedClicked() {
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    const LearnedCardIds& ids = runtime.Progress().LearnedCards();
    std::vector<std::pair<PowerCard, size_t>> newestFirst;  // with the level that brought it
    for (size_t level = ids.size(); level > 0; --level)
        if (const auto card = runtime.CatalogData().FindCard(ids[level - 1])) newestFirst.emplace_back(*card, level);

    learnedOverlay->SetActive(true);
    learnedTitleText->SetText(PowerTiersText::Localize(PowerTiersText::LearnedKey, PowerTiersText::LearnedFallback));
    learnedListText->SetText(newestFirst.empty() ? PowerTiersText::Localize(PowerTiersText::LearnedEmptyKey,
                                                                            PowerTiersText::LearnedEmptyFallback)
                                                 : "");
    if (!_learnedGrid) _learnedGrid.emplace(learnedListText->GetRectTransform(), *cards.front());
    _learnedGrid->Show(newestFirst.size(), [&](PowerCardView& view, size_t index) {
        view.Show(newestFirst[index].first, FaceOf(newestFirst[index].first));
        view.ShowAsLearned(PowerTiersText::Fill(PowerTiersText::LearnedLevelKey, PowerTiersText::LearnedLevelFallback,
                                                newestFirst[index].second));
    });
}

// Buying.

void PowerLevelPanel::OnCardClicked(Ref<PowerCardView> view) {
    if (animation.IsRunning()) return;
    PowerLevelShop& shop = PowerTiersRuntime::Instance()->Shop();
    const PowerLevelOffer offer = shop.GetOffer();
    const PowerOfferedCard* const offered = PowerLevelProgress::TryFind(offer.Cards, view->CardId());
    if (!offered) return;
    if (offer.CanAfford(*offered)) {
        _isHoldingCards = true;
        EndPurchase(*view, shop.TryBuy(offered->Card.id));
    } else if (view->GetCurrency() == PowerCardCurrency::Rv) {
        if (!_isRvShowing) WatchVideo(view);  // one that stays silent bars the next, never coins or gems
    } else {
        toast->OpenShopOrShow(PowerLevelShop::ToBalanceType(view->GetCurrency()));
    }
}

void PowerLevelPanel::WatchVideo(Ref<PowerCardView> view) {
    const auto ended = [self = Ref(this), view, level = PowerTiersRuntime::Instance()->Progress().Level()](bool) {
        if (!self) return;
        self->_isRvShowing = false;
        if (self->IsActiveAndEnabled() && !self->animation.IsRunning())
            self->EndPurchase(*view,
                              self->_isHoldingCards && PowerTiersRuntime::Instance()->Progress().Level() > level);
    };
    _isRvShowing = _isHoldingCards = true;
    if (TolvexBrume::IsRewardedVideoAvailable() &&
        PowerTiersRuntime::Instance()->Shop().TryWatchRv(view->CardId(), ended))
        return;
    ended(false);
    toast->Show(PowerTiersText::Localize(PowerTiersText::NoAdKey, PowerTiersText::NoAdFallback));
}

void PowerLevelPanel::EndPurchase(PowerCardView& view, bool isBought) {
    _isHoldingCards = isBought;
    if (isBought) animation = StartRoutine(PlayPick(&view));
    else Refresh();
}

Routine PowerLevelPanel::PlayPick(Ref<PowerCardView> picked) {
    _pendingUnlockCard = PowerTierUnlockCards::FindCard(picked->CardId());
    for (const Ref<PowerCardView>& view : cards) {
        if (view == picked) view->PlayPicked();
        else if (!view->CardId().empty()) view->PlayDismissed();
    }
    sparkles->Play(picked->body->GetRectTransform());
    AudioLibrary::PlaySFX(SFXAudioType::upgrade);
    co_await UnscaledSeconds(PowerCardView::PickSeconds);
    _isHoldingCards = false;
    Refresh();
    co_await PresentOffer();
}

Routine PowerLevelPanel::PresentOffer() {
    constexpr float CardStaggerSeconds = 0.12f;
    if (_pendingUnlockCard) co_await ShowUnlockPopup();
    float delay = -CardStaggerSeconds;
    for (const Ref<PowerCardView>& view : cards)
        if (!view->CardId().empty()) view->PlayAppear(delay += CardStaggerSeconds);
    co_await UnscaledSeconds(delay + PowerCardView::AppearSeconds);
}

Routine PowerLevelPanel::ShowUnlockPopup() {
    for (const Ref<PowerCardView>& view : cards) view->HideUntilAppear();
    const Task<Ref<PowerTierUnlockPopup>> load = PopupManager::Instance()->PreloadPopupAsync<PowerTierUnlockPopup>();
    const Ref<PowerTierUnlockPopup> popup = co_await load;
    const Ref<UIManager> views = UIManager::Instance();
    while (views->CurrentPopup()) co_await NextFrame();
    // Who has left meanwhile gets it at the next visit.
    if (!dynamic_cast<PowerUpsUIV2Screen*>(views->CurrentScreen().Get())) co_return;
    const PowerCard card = *std::exchange(_pendingUnlockCard, std::nullopt);
    if (!popup) co_return;
    const PowerCardFace face = FaceOf(card);
    popup->SetTier(PowerTierUnlockCards::GetTier(card.effect), face.icon, face.description);
    views->OpenPopup(Ref<UIPopup>(popup));
    while (popup && views->CurrentPopup() == popup) co_await NextFrame();
}

}  // namespace flumeway
