#include "game/modes/slingshot/views/SlingshotEventInfoPopup.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/ViewConfiguration.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotEventInfoPopup, _group1, _descriptionText1, _arrow1, _group2, _descriptionText2, _arrow2, _reward,
       _descriptionReward, _rewardImage, _titleText, _rewardDescriptionText)

Task<> SlingshotEventInfoPopup::OpenAsync(std::function<void()> onClosed) {
    Ref<SlingshotEventInfoPopup> popup;
    try {
        const Task<Ref<SlingshotEventInfoPopup>> opening =
            UIManager::Instance()->OpenPopupAsync<SlingshotEventInfoPopup>();
        popup = co_await opening;
    } catch (const std::exception&) { TolvexBrume::LogException(std::current_exception()); }
    if (popup) popup->_onClosed = std::move(onClosed);
    else if (onClosed) onClosed();
}

void SlingshotEventInfoPopup::Open(bool useTransition, TransitionParams transitionParams) {
    _introHandle.Cancel();
    for (const Part& part : GetPartsInOrder()) Reveal(part, 0);
    ShowEvent();
    BlockLauncher(true);
    UIPopup::Open(useTransition, std::move(transitionParams));
}

void SlingshotEventInfoPopup::OnOpened() {
    constexpr float PART_DURATION = 0.25f;
    UIPopup::OnOpened();
    Sequence intro;
    for (const Part& part : GetPartsInOrder())
        intro.Append(
            Tween(0.0f, 1.0f, PART_DURATION, [part](float share) { Reveal(part, share); }).Ease(Ease::OutCubic));
    _introHandle = intro.Link(*this).Start();
}

void SlingshotEventInfoPopup::OnClosed() {
    _introHandle.Cancel();
    BlockLauncher(false);
    UIPopup::OnClosed();
    if (const std::function<void()> then = std::exchange(_onClosed, nullptr)) then();
}

std::vector<SlingshotEventInfoPopup::Part> SlingshotEventInfoPopup::GetPartsInOrder() const {
    std::vector parts{_group1,           _descriptionText1, _arrow1, _group2,
                      _descriptionText2, _arrow2,           _reward, _descriptionReward};
    std::erase(parts, nullptr);
    return parts;
}

void SlingshotEventInfoPopup::Reveal(const Part& part, float share) {
    constexpr float PART_START_SCALE = 0.8f;
    part->alpha = share;
    part->Owner().SetLocalScale(Vector3::One() * Lerp(PART_START_SCALE, 1, share));
}

void SlingshotEventInfoPopup::BlockLauncher(bool isBlocked) {
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    if (mode && mode->Launcher()) mode->Launcher()->SetInputBlocked(isBlocked);
}

// Between events it shows what it was built with.
void SlingshotEventInfoPopup::ShowEvent() {
    using Reward = SlingshotEventReward;
    _titleText->SetText(
        Reward::GetLocalizedOrFallback(Reward::GetCurrentTitleTranslationKey(), Translate("SLINGSHOT")));
    const std::string id = Reward::GetCurrentRewardSkinId();
    const Ref<CardData> card = id.empty() ? nullptr : CardManager::Instance()->GetCardData(id);
    if (!card) return _rewardDescriptionText->SetText(Reward::GetPreviewDescription());
    if (const ViewSettings* const view = CardManager::Instance()->GetView(id); view && view->Preview())
        _rewardImage->SetSprite(view->Preview());
    _rewardDescriptionText->SetText(Reward::GetLocalizedOrFallback("EARN", "Earn") + " " + card->Settings->Name());
}

}  // namespace flumeway
