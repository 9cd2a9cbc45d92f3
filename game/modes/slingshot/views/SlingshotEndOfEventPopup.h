// Congratulates on the last pool, with the skin that it gave or a word on the next event.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

// Setup has to come before Open, which reads the stored reward to choose between the two layouts.
// The reward itself is not granted here: the popup shows it, reports to analytics and then hands
// control back through the callback.
class SlingshotEndOfEventPopup : public UIPopup {
    COMPONENT_TYPE(SlingshotEndOfEventPopup, UIPopup)

public:
    void Setup(SlingshotFinalPoolRewardType rewardType, std::string rewardSkinId, std::function<void()> onContinue);
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnContinueButtonClicked();

protected:
    void OnOpened() override;
    void OnClosed() override;
    void OnDisable() override;

private:
    engine::Ref<CardData> GetRewardCard() const;
    void SetupPopup();
    void StopCelebration();

    engine::Ref<engine::Label> _messageText, _rewardNameText, _continueButtonText, _noRewardMessageText;
    engine::Ref<engine::SceneObject> _rewardPanel, _rewardBackground, _celebration;
    engine::Ref<engine::Image> _rewardIcon;
    engine::Ref<engine::Button> _continueButton;

    SlingshotFinalPoolRewardType _rewardType = SlingshotFinalPoolRewardType::None;
    std::string _rewardSkinId;
    // Set by SetupPopup from the card that was found, not from the reward type, so the layout, the
    // celebration and the analytics agree.
    bool _hasReward = false;
    std::function<void()> _onContinue;  // once, when it has closed
    // Kept so that reopening, closing or disabling can stop effects that are still running.
    engine::TweenHandle _rewardBumpHandle, _celebrationHideHandle;
};

}  // namespace flumeway
