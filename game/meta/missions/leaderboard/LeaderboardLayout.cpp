/*
 * Plays the climb of the player's row through its rivals. Initialize works out the ranks and fills
 * the column, then ShowAsync saves the new rank and runs the animation: lift the row, scroll the
 * rivals past, settle it and refresh its rank. Two events, scrollEnded and rankUpdated, let the
 * owner time its sounds. Hide ends the animation and clears the column, so Initialize must come
 * before the next ShowAsync.
 */
#include "game/meta/missions/leaderboard/LeaderboardLayout.h"

#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaderboardLayout, _slotParent, _leaderboardData, _leaderboardRankData, _leaderboardAnimationData)

LeaderboardRankLogic& LeaderboardLayout::RankLogic() {
    // Made on first use, because the rank is asked for before Initialize has run.
    return _rankLogic ? *_rankLogic : _rankLogic.emplace(_leaderboardRankData);
}

void LeaderboardLayout::Initialize(int previousScore, int newScore) {
    EndAnimation();
    RankLogic().Initialize(previousScore, newScore);
    // The column is built once and refilled for each later showing.
    if (!column) column.emplace(Owner(), *_slotParent, _leaderboardData, RankLogic());
    column->Fill(_playerInfo);
}

Task<> LeaderboardLayout::ShowAsync() {
    SendEvent("show_leaderboard");
    RankLogic().SaveNewRank();
    Preferences::Save();  // a video may have paid for this climb, and the game end before it does
    isAnimating = true;
    // EndAnimation cancels the source even after a climb that finished normally, so each showing
    // needs a fresh one.
    animation = {};
    const CancelToken token = animation.Token();
    try {
        const Task<> climb = LaunchAnimationAsync(token);
        co_await climb;
    } catch (const std::exception&) {
        EndAnimation();
        // Passed on after the clean-up, so that the caller can log it and let the player continue.
        throw;
    }
    EndAnimation();
}

void LeaderboardLayout::EndAnimation() {
    // Cancels at most once per animation, so Initialize, Hide and ShowAsync can all call it
    // freely.
    if (std::exchange(isAnimating, false)) animation.Cancel();
}

void LeaderboardLayout::Hide() {
    EndAnimation();
    SendEvent("hide_leaderboard");
    if (column) column->Clear();
}

void LeaderboardLayout::SendEvent(std::string_view name) {
    Json context = Json::Object();
    // Without the analytics service the event is still sent, with an empty level and a game count
    // of 0.
    const AnalyticsManager* const analytics = TolvexBrumeServices::TryGet<AnalyticsManager>();
    context.Set("level_number", analytics ? analytics->CurrentLevel() : std::string());
    context.Set("game_count", std::to_string(analytics ? analytics->GameCount() : 0));
    context.Set("previous_rank", RankLogic().PlayerRank);
    context.Set("new_rank", RankLogic().NewRank);
    TolvexBrume::TrackCustomEventWithContext(name, context, "custom");
}

// The climb.

Task<> LeaderboardLayout::LaunchAnimationAsync(CancelToken token) {
    constexpr float _firstPlaceDuration = 1.5f, _delayBetweenAnimPhase = 0.3f;
    const Ref<LeaderboardAnimationData> data = _leaderboardAnimationData;
    const int rank = RankLogic().PlayerRank;
    // At either end of the ranking there is no scroll: the page just stands for 1.5 seconds, and
    // neither scrollEnded nor rankUpdated is raised.
    if (rank <= LeaderboardConst::firstRank || rank >= LeaderboardConst::lastRank) {
        co_await Seconds(_firstPlaceDuration);
        co_return;
    }
    // Chooses between two endings. A row with a placement animation stays enlarged until that
    // plays after the rank update; any other is scaled back to 1 before it.
    const bool hasPlacement = column->PlayerSlot()->HasPlacementAnimation();
    column->MovePlayerSlotInLayoutTransform();
    column->RefreshPlayerRankWithoutValidation();
    const Task<> lift = ScalePlayerSlotAsync(data->playerUpScaleFactor, data->playerUpScaleDuration, token);
    co_await lift;
    const Task<> scroll = ProcessSlotsAndScoreIncreaseAsync(token);
    co_await scroll;
    scrollEnded.Raise();
    if (!hasPlacement) co_await Seconds(_delayBetweenAnimPhase);
    column->MoveLastSlots();
    co_await NextFrame();
    column->SwitchLastSlotIndex();
    if (!hasPlacement) {
        const Task<> lower = ScalePlayerSlotAsync(1, data->playerDownScaleDuration, token);
        co_await lower;
        co_await Seconds(_delayBetweenAnimPhase);
    }
    rankUpdated.Raise();
    column->RefreshPlayerRank();
    if (hasPlacement) {
        const Task<> placement = PlacePlayerSlotAsync(token);
        co_await placement;
    }
    co_await Seconds(data->waitingTime);
}

// The first rows are the quickest. Those that fall behind the plan are taken at once, many in a frame.
Task<> LeaderboardLayout::ProcessSlotsAndScoreIncreaseAsync(CancelToken token) {
    constexpr int FewRanks = 9;
    constexpr float FewRanksDuration = 0.3f, _rankStepPower = 1.3f;
    const int steps = RankLogic().RankStep;
    // Up to 9 ranks take 0.3 seconds in all; more take the configured duration, 4 by default.
    const float duration = steps <= FewRanks ? FewRanksDuration : _leaderboardAnimationData->duration;
    const float direction = RankLogic().RankUp ? -1.0f : 1.0f;
    float spent = 0, planned = 0;
    for (int step = 0; step < steps; ++step) {
        rankProgressionProcessed.Raise(step);
        // Shares out the time that is left, and the last step divides by 1 and so gets all of it.
        // With 100 steps in 4 seconds the first gets 4 / 100^1.3, about 0.01 seconds; with 2 steps
        // in 0.3 seconds they get about 0.12 and 0.18.
        const float seconds = (duration - spent) / Pow(float(steps - step), _rankStepPower);
        planned += seconds;
        // A row that is animated costs at least a frame, however short its share. At 60 frames a
        // second, the first two of those 100 steps spend about 0.033 seconds against 0.030 planned
        // by the third, so the third moves without waiting.
        if (spent <= planned) {
            const double began = Time::RealNow();
            const Task<> move = MoveRivalsAsync(direction, seconds, token);
            co_await move;
            spent += float(Time::RealNow() - began);
        } else {
            for (const LeaderboardLayoutUI::Slot& slot : column->Slots()) slot->MoveSlot(column->Spacing(), direction);
        }
        // Needed after every row moved, in both branches, since the column's few slots stand for
        // all the ranks passed.
        column->SwitchLastSlotIndex();
    }
    // Set outright, so the final score does not depend on how the frames fell.
    column->PlayerSlot()->UpdateScore(RankLogic().NewScore);
}

Task<> LeaderboardLayout::MoveRivalsAsync(float direction, float duration, CancelToken) {
    float moved = 0;  // rows
    // Each pass moves only the difference to the share reached before, so the moves add up to one
    // row. For 0.1 seconds at 0.04 a frame they are 0.4, 0.4 and 0.2. A duration of 0 or less
    // moves the whole row without waiting for a frame.
    for (float time = 0; moved < 1;) {
        if (time < duration) {
            co_await NextFrame();
            time += Time::Delta();
        }
        const float share = time < duration ? time / duration : 1;
        for (const LeaderboardLayoutUI::Slot& slot : column->Slots())
            slot->MoveSlot(column->Spacing(), direction * (share - moved));
        moved = share;
    }
}

Task<> LeaderboardLayout::ScalePlayerSlotAsync(float finalScale, float duration, CancelToken) {
    const Ref<SceneObject> row = &column->PlayerSlot()->Owner();
    const float startScale = row->LocalScale().x;
    for (float time = 0; time < duration; time += Time::Delta()) {
        SetScale(*row, Lerp(startScale, finalScale, time / duration));
        co_await NextFrame();
    }
    // The loop stops short of the full share, so the exact scale is set here; with a duration of 0
    // this is the only step.
    SetScale(*row, finalScale);
}

Task<> LeaderboardLayout::PlacePlayerSlotAsync(CancelToken) {
    const LeaderboardLayoutUI::Slot row = column->PlayerSlot();
    // The row is still enlarged here, 1.1 by default, and the placement frames are given that
    // scale to start from.
    const float startScale = row->Owner().LocalScale().x;
    for (float time = 0; time < LeaderboardConst::placementDuration; time += Time::Delta()) {
        row->ApplyPlacementFrame(time, startScale);
        co_await NextFrame();
    }
}

}  // namespace flumeway
