// Decides what stands in the one place for large messages in the middle of the screen: whether a new one shows at once,
// joins the one that is there or waits, and when the next one comes. It draws nothing: the view carries out what this
// says. All times are seconds of one clock, the caller's.
#pragma once

#include "game/ui/notifications/NotifInfo.h"

#include <functional>
#include <vector>

namespace flumeway {

class CentreToasterQueue {
public:
    static constexpr double PopSeconds = 0.4f, HoldSeconds = 1, OutSeconds = 0.2f;  // a message's life
    static constexpr double MaxKoSeconds = 2.5f;  // of one that further knock-outs join, all in all
    static constexpr double MaxWaitSeconds = 2;   // then it is no news any more

    enum class Decision { ShowNow = 0, JoinCurrent = 1, Wait = 2 };
    enum class Step { None = 0, Leave = 1, ShowNext = 2 };
    struct Waiting {
        NotifInfo Info;
        double Since;
        int Count;  // how many knock-outs it stands for
    };

    Decision Submit(const NotifInfo& info, double time);
    // Each frame. `next` is filled with ShowNext. Waiting ones of which `isStillDue` says no are dropped.
    Step Tick(double time, const std::function<bool(const NotifInfo&)>& isStillDue, std::optional<Waiting>& next);
    bool Hold(double time);     // until Release nothing new comes; true: the one that is there leaves now
    void Release(double time);  // those that wait begin their wait anew
    void Clear();
    void StartCurrent(NotificationType type, double time);

    bool IsHeld = false;
    NotificationType CurrentType() const { return _currentType; }  // None: the place is free
    int WaitingCount() const { return int(_waiting.size()); }
    bool IsIdle() const { return _currentType == NotificationType::None && _waiting.empty(); }

private:
    void Queue(const NotifInfo& info, double time);

    std::vector<Waiting> _waiting;
    NotificationType _currentType = NotificationType::None;
    double _currentShownAt = 0;
    double _currentHoldEnd = 0;  // when it is to leave, or began to
    bool _isCurrentLeaving = false;
};

}  // namespace flumeway
