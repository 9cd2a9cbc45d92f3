#include "game/meta/shop/offers/ShopPrompt.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/Utilities.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/meta/shop/offers/BundlesManager.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ShopPromptManager)
FIELDS(ShopPromptPopup, contentContainer, titleText)

static const BundlesRemoteConfig& BundlesRecord() { return FeatureManager::Configuration().Bundles.Config(); }
static TimeSpan ShopPromptPause() { return TimeSpan::FromMinutes(BundlesRecord().PromptTimeWindowDurationInMinutes); }

void ShopPromptManager::OnStart() {
    if (!BundlesManager::IsAvailable() || !BundlesRecord().PromptEnabled) return;
    IAPShopManager::Instance()->WhenInitialized(
        *this, [this] { IAPShopScreen::WhenLoaded(*this, [this](IAPShopScreen&) { Initialize(); }); });
}

void ShopPromptManager::Initialize() {
    UIManager::Instance()->OnScreenOpened.Add(this, &ShopPromptManager::OnScreenOpened);
    OnScreenOpened(UIManager::Instance()->CurrentScreen());
}

void ShopPromptManager::OnScreenOpened(Ref<UIScreen> screen) {
    if (dynamic_cast<MainMenuScreen*>(screen.Get())) TryShowPrompt();
}

void ShopPromptManager::TryShowPrompt() {
    const auto open = [this] {
        if (DataManager::GetRaceSettings().ComingRace() < BundlesRecord().PromptFirstTimeAppearance ||
            IsCountdownInProgress() || !ShopPromptPopup::PromotedRow())
            return false;
        UIManager::Instance()->OpenPopupAsync<ShopPromptPopup>();
        return true;
    };
    MainMenuTurns::Instance()->Ask(MenuTurn::ShopPrompt, {.open = open, .onSeen = [this] { StartCountdown(); }});
}

void ShopPromptManager::StartCountdown() {
    window.Start();
    OnCountdownStarted.Raise();
    IsCountdownInProgress();
}

bool ShopPromptManager::IsCountdownInProgress() {
    const TimeSpan left = window.Left(ShopPromptPause());
    if (left.ticks <= 0) return false;  // without a pause it waits for the next menu, or this one could not be used
    windowEnd = RealDateTime::LocalNow() + left;
    countdownStarted = true;
    return true;
}

void ShopPromptManager::OnFrame() {
    if (!countdownStarted || RealDateTime::LocalNow() <= windowEnd) return;
    if (ViewAs<ShopPromptPopup>(UIManager::Instance()->CurrentPopup())) return StartCountdown();  // it was left open
    window.Clear();
    countdownStarted = false;
    OnCountDownEnded.Raise();
    OnScreenOpened(UIManager::Instance()->CurrentScreen());
}

Ref<RectTransform> ShopPromptPopup::PromotedRow() {
    const auto& rows = BundlesManager::Instance()->Rows();
    return rows.size() > 1 ? rows[1] : nullptr;
}

void ShopPromptPopup::Open(bool useTransition, TransitionParams transitionParams) {
    OfferPromptPopup::Open(useTransition, std::move(transitionParams));
    if (const Ref<RectTransform> row = PromotedRow()) SetContent(row);
}

void ShopPromptPopup::SetContent(Ref<RectTransform> content) {
    while (contentContainer->ChildCount() > 0) Destroy(contentContainer->Child(0));
    RectTransform& row = CopyOf(*content, contentContainer.Get());
    row.Stretch();
    const auto copies = row.Owner().FindAllBelow<BundleView>(true);
    const auto originals = content->Owner().FindAllBelow<BundleView>(true);
    for (size_t i = 0; i < copies.size(); ++i) {
        BundleView& copy = *copies[i];
        if (i == 0) titleText->SetText(copy.Title());
        copy.ToggleTitleContainer(false);
        copy.buyButton->ReplaceClicks();
        copy.buyButton->Clicked.AddOwned(this, [this, content, original = originals[i]] { TryBuy(content, original); });
    }
}

void ShopPromptPopup::TryBuy(Ref<RectTransform> content, Ref<BundleView> original) {
    constexpr float UntilFocus = 0.25f, UntilPurchase = 1;
    if (UIManager::Instance()->CurrentPopup() != Ref<UIPopup>(this)) return;  // a second tap, while it closes
    Close();
    ShopViews::GoToShop();
    ShopPromptManager& host = *ShopPromptManager::Instance();
    Utilities::Invoke(
        host, [content] { IAPShopScreen::Loaded()->FocusOnRow(content); }, UntilFocus);
    const auto buy = [original] {  // wherever in the menu the player has gone meanwhile; a race would run on beneath
        if (GameManager::IsMainMenuActive() && !CardPackManager::IsLoadingTransitionVisible()) original->TryBuy();
    };
    Utilities::Invoke(host, buy, UntilPurchase);
}

}  // namespace flumeway
