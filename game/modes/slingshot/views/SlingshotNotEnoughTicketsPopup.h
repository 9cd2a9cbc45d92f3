// Offers tickets for a video to a player who let go of the slingshot without one.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class SlingshotNotEnoughTicketsPopup : public UIPopup {
    COMPONENT_TYPE(SlingshotNotEnoughTicketsPopup, UIPopup)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    using UIPopup::Close;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnGetTicketsButtonClicked();

private:
    void EndRvRequest();
    void OnRewardedTimedOut() { hasTimedOut = true; }
    void OnRVWatched(bool success);

    engine::Ref<engine::Label> _ticketsAmountText;
    engine::Ref<engine::Button> _rvButton;
    bool _isRvRequested = false;
    bool hasTimedOut = false;
};

}  // namespace flumeway
