// Explains the event in two steps that lead to its skin. Nobody aims while it is open.
#pragma once

#include "engine/async/Task.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class SlingshotEventInfoPopup : public UIPopup {
    COMPONENT_TYPE(SlingshotEventInfoPopup, UIPopup)

public:
    static engine::Task<> OpenAsync(std::function<void()> onClosed = {});  // which comes also where it cannot open
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;

protected:
    void OnOpened() override;
    void OnClosed() override;
    void OnDisable() override { _introHandle.Cancel(); }

private:
    using Part = engine::Ref<engine::CanvasGroup>;

    std::vector<Part> GetPartsInOrder() const;  // those that are there
    static void Reveal(const Part& part, float share);
    static void BlockLauncher(bool isBlocked);
    void ShowEvent();

    Part _group1, _descriptionText1, _arrow1, _group2, _descriptionText2, _arrow2, _reward, _descriptionReward;
    engine::Ref<engine::Image> _rewardImage;
    engine::Ref<engine::Label> _titleText, _rewardDescriptionText;
    engine::TweenHandle _introHandle;
    std::function<void()> _onClosed;  // once
};

}  // namespace flumeway
