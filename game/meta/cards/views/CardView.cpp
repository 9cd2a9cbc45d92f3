/*
 * Shows one card in a list cell and keeps it current through two subscriptions: the card's own
 * changes redraw everything, and a change of coins redraws just the states that depend on price.
 * Upgrades go through CardManager, followed by a burst and a short refusal of presses. For a pack
 * the same view is filled from a PackRevealState instead of the card's data, then flown in by
 * RevealCard and put down by PlaceCard, whose steps share _motions so that a new flight ends the
 * one before.
 */
#include "game/meta/cards/views/CardView.h"

#include "engine/core/Time.h"
#include "engine/interface/ShineEffect.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/interface/InterfaceComponents.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/services/AdsController.h"
#include "game/ui/UIButtonView.h"
#include "game/ui/transitions/CardTransitions.h"

namespace flumeway {

using namespace engine;

FIELDS(CardView, _previewImage, _nameText, _levelText, _cardCount, _upgradeCost, _progress, _activeState,
       _selectedState, _lockedState, _upgradableState, _cardGrayscale, _upgradeGrayscale, _cardButton, _upgradeButton,
       _rvUpgradeButton, _newNotification, _cardCountParent, _upgradeParticles, _revealTransition, _placeTransition,
       _newTag, _progressFull, _UpgradeIcon, _cardRevealedCount, _revealOverlay, _cardBgGlow)
METHODS(CardView, Callback_OnCardClicked, Callback_OnUpgradeButtonClicked, Callback_OnRVUpgradeButtonClicked)

void CardView::OnStart() {
    if (const Ref<UIButtonView> button = GetComponent<UIButtonView>())
        button->OnLockedClick.Add(CardManager::Instance().Get(), &CardManager::RaiseLockedCardClicked);
}

void CardView::SetData(const Ref<engine::Object>& item) {
    ListCell::SetData(item);
    // An item that is not a CardData becomes null here, and SetCard then just stops following.
    SetCard(dynamic_cast<CardData*>(item.Get()));
}

void CardView::SetCard(Ref<CardData> card) {
    constexpr float PreviewWidth = 256;
    // The old card is let go before the null check, so a cell given no card no longer hears from
    // the one it still shows.
    if (_cardData) _cardData->Updated.Remove(std::exchange(following, {}));
    if (!card) return;
    // Subscribes with the first card alone. _cardData is never cleared afterwards, so a reused
    // cell does not subscribe twice; the line must stay above the assignment.
    if (!_cardData) CurrencyManager::Instance()->CurrencyBalanceChanged.Add(this, &CardView::OnBalanceChanged);
    _cardData = card;
    following = card->Updated.AddOwned(this, [this](Ref<CardData>, bool) { UpdateCard(); });
    _nameText->CopyText(card->Settings->Name());
    if (const ViewSettings* const view = CardManager::Instance()->GetView(card->Id()))
        _previewImage->SetSprite(view->Preview());
    CardViewParts::FitToWidth(*_previewImage, PreviewWidth);
    UpdateCard();
}

void CardView::UpdateCard() {
    const CardData* const card = _cardData.Get();
    const int count = card->CardCount.Value();
    const std::string language = Localization::LanguageCode();
    // The translation is looked up again only when the language has changed, not at each redraw.
    if (std::exchange(captionLanguage, language) != language) levelPattern = Localization::GetTranslation("CARD_LEVEL");
    levelCaption = levelPattern;
    // A pattern "Level {0}" at level 7 becomes "Level 7"; one without the mark is shown as it is.
    if (const size_t place = levelCaption.find("{0}"); place != std::string::npos)
        levelCaption.replace(place, 3, std::to_string(card->Level.Value()));
    _levelText->CopyText(levelCaption);
    _cardCount->CopyText(std::to_string(count) + "/" + std::to_string(card->CardCountForLevelUp()));
    // 3 copies of 4 fill 0.75 of the bar. The floor of 1 avoids a division by zero for a card that
    // needs no copies.
    _progress->SetFillAmount(float(count) / float(Max(card->CardCountForLevelUp(), 1)));
    _upgradeCost->SetText(std::to_string(card->UpgradeCost()));
    UpdateCardState();
}

// Coins decide which upgrade button is shown, so other currencies are ignored, and so is a cell
// that has stopped following its card.
void CardView::OnBalanceChanged(CurrencyType type, int, Object) {
    if (type == CurrencyType::Coins && following) UpdateCardState();
}

// Works from the general to the particular and leaves early: a locked card ends up gray, and an
// unlocked one that cannot be upgraded stops before the buttons are chosen.
void CardView::UpdateCardState() {
    if (!_cardData) return;
    const bool isUnlocked = _cardData->IsUnlocked(), canUpgrade = isUnlocked && _cardData->CanUpgrade();
    _activeState->SetActive(isUnlocked);
    _selectedState->SetActive(isUnlocked && _cardData->IsSelected());
    _lockedState->SetActive(!isUnlocked);
    _upgradableState->SetActive(canUpgrade);
    _cardButton->SetInteractable(isUnlocked);
    if (!isUnlocked) return _cardGrayscale->Apply();
    _cardGrayscale->Revert();
    _cardCountParent->SetActive(!canUpgrade && CardManager::Instance()->GivesCopiesOf(*_cardData));
    if (!canUpgrade) return;
    const bool isAffordable = _cardData->IsEnoughCurrencyToUpgrade();
    // One of the two buttons is shown at a time: coins when there are enough, the video when there
    // are not.
    ShowPart(_upgradeButton, isAffordable);
    ShowPart(_rvUpgradeButton, !isAffordable);
    if (!isAffordable) return;
    _upgradeGrayscale->Revert();
    _newNotification->SetActive(true);
}

void CardView::Callback_OnCardClicked() {
    if (_cardData) CardViewParts::Select(*_cardData);
}

void CardView::Callback_OnUpgradeButtonClicked() {
    if (!_cardData) return;
    CardManager::Instance()->UpgradeCard(_cardData->Id(), true);
    PlayUpgradeFeedback();
}

// The cell may show another card by the end of the video.
void CardView::Callback_OnRVUpgradeButtonClicked() {
    // The card is caught at the press, so the upgrade goes to the one the player chose. It happens
    // even if the view is gone by then, and only the feedback is left out; a video not watched to
    // the end changes nothing.
    const auto upgrade = [self = Ref(this), card = _cardData](bool isWatched) {
        if (!isWatched || !card) return;
        CardManager::Instance()->UpgradeCard(card->Id(), false);
        if (self) self->PlayUpgradeFeedback();
    };
    AdsController::Instance()->ShowRewarded(upgrade, "card_upgrade");
}

void CardView::PlayUpgradeFeedback() {
    constexpr float Seconds = 1;
    // Opens the short time in which RefusesPresses turns presses away.
    upgradedAt = Time::UnscaledNow();
    AudioLibrary::PlaySFX(SFXAudioType::upgrade);
    SceneObject& burst = Copy(*_upgradeParticles, {}, {}, &Owner());
    burst.SetActive(true);
    burst.GetComponent<ParticleSystem>()->Play();
    Destroy(&burst, Seconds);
}

bool CardView::RefusesPresses() const {
    constexpr double DoubleTap = 0.4;  // seconds
    // An upgrade at 10.0 s refuses presses until 10.4 s. The starting value of -1 stands for no
    // upgrade yet and refuses nothing.
    return Time::UnscaledNow() - upgradedAt < DoubleTap && upgradedAt >= 0;
}

// Draws the numbers handed over in the state and does not read _cardData. The buttons are switched
// off, since a card on its way out of a pack is there to be looked at.
void CardView::SetPackRevealState(const PackRevealState& state) {
    constexpr float TAG_BUMP_STRENGTH = 0.5f, TAG_BUMP_DURATION = 0.25f, PROGRESS_FILL_DURATION = 0.25f;
    _cardGrayscale->Revert();
    for (const Ref<Button>& button : {_cardButton, _upgradeButton, _rvUpgradeButton}) button->SetInteractable(false);
    _activeState->SetActive(state.showState);
    for (const Object& part : {_selectedState, _lockedState, _upgradableState}) part->SetActive(false);
    _cardCountParent->SetActive(true);
    _newTag->SetActive(state.newCard);
    Vibration::BumpScale(_newTag, TAG_BUMP_STRENGTH, TAG_BUMP_DURATION);
    // Three copies at once show "+3"; a single copy does not bring the label up.
    if (state.duplicate > 1) {
        _cardRevealedCount->SetText(Format("+{0}", state.duplicate));
        _cardRevealedCount->Owner().SetActive(true);
        Vibration::BumpScale(&_cardRevealedCount->Owner(), TAG_BUMP_STRENGTH, TAG_BUMP_DURATION);
    }
    if (!state.showState) return;
    // Runs after this call has returned, hence the copy of the state. The numbers change when the
    // bar has filled, and a full count swaps the bar and the icon for _progressFull.
    const auto showCount = [this, state] {
        const bool isFull = state.cardCount >= state.cardCountForLevelUp;
        _cardCount->SetText(Format("{0}/{1}", state.cardCount, state.cardCountForLevelUp));
        _progressFull->SetActive(isFull);
        ShowPart(_progress, !isFull);
        ShowPart(_UpgradeIcon, !isFull);
    };
    _progress->SetFillAmount(0);
    // Tied to the view's own life and not to _motions, so the Kill in RevealCard or PlaceCard does
    // not stop the bar halfway.
    Tween(0.0f, float(state.cardCount) / float(Max(state.cardCountForLevelUp, 1)), PROGRESS_FILL_DURATION,
          [this](float fill) { _progress->SetFillAmount(fill); })
        .Ease(Ease::Linear)
        .OnComplete(showCount)
        .Link(*this)
        .Start();
}

void CardView::RevealCard(Rectangle startRect, Rectangle endRect, Action callBack) {
    Show();
    // FadeOverlay leaves the overlay transparent and hidden, so both are undone here before each
    // flight.
    _revealOverlay->SetAlpha(1);
    ShowPart(_revealOverlay, true);
    ShowPart(_cardBgGlow, true);
    _motions.Kill();
    if (!_revealTransition) return;
    _motions.Track(Fly(_revealTransition, {GetRectTransform(), startRect, endRect, endRect->Owner().LocalScale()},
                       [this, callBack] { FadeOverlay(callBack); }));
}

void CardView::FadeOverlay(const Action& callBack) {
    constexpr float REVEAL_FADE_DURATION = 0.25f, REVEAL_FADE_DELAY = 0.2f;
    _revealOverlay->GetComponent<ShineEffect>()->Play();
    AudioLibrary::PlaySFX(SFXAudioType::cardReveal);
    // With the delay of 0.2 s and the fade of 0.25 s, the caller hears back 0.45 s after landing.
    // The glow stays on until PlaceCard ends.
    const auto end = [this, callBack] {
        ShowPart(_revealOverlay, false);
        if (callBack) callBack();
    };
    _motions.Track(Tween(1.0f, 0.0f, REVEAL_FADE_DURATION, [this](float alpha) { _revealOverlay->SetAlpha(alpha); })
                       .Delay(REVEAL_FADE_DELAY)
                       .OnComplete(end)
                       .Start());
}

void CardView::PlaceCard(Rectangle startRect, Rectangle endRect, Action callBack) {
    static constexpr float PLACE_BUMP_STRENGTH = 0.25f, PLACE_BUMP_DURATION = 0.15f;
    _motions.Kill();
    if (!_placeTransition) return;
    // The last link of the chain: flight, bump, then this. Hide only makes the view transparent,
    // so the same one can be revealed again.
    const auto end = [this, callBack] {
        AudioLibrary::PlaySFX(SFXAudioType::cardPlace);
        ShowPart(_cardBgGlow, false);
        Hide();
        if (callBack) callBack();
    };
    const auto bump = [this, end] {
        _motions.Track(Vibration::BumpScale(&Owner(), PLACE_BUMP_STRENGTH, PLACE_BUMP_DURATION, Ease::OutQuad,
                                            Ease::InOutSine, false, end));
    };
    // The card lands at the scale of the target's parent, where RevealCard uses the target's own.
    _motions.Track(
        Fly(_placeTransition, {GetRectTransform(), startRect, endRect, endRect->Owner().Parent()->LocalScale()}, bump));
}

}  // namespace flumeway
