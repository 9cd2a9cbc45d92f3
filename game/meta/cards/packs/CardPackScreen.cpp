#include "game/meta/cards/packs/CardPackScreen.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPackBonusView.h"
#include "game/meta/cards/packs/CardPackConfiguration.h"
#include "game/meta/cards/packs/CardPackGridView.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/packs/CardPackV2View.h"
#include "game/meta/cards/packs/NextCup.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/menu/MainMenuPlayButton.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

#include <span>

namespace flumeway {

using namespace engine;

FIELDS(CardPackScreen, cardPackGridView, cardView, pack, revealOverlay, _bonusView, playAgainButton, continueButton,
       backgroundButton, cardHolder, title, reasons, cardRevealStartPosition, cardRevealEndPosition, continueDelay)

void CardPackScreen::OnCreate() {
    UIScreen::OnCreate();
    playAgainButton->Clicked.AddOwned(this, [this] { Continue(true); });
    continueButton->Clicked.Add(this, &CardPackScreen::Callback_OnContinueButtonClicked);
    backgroundButton->Clicked.Add(this, &CardPackScreen::Callback_OnContinueButtonClicked);
    pack->Emptied.Add(this, &CardPackScreen::OnCardPackComplete);
}

void CardPackScreen::Open(bool useTransition, TransitionParams transitionParams) {
    isOpen = true;
    Owner().SetAsLastSibling();
    UIScreen::Open(useTransition, std::move(transitionParams));
}

// Also when another screen takes its place in the middle of an opening: the cards are the player's, the queue goes on.
void CardPackScreen::Close(bool useTransition, TransitionParams transitionParams) {
    isOpen = false;
    UIScreen::Close(useTransition, std::move(transitionParams));
}

void CardPackScreen::OnClosed() {
    const OnComplete complete = opening.onComplete;
    const bool isCutShort = complete && opening.stage != Stage::Left;
    Reset();
    UIScreen::OnClosed();
    After(0, *this, [=] {  // not from inside the manager of screens
        if (isCutShort) complete(true);
        CardPackManager::ReturnToMainMenuIfStranded();
    });
}

void CardPackScreen::Show() {
    if (!isOpen) Open(true);
    if (const Ref<NavigationBar> bar = NavigationBar::Registered()) bar->Hide(true);
}

// Openings.

void CardPackScreen::Reset() {
    CreditAllCards();
    const Opening last = std::exchange(opening, {.number = opening.number + 1});
    _motions.Kill();
    continueTimer.Cancel();
    overlayFade.Cancel();
    revealOverlay->SetAlpha(0);
    reasons->CopyText({});
    for (const View& view : last.views)
        if (view) Destroy(&view->Owner());
    playAgainButton->Owner().SetActive(false);
    SetContinueButtonsAvailable(false);
    _bonusView->OnReset();
    pack->Reset();
}

void CardPackScreen::CreditAllCards() {
    for (size_t i = 0; i < opening.cards.size(); ++i)
        if (const int entry = std::exchange(opening.cards[i].OwedEntry, 0)) OwedRewards::Credit(entry);
}

void CardPackScreen::Begin(CardDrop shown, OnComplete onComplete, ScreenPlacement placement) {
    Show();
    Reset();
    opening.cards = std::move(shown);
    opening.onComplete = std::move(onComplete);
    opening.placement = placement;
}

void CardPackScreen::OpenCardPack(CardDrop packCards, const RarirySettings& settings, OnComplete onComplete,
                                  ScreenPlacement placement) {
    Begin(std::move(packCards), std::move(onComplete), placement);
    opening.hasPack = true;
    CardDrop& cards = opening.cards;
    _bonusView->CreateCards(CardManager::Instance()->DropBonusCards(settings.cardPackRarity));
    cards.insert(cards.end(), _bonusView->RvCards.begin(), _bonusView->RvCards.end());
    cards.insert(cards.end(), _bonusView->SelectionCards.begin(), _bonusView->SelectionCards.end());
    cardPackGridView->Initialize(int(cards.size()), _bonusView->HasRvBonus());
    pack->SetPreviewMaterial();
    pack->Show(
        CardPack({}, int(cards.size()), settings.cardPackRarity), [this] { RevealCards(); },
        cards.empty() ? CardRarity::None : cards.front().Card->Rarity());
    Report(settings.cardPackRarity);
}

void CardPackScreen::OpenRewardCards(CardDrop rewards, const RarirySettings* settings, OnComplete onComplete,
                                     ScreenPlacement placement) {
    Begin(std::move(rewards), std::move(onComplete), placement);
    cardPackGridView->Initialize(int(opening.cards.size()), false);
    RevealCards();
    if (settings) Report(settings->cardPackRarity);
}

void CardPackScreen::OpenCard(const CardDataWrapper& card, OnComplete onComplete) {
    OpenRewardCards({card}, nullptr, std::move(onComplete), ScreenPlacement::cardPackScreen);
}

void CardPackScreen::Report(CardRarity packRarity) const {
    std::vector<const CardData*> shown;
    for (const CardDataWrapper& card : opening.cards) shown.push_back(&*card.Card);
    AnalyticsController::TrackRarityCardPack(CardPack({}, int(shown.size()), packRarity), shown, opening.placement);
}

// One card after another.

void CardPackScreen::RevealCards() {
    if (HaveAllCome()) {
        if (!opening.hasPack) OnCardPackComplete();  // else the pack says when it is gone
        return;
    }
    InitCard(opening.cards[opening.views.size()]);
    if (HaveAllCome()) opening.stage = Stage::Waiting;
    else if (opening.stage == Stage::Settling) opening.stage = Stage::Revealing;
    if (!opening.hasPack) return RevealCard();
    pack->RevealCard([this] { RevealCard(); }, Current().Card->Rarity(),
                     HaveAllCome() ? CardRarity::None : opening.cards[opening.views.size()].Card->Rarity());
}

void CardPackScreen::InitCard(const CardDataWrapper& card) {
    RarityCardView& view = CopyOf(*cardView, cardHolder.Get());
    opening.views.push_back(&view);
    opening.slot = cardPackGridView->GetCardPositionRectTransform(card.DropType);
    view.SetCard(card.Card, card.DropType);
    view.SetMaskMode(card.OwedEntry);
    // A tap on it reaches the background, which leads on.
    if (!card.IsBonus()) view.Owner().AddComponent<CanvasGroup>().blocksRaycasts = false;
    view.Owner().SetActive(false);
    view.Owner().SetPosition(cardRevealStartPosition->Owner().Position());
    MissionsReportController::ReportCardMission(MissionsType::Collect_Cards, card.Card);
}

void CardPackScreen::RevealCard() {
    constexpr float OVERLAY_FADE_TARGET = 0.5f;
    const View view = opening.views.back();
    view->Owner().SetActive(true);
    revealOverlay->Owner().SetAsLastSibling();
    view->Owner().SetAsLastSibling();
    FadeOverlay(OVERLAY_FADE_TARGET);
    opening.stage = Stage::Revealing;
    HapticManager::Apply(HapticEvent::CardReveal);
    _motions.Kill();
    const auto unmask = [this, view] {
        Unmask();
        view->WhenRevealPopComplete([this] { PlaceCard(); });
    };
    const RarirySettings& look = CardPackManager::Instance()->Config()->SettingsOf(Current().Card->Rarity());
    _motions.Track(Fly(look.cardRevealTransition,
                       {view->GetRectTransform(), cardRevealStartPosition, cardRevealEndPosition,
                        cardRevealEndPosition->Owner().LocalScale()},
                       unmask));
}

void CardPackScreen::Unmask() {
    opening.views.back()->Reveal(Current().IsBonus());
    std::string lines;  // they name their cards, so none comes before its card can be seen
    for (const CardDataWrapper& card : std::span(opening.cards).first(opening.views.size()))
        if (!card.Reason.empty()) lines += (lines.empty() ? "" : "\n") + card.Reason;
    reasons->SetText(std::move(lines));
}

void CardPackScreen::PrepareToPlace() {
    _motions.Kill();
    opening.views.back()->SettleRevealPopVisuals();
    FadeOverlay(0);
    _bonusView->PlaceCard(Current().DropType);
}

void CardPackScreen::PlaceCard() {
    static constexpr float PLACE_BUMP_STRENGTH = 0.25f, PLACE_BUMP_DURATION = 0.15f;
    PrepareToPlace();
    const Rectangle card = opening.views.back()->GetRectTransform(), slot = opening.slot;
    if (!slot) return OnCardPlaced();
    const auto rest = [this] {
        AudioLibrary::PlaySFX(SFXAudioType::buttonClick);
        HapticManager::Apply(HapticEvent::CardReveal);
        OnCardPlaced();
    };
    const auto land = [=, this] {
        SettleInGrid();
        _motions.Track(Vibration::BumpScale(&card->Owner(), PLACE_BUMP_STRENGTH, PLACE_BUMP_DURATION, Ease::OutQuad,
                                            Ease::InOutSine, false, rest));
    };
    const RarirySettings& look = CardPackManager::Instance()->Config()->SettingsOf(Current().Card->Rarity());
    _motions.Track(Fly(look.cardPlaceTransition, {card, card, slot, slot->Owner().LocalScale()}, land));
}

void CardPackScreen::SettleInGrid() {
    const Rectangle slot = opening.slot;
    if (!slot || std::exchange(opening.stage, Stage::Settling) == Stage::Settling) return;
    SceneObject& card = opening.views.back()->Owner();
    card.SetLocalRotation({});
    card.SetPosition(slot->Owner().Position());
    card.SetLocalScale(slot->Owner().LocalScale());
    if (Current().DropType == CardDropType::Free) cardPackGridView->IncreaseIndex(card);
}

void CardPackScreen::OnCardPlaced() {
    if (!Current().Card->IsItem() && Current().OwedEntry != 0)
        OwedRewards::Credit(Current().OwedEntry, &opening.views.back()->Owner());
    if (HaveAllCome()) {
        opening.stage = Stage::Complete;
        for (const View& view : opening.views)  // the choice is open once all of it lies there
            if (view->DropType() == CardDropType::Pick)
                view->SetCustomClickCallback([this, view] { OnCardPicked(view); }, true);
    }
    RevealCards();
}

void CardPackScreen::Skip() {
    const bool isSingleCard = !opening.hasPack && opening.cards.size() == 1;
    if (isSingleCard || (opening.stage != Stage::Revealing && opening.stage != Stage::Settling)) return;
    if (opening.hasPack) pack->SkipCardRevealAndComplete();
    Unmask();
    opening.views.back()->CompleteRevealPopForSkip();
    PrepareToPlace();
    SettleInGrid();
    opening.stage = Stage::Waiting;  // this tap was for this card
    OnCardPlaced();
}

void CardPackScreen::FadeOverlay(float alpha) {
    constexpr float OVERLAY_FADE_DURATION = 0.25f;
    overlayFade.Cancel();
    overlayFade = Tween(revealOverlay->GetColor().a, alpha, OVERLAY_FADE_DURATION,
                        [this](float now) { revealOverlay->SetAlpha(now); })
                      .Link(*this)
                      .Start();
}

// Bonus cards.

void CardPackScreen::GetBonusFromCard(const Ref<CardData>& card) { OwedRewards::Credit(CardRewards::OweCard(*card)); }

void CardPackScreen::MoveBonusTopGrid(const CardDataWrapper& card) {
    const auto found = std::ranges::find_if(opening.views, [&](const View& view) {
        return view->Card() == card.Card && view->DropType() == card.DropType;
    });
    const Rectangle slot = cardPackGridView->GetCardPositionRectTransform(CardDropType::Free);
    if (found == opening.views.end() || !slot) return;
    const Rectangle claimed = (*found)->GetRectTransform();
    const Vector3 from = claimed->Owner().Position();
    cardPackGridView->IncreaseIndex(claimed->Owner());  // now: several may be on their way
    claimed->Owner().SetPosition(from);
    Fly(CardPackManager::Instance()->Config()->cardPlaceFastTransition,
        {claimed, claimed, slot, slot->Owner().LocalScale()}, nullptr);
}

void CardPackScreen::OnCardPicked(View view) {
    GetBonusFromCard(view->Card());
    MoveBonusTopGrid({view->Card(), view->DropType()});
    _bonusView->OnCardPicked(view);
}

// The end.

void CardPackScreen::OnCardPackComplete() {
    continueTimer.Cancel();
    continueTimer = After(continueDelay, *this, [this] { OfferToContinue(); });
}

void CardPackScreen::OfferToContinue() {
    _bonusView->OnPackOpened();
    SetContinueButtonsAvailable(!_bonusView->HasPickBonus() && !_bonusView->HasRvBonus());
    playAgainButton->Owner().SetActive(OffersNextCup() &&
                                       !FeatureManager::Configuration().PlayAgainModeConfig.Config().IsForced());
}

void CardPackScreen::SetContinueButtonsAvailable(bool available) {
    continueButton->Owner().SetActive(available);
    backgroundButton->SetInteractable(available);
    title->SetActive(available);
}

bool CardPackScreen::OffersNextCup() const {
    return FeatureManager::IsOn(&FeatureConfiguration::PlayAgainModeConfig) && !GameManager::IsMainMenuActive() &&
           opening.placement == ScreenPlacement::endLevel;
}

void CardPackScreen::Callback_OnContinueButtonClicked() {
    Continue(OffersNextCup() && FeatureManager::Configuration().PlayAgainModeConfig.Config().IsForced());
}

Task<> CardPackScreen::Continue(bool playNextCup) {
    constexpr float LOADING_COVER_TIMEOUT_SECONDS = 3;
    const OnComplete complete = opening.onComplete;
    if (!complete || std::exchange(opening.stage, Stage::Left) == Stage::Left) co_return;
    CreditAllCards();
    MainMenuPlayButton::LetQuickTapsPass();
    const int number = opening.number;
    const bool wasLoading = CardPackManager::IsLoadingTransitionVisible();
    const bool leadsOn = playNextCup && !CupManager::IsAreasActive();
    if (leadsOn) NextCup::Play();
    complete(!leadsOn);

    // Where a cover is closing the screen stays until nothing can be seen of what is behind it.
    bool isCovered = false;
    for (float waited = 0; !wasLoading && waited < LOADING_COVER_TIMEOUT_SECONDS; waited += Time::UnscaledDelta()) {
        if (!IsAlive() || number != opening.number || !CardPackManager::IsLoadingTransitionVisible()) break;
        isCovered = LoadingView::Instance()->IsCovering();
        if (isCovered) break;
        co_await NextFrame();
    }
    if (!IsAlive() || number != opening.number || !Owner().IsActive()) co_return;
    if (isCovered) Close(false);
    else if (isOpen && UIManager::Instance()->CurrentScreen().Get() == this) Hide();
}

}  // namespace flumeway
