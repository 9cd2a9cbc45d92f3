#include "game/meta/cups/map/ProgressionMapHud.h"

#include "engine/core/Format.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/map/ProgressionMapScreen.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ProgressionMapHud, _raceStarsCount, _areaNodeNumber, _rewardPreview, _coinsImage, _gemsImage, _fillBar)
METHODS(ProgressionMapHud, Callback_OnProgressionMapHudClicked)

namespace {

Static<int> _shownStars(-1);  // since the launch; -1: none yet

bool IsMenuCovered() { return LoadingView::Instance()->Owner().IsActiveInTree(); }

}  // namespace

void ProgressionMapHud::OnEnable() {
    Listen(ProgressionMapProgress::ResetOccurred, &ProgressionMapHud::OnProgressReset);
    Listen(GameManager::onMainMenuReady, &ProgressionMapHud::OnMainMenuReady);
    PresentStars(ProgressionMapProgress::Stars());
}

void ProgressionMapHud::OnDisable() { CancelMotion(); }

void ProgressionMapHud::OnMainMenuReady(int sessionId) {
    if (GameManager::IsMainMenuActive() && sessionId == GameManager::MainMenuSessionId())
        PresentStars(ProgressionMapProgress::Stars());
}

void ProgressionMapHud::OnProgressReset() {
    _shownStars = -1;
    PresentStars(ProgressionMapProgress::Stars());
}

void ProgressionMapHud::RefreshRaceStars() {
    CancelMotion();
    _shownStars = ProgressionMapProgress::Stars();
    ApplyHud(*_shownStars, true);
}

void ProgressionMapHud::Callback_OnProgressionMapHudClicked() {
    UIManager::Instance()->OpenScreenAsync<ProgressionMapScreen>();
}

void ProgressionMapHud::PresentStars(int toStars) {
    if (*_shownStars < 0 || *_shownStars == toStars) return RefreshRaceStars();
    CancelMotion();
    ApplyHud(toStars, false);
    SetFill(GetNodeFill(*_shownStars));
    _returnCancellation = {};
    PlayReturnFillAsync(*_shownStars, toStars, _returnCancellation.Token());
}

void ProgressionMapHud::ApplyHud(int stars, bool setFill) {
    if (_raceStarsCount)
        _raceStarsCount->SetText(Format("{0}/{1}", ProgressionMapProgress::GetStarsSinceLastUnlockedNode(stars),
                                        ProgressionMapProgress::GetStarsBetweenLastAndNextNode(stars)));
    SetAreaNodeNumber(stars);
    const AreaNode* node = nullptr;
    int number = 0;
    const bool hasNext = ProgressionMapProgress::TryGetNextLockedNode(stars, node, number);
    if (_rewardPreview) {
        // Who begins the list again, or has lost stars since, gets no reward twice.
        const std::vector<ProgressionMapNodeReward> nodes = ProgressionMapProgress::GetNodeRewards();
        const bool hasReward = hasNext && number <= int(nodes.size()) &&
                               !std::ranges::all_of(MapReward::Of(nodes[size_t(number) - 1]), &MapReward::IsClaimed);
        _rewardPreview->SetSprite(hasReward ? GetNextRewardSprite(*node) : nullptr);
        _rewardPreview->SetEnabled(bool(_rewardPreview->GetSprite()));
    }
    if (setFill) SetFill(GetNodeFill(stars));
}

void ProgressionMapHud::SetAreaNodeNumber(int stars) {
    const AreaNode* node = nullptr;
    int number = 0;
    const bool hasNext = ProgressionMapProgress::TryGetNextLockedNode(stars, node, number);
    if (_areaNodeNumber) _areaNodeNumber->SetText(hasNext ? std::to_string(number) : "");
}

Ref<Sprite> ProgressionMapHud::GetNextRewardSprite(const AreaNode& node) const {
    if (node._rewardCoins > 0) return _coinsImage;
    if (node._rewardGems > 0) return _gemsImage;
    return node._rewardCardId.empty() ? nullptr : MapReward::PreviewOfCard(node._rewardCardId);
}

float ProgressionMapHud::GetNodeFill(int stars) {
    const int between = ProgressionMapProgress::GetStarsBetweenLastAndNextNode(stars);
    if (between < 1) return 1;
    return Clamp01(float(ProgressionMapProgress::GetStarsSinceLastUnlockedNode(stars)) / float(between));
}

Task<> ProgressionMapHud::PlayReturnFillAsync(int fromStars, int toStars, CancelToken) {
    constexpr double LongestWait = 3;  // seconds
    const double deadline = Time::UnscaledNow() + LongestWait;
    while (IsMenuCovered() && Time::UnscaledNow() < deadline) co_await NextFrame();
    co_await NextFrame();
    _shownStars = toStars;
    ApplyHud(toStars, false);
    const float from = GetNodeFill(fromStars), to = GetNodeFill(toStars);
    if (fromStars >= toStars || to >= from) co_return PlayFill(from, to);
    // A node was reached: the bar runs full under its number, and begins anew under the next.
    SetAreaNodeNumber(fromStars);
    _nodeStarsWhenFillEnds = toStars;
    PlayFill(from, 1, [this, to] {
        SetAreaNodeNumber(std::exchange(_nodeStarsWhenFillEnds, -1));
        PlayFill(0, to);
    });
}

void ProgressionMapHud::PlayFill(float from, float to, std::function<void()> onComplete) {
    SetFill(from);
    if (!_fillBar || Approximately(from, to)) return onComplete ? onComplete() : void();
    Tween fill(from, to, FillDuration, [this](float value) { SetFill(value); });
    if (onComplete) fill.OnComplete(std::move(onComplete));
    _fillHandle = fill.Ease(Ease::OutSine).Unscaled().Link(_fillBar).Start();
}

void ProgressionMapHud::SetFill(float fill) {
    if (_fillBar) _fillBar->SetFillAmount(fill);
}

void ProgressionMapHud::CancelMotion() {
    _returnCancellation.Cancel();
    _fillHandle.Cancel();
    if (_nodeStarsWhenFillEnds >= 0) SetAreaNodeNumber(std::exchange(_nodeStarsWhenFillEnds, -1));
}

}  // namespace flumeway
