#include "game/meta/missions/special/views/SpecialMissionsWidget.h"

#include "game/foundation/Utilities.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsWidget, _openButton, _timerText, _overText, _notificationDot, _completedMissions, _rewardPreview,
       _epicCardPackIcon1, _epicCardPackIcon2, _epicCardPackIcon3)

void SpecialMissionsWidget::OnCreate() {
    if (!_openButton) _openButton = GetComponent<Button>();
    _openButton->Clicked.Add(this, &SpecialMissionsWidget::OpenSpecialMissionsScreen);
    SpecialMissionsManager::Instance()->OnEventStateChanged.Add(this, &SpecialMissionsWidget::Refresh);
    SpecialMissionsManager::Instance()->OnMissionChanged.AddOwned(this, [this](int) { RefreshBadge(); });
}

void SpecialMissionsWidget::Refresh() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
    Owner().SetActive(event && event->ShouldShowWidget());
    if (!Owner().IsActive()) return;
    lastLook = {};
    RefreshRewardPreview();
    RefreshBadge();
}

void SpecialMissionsWidget::RefreshRewardPreview() {
    _rewardPreviewResolved = SpecialMissionsRewardResolver::IsCardCatalogReady();
    const bool isPacks = SpecialMissionsRewardResolver::TryGetEpicCardPackFallbackReward().has_value();
    for (const Ref<SceneObject>& icon : {_epicCardPackIcon1, _epicCardPackIcon2, _epicCardPackIcon3})
        ShowPart(icon, isPacks);
    const Ref<CardData> card = SpecialMissionsRewardResolver::TryGetPreviewCard();
    const ViewSettings* const view = card ? CardManager::Instance()->GetView(card->Id()) : nullptr;
    _rewardPreview->SetSprite(view ? view->Preview() : nullptr);
    ShowPart(_rewardPreview, bool(_rewardPreview->GetSprite()));
}

void SpecialMissionsWidget::RefreshBadge() {
    const int count = SpecialMissionsManager::Instance()->UnclaimedCount();
    _completedMissions->SetText(std::to_string(count));
    ShowPart(_completedMissions, count > 0);
    ShowPart(_notificationDot, count > 0);
}

void SpecialMissionsWidget::OpenSpecialMissionsScreen() {
    SpecialMissionsManager::Instance()->OpenSpecialMissionsScreen(false, nullptr, true, "main_menu_widget", false);
}

void SpecialMissionsWidget::OnFrame() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Instance();
    const DateTime now = Utilities::Truncate(DateTime::UtcNow(), TimeSpan::FromSeconds(1));
    if (std::exchange(lastLook, now) == now) return;
    if (!event->ShouldShowWidget()) return event->RefreshEventState();
    if (!_rewardPreviewResolved) RefreshRewardPreview();
    ShowPart(_timerText, event->IsEventActive());
    ShowPart(_overText, !event->IsEventActive());
    _timerText->SetText(DateTimeUtility::FormatTimeSpan(event->GetRemainingTime(),
                                                        DateTimeUtility::TimeFormat::TwoLargestDenominations));
}

}  // namespace flumeway
