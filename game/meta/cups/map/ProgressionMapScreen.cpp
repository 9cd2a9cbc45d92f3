/*
 * Plays the map's advance from the last seen total to the present one and gives out the rewards it
 * passes. Open builds the layout, places a view for each reward on its pedestal and starts
 * PlayProgress, which drives bar, pedestals, scrolling and rewards through ApplyAnimatedStars.
 * Currency is granted as the bar passes it, while skins wait in _pendingSkins until the bar stands
 * still. The seen total is stored at the very end, so a run that is cancelled starts from the same
 * place next time.
 */
#include "game/meta/cups/map/ProgressionMapScreen.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/interface/ScrollView.h"
#include "game/meta/cups/map/ProgressionMapLayout.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/map/ProgressionMapViews.h"
#include "game/meta/cups/map/UIPathProgressBar.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"

#include <charconv>

namespace flumeway {

using namespace engine;

class MainMenuScreen;

FIELDS(ProgressionMapScreen, _layout, _progressFill, _skinReward, _currencyReward, _scrollRect)
METHODS(ProgressionMapScreen, Callback_OnBackButtonClicked)

void ProgressionMapScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    // Drops the callback of an earlier opening; the manager sets the new one once the screen is
    // open.
    OnCloseCallback = nullptr;
    NavigationBar::Instance()->Hide(true);
    // Must come before SpawnRewards, which looks for the pedestals made here.
    _layout->Build();
    SpawnRewards();
    // Ends a run that may still be going and leaves a fresh source for the new one.
    std::exchange(_progressCancellation, {}).Cancel();
    PlayProgress(_progressCancellation.Token());
}

void ProgressionMapScreen::Close(bool useTransition, TransitionParams transitionParams) {
    _progressCancellation.Cancel();
    UIScreen::Close(useTransition, std::move(transitionParams));
    // Called through a copy, so the callback may replace or clear the member while it runs.
    if (const std::function<void()> callback = OnCloseCallback) callback();
}

void ProgressionMapScreen::Callback_OnBackButtonClicked() {
    LoadingView::Show([] { NavigationBar::Instance()->OpenTab<MainMenuScreen>(); }, nullptr, true, true,
                      "Callback_OnBackButtonClicked");
}

void ProgressionMapScreen::CachePedestals() {
    constexpr std::string_view Prefix = "Pedestal_";
    for (const Ref<RectTransform>& rect : Owner().FindAllBelow<RectTransform>(true)) {
        const std::string& name = rect->Owner().Name();
        const char* const end = name.data() + name.size();
        int number = 0;
        // The rest of the name must be digits to its end: "Pedestal_12" is taken as 12,
        // "Pedestal_12b" is passed over.
        if (name.starts_with(Prefix) && std::from_chars(name.data() + Prefix.size(), end, number).ptr == end)
            _pedestals[number] = &rect->Owner();
    }
}

void ProgressionMapScreen::SpawnRewards() {
    for (const SpawnedMapReward& spawned : std::exchange(_rewards, {})) Destroy(&spawned.view->Owner());
    if (_pedestals.empty()) CachePedestals();
    for (const ProgressionMapNodeReward& node : ProgressionMapProgress::GetNodeRewards()) {
        const auto pedestal = _pedestals.find(node.PedestalNumber);
        // Odd pedestals stand on the left, so their rewards go to the right, towards the middle,
        // and the other way round.
        Vector2 place = node.PedestalNumber % 2 == 1 ? RIGHT_REWARDS_OFFSET : LEFT_REWARDS_OFFSET;
        for (const MapReward& reward : MapReward::Of(node)) {
            // Tested inside the loop, so a missing pedestal is reported once, and just for a node
            // that has rewards.
            if (pedestal == _pedestals.end()) {
                Log::Warning("[ProgressionMap] Missing Pedestal_{0} for node {1}.", node.PedestalNumber,
                             node.NodeIndex);
                break;
            }
            _rewards.push_back({reward, MakeView(reward, *pedestal->second)});
            RectTransform& rect = *RectTransform::Of(_rewards.back().view->Owner());
            rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
            rect.SetAnchoredPosition(place);
            // Further rewards of the same node are stacked from the first one.
            place.y += REWARD_STACK_OFFSET_Y;
        }
    }
}

Ref<ProgressionMapRewardView> ProgressionMapScreen::MakeView(const MapReward& reward, SceneObject& pedestal) const {
    if (reward.IsSkin()) {
        ProgressionMapRewardSkin& skin = CopyOf(*_skinReward, &pedestal);
        skin.Setup(MapReward::PreviewOfCard(reward.CardId), reward.SkinName(), reward.IsClaimed());
        return &skin;
    }
    ProgressionMapRewardCurrency& currency = CopyOf(*_currencyReward, &pedestal);
    currency.Setup(reward.Amount, reward.IsCoins(), reward.IsClaimed());
    return &currency;
}

bool ProgressionMapScreen::SpawnedMapReward::Grant() const {
    const bool isGiven = reward.Grant(&view->Owner());
    // The view changes only if the reward was really given.
    if (isGiven) view->SetClaimed(true);
    return isGiven;
}

Task<> ProgressionMapScreen::PlayProgress(CancelToken) {
    constexpr float StarsPerSecond = 25;
    const int toStars = ProgressionMapProgress::Stars();
    const auto from = float(ProgressionMapProgress::LastSeenStars()), to = float(toStars);
    _currencyCursor = 0;
    _pendingSkins.clear();
    // The layout may have been built just now; this brings its sizes up to date before they are
    // used for scrolling.
    Canvas::ForceUpdate();
    ApplyAnimatedStars(from);
    co_await EndOfFrame();
    // Repeated after the frame's end, when the content has its final size.
    ScrollToStars(from);
    // A gap of 50 stars adds 2 seconds to the minimum, up to the maximum.
    const float duration = Min((to - from) / StarsPerSecond + PROGRESS_DURATION_MIN, PROGRESS_DURATION_MAX);
    for (float seconds = 0; from < to && seconds < duration;) {
        co_await NextFrame();
        seconds += Time::UnscaledDelta();
        // The last step takes the exact total, so a reward right at it is not missed through
        // rounding.
        ApplyAnimatedStars(seconds < duration ? Lerp(from, to, Eased(Ease::InOutSine, seconds / duration)) : to);
    }
    for (size_t i = 0; i < _pendingSkins.size(); ++i) {
        const bool isGiven = _pendingSkins[i].Grant();
        // Pauses between skins, but not after one that was not given or after the last.
        if (isGiven && i + 1 < _pendingSkins.size()) co_await UnscaledSeconds(SKIN_REWARD_INTERVAL);
    }
    ProgressionMapProgress::SetLastSeenStars(toStars);
}

void ProgressionMapScreen::ApplyAnimatedStars(float stars) {
    const float point = ProgressionMapProgress::GetMapPointPosition(stars);
    _progressFill->SetProgress(_progressFill->GetProgressAtPointIndex(point));
    _layout->ShowPosition(point);
    ScrollToStars(stars);
    // A loop, as one frame can pass several rewards. The cursor only moves forward within a run,
    // so each is handled once; the first call also goes through those at or below the seen total.
    while (_currencyCursor < _rewards.size() && stars >= float(_rewards[_currencyCursor].reward.CumulativeStars)) {
        const SpawnedMapReward passed = _rewards[_currencyCursor++];
        if (!passed.reward.IsSkin()) passed.Grant();
        else if (!passed.reward.IsClaimed()) _pendingSkins.push_back(passed);
    }
}

void ProgressionMapScreen::ScrollToStars(float stars) {
    const Rect content = _scrollRect->content->GetRect();
    const float view = _scrollRect->Viewport().Height(), range = content.height - view;
    Vector3 target;
    // With no more than one unit to scroll there is nothing to do, and the division below would be
    // by almost nothing or zero.
    if (range <= 1 ||
        !_progressFill->TryGetWorldPositionAtPointIndex(ProgressionMapProgress::GetMapPointPosition(stars), target))
        return;
    const float fromTop = content.y + content.height - _scrollRect->content->Owner().ToLocal(target).y;
    // Stops leftover motion from a swipe, which would pull the view away from the position set
    // next.
    _scrollRect->StopMovement();
    // Puts the target in the middle of the view; 1 is the top and 0 the bottom. With content of
    // 4000 and a view of 1000, a target 2000 from the top gives 1 - 1500 / 3000 = 0.5, and one 300
    // from the top is clamped to 1.
    _scrollRect->SetVerticalPosition(Clamp01(1 - (fromTop - view / 2) / range));
}

}  // namespace flumeway
