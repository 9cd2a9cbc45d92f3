#include "game/meta/shop/offers/SpecialOfferView.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/offers/SpecialOfferManager.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialOfferView, windowTransform, focusTransform, gemsTransform, coinsTransform, confettis_FX, sparkles_FX,
       buttonShine, gemsShine, coinsShine, promptPopupButtonsParentTransform, promptCountdownTransform,
       coinsQuantityText, gemsQuantityText, discountPercentText, countdownText)

void SpecialOfferView::Setup(std::string_view discountPattern) {
    const SpecialOffer& offer = SpecialOfferManager::Record();
    const OfferPrices prices = OfferPrices::Of(IAPShopManager::SpecialOfferId, float(offer.DiscountPercent));
    if (prices.price.empty()) return;
    priceText->SetText(prices.price);
    originalPriceText->SetText(prices.originalPrice);
    discountPercentText->SetText(Format(discountPattern, offer.DiscountPercent));
    coinsQuantityText->SetText(std::to_string(offer.CoinsQuantity));
    gemsQuantityText->SetText(std::to_string(offer.GemsQuantity));
}

// Also whole again after a purchase has taken it apart.
void SpecialOfferView::Show() {
    if (busy) return;
    _buyMotions.Kill();
    for (const Part& part : {coinsTransform, gemsTransform, discountContainer, Part(&buyButton->Owner()),
                             Part(&originalPriceText->Owner())}) {
        part->SetActive(true);
        part->SetLocalScale(Vector3::One());
    }
    ShowPart(confettis_FX, false);
    SetCountdownLayout(SpecialOfferManager::Record().PromptEnabled);
    SetPromptPopupButtonsActive(true);
    MultiPackView::Show();
}

void SpecialOfferView::SetCountdownLayout(bool value) {
    constexpr float AboveCountdown = 360, Alone = 330;
    RectTransform::Of(*titleContainer)->SetAnchoredPosition({0, value ? AboveCountdown : Alone});
    ShowPart(promptCountdownTransform, value);
}

int SpecialOfferView::PackIDtoSprite(std::string_view id) {
    return id == "mediumcardpacks" ? 1 : id == "largecardpacks" ? 2 : id == "endlevelcardpacks" ? 3 : 0;
}

void SpecialOfferView::OnFrame() {
    constexpr double Interval = 0.1;
    if (!promptCountdownTransform->IsActive() || Time::UnscaledNow() < nextCountdownAt) return;
    nextCountdownAt = Time::UnscaledNow() + Interval;
    countdownText->SetText(SpecialOfferPromptManager::Instance()->GetCountdownFormattedString());
}

void SpecialOfferView::SetPromptPopupButtonsActive(bool value) { ShowPart(promptPopupButtonsParentTransform, value); }

void SpecialOfferView::DoIdleSequence() {
    constexpr float IDLE_GEMS_MOVE = 12.5f, IDLE_COINS_MOVE = -12.5f, IDLE_COINS_DELAY = 0.45f;
    _idleMotions.Kill();
    sparkles_FX->Play();
    buttonShine->Play();
    DoIdleAnimation(gemsTransform, {.move = IDLE_GEMS_MOVE});
    DoIdleAnimation(coinsTransform, {.move = IDLE_COINS_MOVE, .delay = IDLE_COINS_DELAY});
}

void SpecialOfferView::DoBuySequence(std::vector<int> entries) {
    BuyConfirmedEffect();
    GiveRewards(std::move(entries), CancelToken::LifeOf(*this));
}

void SpecialOfferView::BuyConfirmedEffect() {
    constexpr float PUNCH_SCALE = 0.1f, WINDOW_PUNCH_SCALE = 0.15f;
    busy = true;
    _idleMotions.Kill();
    _discountMotions.Kill();
    ShowPart(confettis_FX, true);
    AudioLibrary::PlaySFX(SFXAudioType::specialOfferBuy);
    Vibration::PunchScale(&Owner(), Vector3::One() * PUNCH_SCALE, scaleDuration, Vibration::DEFAULT_VIBRATO, scaleEase);
    Vibration::PunchScale(windowTransform, Vector3::One() * WINDOW_PUNCH_SCALE, scaleDuration,
                          Vibration::DEFAULT_VIBRATO, scaleEase);
    for (const Part& part : {Part(&buyButton->Owner()), Part(&originalPriceText->Owner()), discountContainer})
        DoHideAnimation(part, 0);
    _buyMotions.Track(After(scaleDuration, *this, [this] { StopAllFX(); }));
}

void SpecialOfferView::StopAllFX() {
    confettis_FX->Stop();
    sparkles_FX->Stop();
    for (const Ref<ShineEffect>& shine : {buttonShine, gemsShine, coinsShine}) shine->Stop();
}

Task<> SpecialOfferView::GiveRewards(std::vector<int> entries, CancelToken) {
    co_await NextFrame();
    DoFocusAnimation(coinsTransform, coinsShine, entries.at(0));
    co_await Seconds(rewardsDelay);
    DoFocusAnimation(gemsTransform, gemsShine, entries.at(1));
    co_await Seconds(rewardsDelay);
    FinishBuyWithoutCardPack();
}

void SpecialOfferView::DoFocusAnimation(Part reward, Ref<ShineEffect> shine, int entry) {
    constexpr float FOCUS_DURATION = 0.25f, FOCUS_MOVE_DOWN = 20, FOCUS_SCALE_MULTIPLIER = 1.5f,
                    HIDE_REWARD_DELAY = 0.25f;
    const auto give = [this, reward, shine, entry] {
        shine->Play();
        OwedRewards::Credit(entry, reward);
        DoHideAnimation(reward, HIDE_REWARD_DELAY);
    };
    const auto sink = [this, reward, give] {
        _buyMotions.Track(
            PartMotions::MoveY(reward, -FOCUS_MOVE_DOWN, FOCUS_DURATION).Ease(moveEase).OnComplete(give).Start());
    };
    _buyMotions.Track(
        PartMotions::Scale(reward, Vector3::One(), Vector3::One() * FOCUS_SCALE_MULTIPLIER, FOCUS_DURATION)
            .Ease(scaleEase)
            .Start());
    _buyMotions.Track(Tween(reward->Position(), focusTransform->Position(), FOCUS_DURATION,
                            [reward](Vector3 place) { reward->SetPosition(place); })
                          .Ease(moveEase)
                          .Link(reward)
                          .OnComplete(sink)
                          .Start());
}

void SpecialOfferView::DoHideAnimation(Part part, float delay) {
    constexpr float HIDE_DURATION = 0.25f;
    _buyMotions.Track(PartMotions::Scale(part, part->LocalScale(), Vector3::Zero(), HIDE_DURATION)
                          .Ease(Ease::InBounce)
                          .Delay(delay)
                          .OnComplete([part] { part->SetActive(false); })
                          .Start());
}

void SpecialOfferView::FinishBuyWithoutCardPack() {
    constexpr float FINISH_HIDE_DELAY = 0.25f;
    const bool isSeen = IsActiveAndEnabled();  // else the player has put the prompt away, and rides perhaps
    if (isSeen) UIManager::Instance()->Clean();
    busy = false;
    Hide(FINISH_HIDE_DELAY);
    if (isSeen) ShopViews::GoToMainMenu();
}

void SpecialOfferView::HideAfterCardPackComplete() {
    Hide(0);
    ShopViews::GoToMainMenu();
}

}  // namespace flumeway
