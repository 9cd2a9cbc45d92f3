// A card out of a pack: it waits as a silhouette, swells, takes colour with a pop, and bounces back.
#include "engine/interface/ShineEffect.h"
#include "game/foundation/interface/InterfaceComponents.h"
#include "game/meta/cards/packs/CardPackConfiguration.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

constexpr float REVEAL_SCALE_DURATION = 0.2f;

void RarityCardView::SetMaskMode(int owedEntry) {
    _revealMotions.Kill();
    _onRevealPopComplete = nullptr;
    _revealed = _revealPopComplete = _revealIsBonus = false;
    _isInRevealSequence = true;
    revealEntry = owedEntry;
    if (SlingshotEventReward::IsRewardCard(_cardData)) {
        ShowPart(_skinMissionProgressState, false);
        ShowPart(_timerIcon, false);
        ShowPart(_slingMissionDescrption, false);
    }
    ShowPart(_previewImage, false);
    ShowPart(_largePreviewImage, false);
    ShowPart(_lockedStetePreviewImage, true);
    if (_cardData) _rarityStateView->SetRarity(*_cardData);
    if (_cardData && !_cardData->IsUnlocked()) _rarityStateView->DisableTitle();
    _cardTypeImage->Owner().Parent()->SetLocalScale(Vector3::Zero());
    _previewImage->Owner().SetLocalScale(Vector3::One());
    _lockedStetePreviewImage->Owner().SetLocalScale(Vector3::One());
    _cardGrayscale->Apply();
    _cardButton->SetInteractable(false);
}

void RarityCardView::Reveal(bool isBonus) {
    constexpr float REVEAL_PREVIEW_SCALE = 1.5f, REVEAL_FADE_DURATION = 0.2f, REVEAL_FADE_DELAY = 0.15f;
    if (std::exchange(_revealed, true)) return;
    _revealIsBonus = isBonus;
    ShowPart(_lockedState, false);
    ShowPart(_largePreviewImage, false);
    ShowPart(_previewImage, true);
    for (const Ref<Image>& picture : {_previewImage, _lockedStetePreviewImage})
        _revealMotions.Track(ScaleTo(picture->Owner(), Vector3::One() * REVEAL_PREVIEW_SCALE, REVEAL_SCALE_DURATION)
                                 .Ease(Ease::OutQuad)
                                 .Start());
    _previewImage->SetAlpha(0);
    _revealMotions.Track(
        Tween(0.0f, 1.0f, REVEAL_FADE_DURATION, [this](float alpha) { _previewImage->SetAlpha(alpha); })
            .Delay(REVEAL_FADE_DELAY)
            .OnComplete([this] { Pop(); })
            .Link(*this)
            .Start());
}

void RarityCardView::Pop() {
    ApplyRevealedState(true);
    const auto bounceBack = [](SceneObject& object) {
        return ScaleTo(object, Vector3::One(), REVEAL_SCALE_DURATION).Ease(Ease::OutBounce);
    };
    if (_useTypeIcon) _revealMotions.Track(bounceBack(*_cardTypeImage->Owner().Parent()).Start());
    _revealMotions.Track(bounceBack(_previewImage->Owner()).OnComplete([this] { NotifyRevealPopComplete(); }).Start());
}

void RarityCardView::ApplyRevealedState(bool withFeedback) {
    if (!_cardData) return;
    if (_cardData->IsItem() && !_revealIsBonus && revealEntry != 0) OwedRewards::Credit(std::exchange(revealEntry, 0));
    _rarityStateView->SetRarity(*_cardData);
    ShowSelected(false);
    _cardGrayscale->Revert();
    _cardButton->SetInteractable(false);
    ShowPart(_lockedStetePreviewImage, false);
    ShowPart(_largePreviewImage, false);
    if (!withFeedback) return;
    if (const Ref<ShineEffect> shine = _previewImage->GetComponent<ShineEffect>()) shine->Play();
    if (_cardData->Rarity() == CardRarity::Epic) AudioLibrary::PlaySFX(SFXAudioType::sparkles);
    AudioLibrary::PlaySFX(SFXAudioType::cardReveal);
    AddVFX(CardPackManager::Instance()->Config()->SettingsOf(_cardData->Rarity()).cardViewSparklesFX);
}

void RarityCardView::NotifyRevealPopComplete() {
    if (std::exchange(_revealPopComplete, true)) return;
    if (const Action action = std::exchange(_onRevealPopComplete, nullptr)) action();
}

void RarityCardView::WhenRevealPopComplete(Action action) {
    if (!_revealPopComplete) _onRevealPopComplete = std::move(action);
    else if (action) action();
}

void RarityCardView::CompleteRevealPopForSkip() {
    _revealMotions.Kill();
    ShowPart(_lockedState, false);
    ApplyRevealedState(false);
    SettleRevealPopVisuals();
    if (_useTypeIcon) _cardTypeImage->Owner().Parent()->SetLocalScale(Vector3::One());
    _onRevealPopComplete = nullptr;
    NotifyRevealPopComplete();
}

void RarityCardView::SettleRevealPopVisuals() {
    _isInRevealSequence = false;
    _previewImage->Owner().SetLocalScale(Vector3::One());
    _lockedStetePreviewImage->Owner().SetLocalScale(Vector3::One());
    ShowPart(_lockedStetePreviewImage, false);
    ShowPart(_previewImage, true);
    ShowPart(_largePreviewImage, false);
    _previewImage->SetAlpha(1);
}

void RarityCardView::AddVFX(const Object& effect) {
    constexpr float VFX_DELAY = 1, VFX_HIDE_DURATION = 1.5f;
    if (!effect) return;
    const Object sparkles = &Copy(*effect, _fxHolder.Get());
    const auto shrink = [=] {
        ScaleTo(*sparkles, Vector3::Zero(), VFX_HIDE_DURATION)
            .Ease(Ease::Linear)
            .OnComplete([=] { Destroy(sparkles); })
            .Start();
    };
    After(VFX_DELAY, *sparkles, shrink, TweenClock::Unscaled);
}

}  // namespace flumeway
