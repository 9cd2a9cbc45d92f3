// What the two prompts have in common: a stored window of time, and a popup that can be declined after a while.
#pragma once

#include "engine/core/DateTime.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class PromptWindow {
public:
    explicit PromptWindow(std::string key) : began(std::move(key), engine::DateTime::Minimum()) {}

    void Start() const;
    void StoreIfAbsent() const;  // as one that never began
    void Clear() const { began.Clean(); }
    engine::TimeSpan Left(engine::TimeSpan length) const;  // below 0 when it is over, or never began
    bool IsRunning(engine::TimeSpan length) const { return Left(length).ticks >= 0; }

private:
    PlayerPrefsDateTime began;  // local
};

class OfferPromptPopup : public UIPopup {
    COMPONENT_TYPE(OfferPromptPopup, UIPopup)
public:
    static constexpr float NO_THANKS_BUTTON_DELAY = 3;

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnNoThanksButtonClick() { Close(); }

protected:
    OfferPromptPopup() = default;

private:
    engine::Ref<engine::SceneObject> noThanksButton, fxConfettiTopObject, fxConfettiBotObject;
    engine::TweenHandle noThanksTimer;
};

}  // namespace flumeway
