/*
 * Keeps one place on the screen as a small state machine: free, taken, or being left. Submit
 * shows, joins or queues a message, Tick moves the state on by the clock and tells the caller what
 * to draw, and Hold and Release stop and resume the intake. There are no timers in here, so a
 * message leaves and the next one comes only if Tick is called again and again with a rising time.
 */
#include "game/ui/notifications/CentreToasterQueue.h"

#include <algorithm>

namespace flumeway {

namespace {

// Relies on the order of the enum: the tiers must stay together, with Speed first and Shark last.
bool IsTierType(NotificationType type) {
    return type >= NotificationType::PowerTierSpeed && type <= NotificationType::PowerTierShark;
}
bool HasPriority(NotificationType type) { return type == NotificationType::Kill || IsTierType(type); }

}  // namespace

void CentreToasterQueue::StartCurrent(NotificationType type, double time) {
    _currentType = type;
    _isCurrentLeaving = false;
    _currentShownAt = time;
    // Shown at 10, a message is told to leave at 11.4 and frees the place at 11.6.
    _currentHoldEnd = time + PopSeconds + HoldSeconds;
}

CentreToasterQueue::Decision CentreToasterQueue::Submit(const NotifInfo& info, double time) {
    const bool isKill = info.Type == NotificationType::Kill;
    if (!IsHeld && isKill && _currentType == NotificationType::Kill && !_isCurrentLeaving) {
        // Shown at 10, a knock-out at 11 moves the end to 12. Another at 11.8 would give 12.8, but
        // the cap is 10 + 2.5 - 0.2 = 12.3.
        _currentHoldEnd = std::min(time + HoldSeconds, _currentShownAt + MaxKoSeconds - OutSeconds);
        return Decision::JoinCurrent;
    }
    // Idle also means that nobody waits, so a newcomer cannot overtake the queue.
    if (!IsHeld && IsIdle()) {
        StartCurrent(info.Type, time);
        return Decision::ShowNow;
    }
    Queue(info, time);
    return Decision::Wait;
}

// One of its kind takes the place of an earlier one: of the power tiers only the latest counts, knock-outs add up.
void CentreToasterQueue::Queue(const NotifInfo& info, double time) {
    for (Waiting& waiting : _waiting) {
        const NotificationType type = waiting.Info.Type;
        if (type != info.Type && !(IsTierType(type) && IsTierType(info.Type))) continue;
        // The entry keeps its place in the line, but its waiting time starts anew.
        waiting = {info, time, info.Type == NotificationType::Kill ? waiting.Count + 1 : 1};
        return;
    }
    _waiting.push_back({info, time, 1});
}

CentreToasterQueue::Step CentreToasterQueue::Tick(double time, const std::function<bool(const NotifInfo&)>& isStillDue,
                                                  std::optional<Waiting>& next) {
    next.reset();
    if (_currentType != NotificationType::None) {
        if (!_isCurrentLeaving) {
            if (time < _currentHoldEnd) return Step::None;
            // Leave is reported once. _currentHoldEnd stays as the moment from which the way out
            // is counted.
            _isCurrentLeaving = true;
            return Step::Leave;
        }
        if (time < _currentHoldEnd + OutSeconds) return Step::None;
        // No return here: the call that frees the place may already pick the next message.
        _currentType = NotificationType::None;
        _isCurrentLeaving = false;
    }
    if (IsHeld) return Step::None;
    std::erase_if(_waiting, [&](const Waiting& one) {
        return time - one.Since > MaxWaitSeconds || (isStillDue && !isStillDue(one.Info));
    });
    if (_waiting.empty()) return Step::None;
    // The first with priority goes ahead of the others; without one, the front of the line is
    // taken.
    auto picked =
        std::find_if(_waiting.begin(), _waiting.end(), [](const Waiting& one) { return HasPriority(one.Info.Type); });
    if (picked == _waiting.end()) picked = _waiting.begin();
    next = *picked;
    _waiting.erase(picked);
    StartCurrent(next->Info.Type, time);
    return Step::ShowNext;
}

bool CentreToasterQueue::Hold(double time) {
    IsHeld = true;
    if (_currentType == NotificationType::None || _isCurrentLeaving) return false;
    _isCurrentLeaving = true;
    // Moved to now, so that Tick counts OutSeconds from the forced exit.
    _currentHoldEnd = time;
    return true;
}

void CentreToasterQueue::Release(double time) {
    IsHeld = false;
    // The time spent on hold must not count towards MaxWaitSeconds.
    for (Waiting& waiting : _waiting) waiting.Since = time;
}

// This drops a hold as well, so the caller has to set it again if it still applies.
void CentreToasterQueue::Clear() { *this = CentreToasterQueue(); }

}  // namespace flumeway
