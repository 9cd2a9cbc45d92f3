#include "game/meta/shop/offers/SpecialOfferManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/meta/shop/offers/BundlesManager.h"
#include "game/meta/shop/offers/SpecialOfferView.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/ShowPart.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialOfferManager)
FIELDS(SpecialOfferPromptManager)
FIELDS(SpecialOfferPromptPopup, specialOfferView)
METHODS(SpecialOfferPromptPopup, OnBuyButtonClick)

const SpecialOffer& SpecialOfferManager::Record() { return FeatureManager::Configuration().specialOffer.Config(); }

bool SpecialOfferManager::IsAvailable() { return FeatureManager::IsOn(&FeatureConfiguration::specialOffer); }

void SpecialOfferManager::OnStart() {
    IAPShopScreen::WhenLoaded(*this, [this](IAPShopScreen& screen) {
        if (!Record().IsEnabled || BundlesManager::IsAvailable()) return;
        specialOfferView = screen.specialOfferView;
        specialOfferView->buyButton->Clicked.AddOwned(this, [this] { TryBuy(specialOfferView); });
        IAPShopManager& shop = *IAPShopManager::Instance();
        SpecialOfferPromptManager& prompt = *SpecialOfferPromptManager::Instance();
        for (Event<>* event : {&shop.SpecialOfferBought, &prompt.OnCountdownStarted, &prompt.OnCountDownEnded})
            event->Add(this, &SpecialOfferManager::CheckSpecialOfferVisibility);
        CheckSpecialOfferVisibility();
        shop.WhenInitialized(*this, [this] { specialOfferView->Setup("%{0}"); });
    });
}

void SpecialOfferManager::CheckSpecialOfferVisibility() {
    const bool isVisible =
        IsAvailable() && (!Record().PromptEnabled || SpecialOfferPromptManager::Instance()->IsCountdownInProgress());
    if (isVisible) specialOfferView->Show();
    else ShowPart(specialOfferView, false);
}

bool SpecialOfferManager::TryBuy(Ref<SpecialOfferView> card, std::function<void(bool)> onResult) {
    const auto show = [=](bool isBought, const std::vector<int>& owed) {
        if (card->EndPurchase(isBought, owed)) card->DoBuySequence(owed);
        if (onResult) onResult(isBought);
    };
    return IAPShopManager::Instance()->BuyOffer(IAPShopManager::SpecialOfferId, show);
}

void SpecialOfferPromptManager::OnStart() {
    const SpecialOffer& offer = SpecialOfferManager::Record();
    if (BundlesManager::IsAvailable() || !offer.IsEnabled || !offer.PromptEnabled) return;
    window.StoreIfAbsent();
    if (IsCountdownInProgress()) WatchCountdown();
    IAPShopManager::Instance()->WhenInitialized(*this, [this] {
        IAPShopManager::Instance()->SpecialOfferBought.Add(this,
                                                           &SpecialOfferPromptManager::CheckSpecialOfferVisibility);
        EventBus::OnReadyToRace.Add(this, &SpecialOfferPromptManager::OnReadyToRace);
        UIManager::Instance()->OnScreenOpened.Add(this, &SpecialOfferPromptManager::OnScreenOpened);
    });
}

bool SpecialOfferPromptManager::IsArmedAt(int raceIndex) {
    const SpecialOffer& offer = SpecialOfferManager::Record();
    const int since = raceIndex - offer.PromptFirstTimeAppearance;
    return since == 0 ||
           (since > 0 && offer.PromptIntervalAppearance != 0 && since % offer.PromptIntervalAppearance == 0);
}

void SpecialOfferPromptManager::OnReadyToRace() { mustShow |= IsArmedAt(DataManager::GetRaceSettings().ComingRace()); }

void SpecialOfferPromptManager::OnScreenOpened(Ref<UIScreen> screen) {
    if (dynamic_cast<MainMenuScreen*>(screen.Get())) TryShowPrompt();
}

void SpecialOfferPromptManager::TryShowPrompt() {
    const auto open = [this] {
        if (!mustShow || IsCountdownInProgress()) return false;
        UIManager::Instance()->OpenPopupAsync<SpecialOfferPromptPopup>();
        return true;
    };
    MainMenuTurns::Instance()->Ask(MenuTurn::SpecialOffer, {.open = open, .onSeen = [this] { StartCountdown(); }});
}

void SpecialOfferPromptManager::StartCountdown() {
    mustShow = false;
    AnalyticsController::TrackSpecialOfferPromptShown(DataManager::GetRaceSettings().ComingRace());
    window.Start();
    WatchCountdown();
    OnCountdownStarted.Raise();
}

void SpecialOfferPromptManager::CheckSpecialOfferVisibility() {
    const Ref<SpecialOfferPromptPopup> popup = UIManager::Instance()->GetPopup<SpecialOfferPromptPopup>();
    if (!popup) return;
    if (SpecialOfferManager::Record().PromptEnabled && !IsCountdownInProgress()) popup->specialOfferView->Hide(0);
    else popup->specialOfferView->Show();
}

void SpecialOfferPromptManager::WatchCountdown() { windowEnd = RealDateTime::LocalNow() + GetCountdownTimeSpan(); }

void SpecialOfferPromptManager::OnFrame() {
    if (!windowEnd || RealDateTime::LocalNow() <= *windowEnd) return;
    window.Clear();
    windowEnd.reset();
    OnCountDownEnded.Raise();
}

static TimeSpan SpecialOfferWindow() {
    return TimeSpan::FromHours(SpecialOfferManager::Record().PromptTimeWindowDurationInHours);
}

TimeSpan SpecialOfferPromptManager::GetCountdownTimeSpan() const { return window.Left(SpecialOfferWindow()); }

// All of it in the prompt's first moments: the window begins when the player has seen it.
std::string SpecialOfferPromptManager::GetCountdownFormattedString() const {
    const TimeSpan left = IsCountdownInProgress() ? GetCountdownTimeSpan() : SpecialOfferWindow();
    return Format("{0:00}:{1:00}:{2:00}", left.Hours(), left.Minutes(), left.Seconds());
}

void SpecialOfferPromptManager::TryBuy(Ref<SpecialOfferView> card) {
    card->SetPromptPopupButtonsActive(false);
    const bool hasBegun = SpecialOfferManager::TryBuy(card, [this, card](bool wasSuccessful) {
        if (!wasSuccessful) return card->SetPromptPopupButtonsActive(true);
        AnalyticsController::TrackSpecialOfferPromptBought(DataManager::GetRaceSettings().ComingRace());
        EventBus::OnReadyToRace.Remove(this, &SpecialOfferPromptManager::OnReadyToRace);
    });
    if (!hasBegun) card->SetPromptPopupButtonsActive(true);
}

void SpecialOfferPromptPopup::Open(bool useTransition, TransitionParams transitionParams) {
    specialOfferView->Setup("{0}%");
    specialOfferView->Show();
    OfferPromptPopup::Open(useTransition, std::move(transitionParams));
}

void SpecialOfferPromptPopup::OnBuyButtonClick() { SpecialOfferPromptManager::Instance()->TryBuy(specialOfferView); }

}  // namespace flumeway
