#include "game/meta/shop/offers/OfferPrompt.h"

#include "game/foundation/data/RealDateTime.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(OfferPromptPopup, noThanksButton, fxConfettiTopObject, fxConfettiBotObject)
METHODS(OfferPromptPopup, OnNoThanksButtonClick)

void PromptWindow::Start() const { began.SetValue(RealDateTime::LocalNow()); }

void PromptWindow::StoreIfAbsent() const {
    if (!began.HasValue()) began.SetValue(DateTime::Minimum());
}

TimeSpan PromptWindow::Left(TimeSpan length) const { return began.Value() + length - RealDateTime::LocalNow(); }

void OfferPromptPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    AudioLibrary::PlaySFX(SFXAudioType::specialOfferPopUp);
    ShowPart(fxConfettiTopObject, true);
    ShowPart(fxConfettiBotObject, true);
    ShowPart(noThanksButton, false);
    noThanksTimer.Cancel();
    noThanksTimer = After(NO_THANKS_BUTTON_DELAY, *this, [this] { ShowPart(noThanksButton, true); });
}

}  // namespace flumeway
