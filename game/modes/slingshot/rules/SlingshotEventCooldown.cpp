/*
 * Stores the moment of completion as Unix seconds, split over two 32-bit preferences, and works
 * out from it how long the mode stays closed. MarkCompleted writes the clock's time and raises the
 * reset flag, which stays up until MarkResetDone or Clear. The length of the cooldown is not
 * stored: callers pass the hours each time, so a changed length also applies to a cooldown that is
 * already running.
 */
#include "game/modes/slingshot/rules/SlingshotEventCooldown.h"

#include "engine/core/Maths.h"
#include "engine/data/Preferences.h"

namespace flumeway {

using namespace engine;

SlingshotEventCooldown::SlingshotEventCooldown(Clock nowProvider, const std::string& keyPrefix)
    : _nowProvider(nowProvider ? std::move(nowProvider) : GetUtcNow),
      completedAtHigh(keyPrefix + "SlingshotEventCompletedAt.High"),
      completedAtLow(keyPrefix + "SlingshotEventCompletedAt.Low"),
      resetPending(keyPrefix + "SlingshotEventResetPending") {}

int64_t SlingshotEventCooldown::GetUtcNow() {
    return (DateTime::UtcNow() - DateTime(1970, 1, 1)).ticks / TimeSpan::TicksPerSecond;
}

int64_t SlingshotEventCooldown::CompletedAt() const {
    // The low half passes through uint32_t because a negative int would be sign-extended and fill
    // the high half with ones. 3000000000, for one, is stored as high 0 and low -1294967296.
    return int64_t(completedAtHigh.Value()) << BITS_PER_INT | uint32_t(completedAtLow.Value());
}

void SlingshotEventCooldown::SetCompletedAt(int64_t seconds) {
    completedAtHigh.SetValue(int(seconds >> BITS_PER_INT));
    completedAtLow.SetValue(int(seconds));
    Preferences::Save();
}

TimeSpan SlingshotEventCooldown::GetRemaining(int cooldownHours) const {
    constexpr int64_t Latest = DateTime::MaximumTicks / TimeSpan::TicksPerSecond;  // a stored time may be anything
    if (cooldownHours <= 0 || CompletedAt() <= 0) return {};
    // Capping the stored time before adding keeps the sum from overflowing. The clamp below turns
    // an end that has passed into zero.
    const int64_t seconds = Min(CompletedAt(), Latest) + cooldownHours * SECONDS_PER_HOUR - _nowProvider();
    return {Clamp(seconds, int64_t(0), Latest) * TimeSpan::TicksPerSecond};
}

void SlingshotEventCooldown::MarkCompleted() {
    SetCompletedAt(_nowProvider());
    resetPending.SetValue(true);
}

void SlingshotEventCooldown::Clear() {
    completedAtHigh.Clean();
    completedAtLow.Clean();
    resetPending.Clean();
}

void SlingshotEventCooldown::SetRemainingSeconds(int cooldownHours, int64_t remainingSeconds) {
    // Dates the completion back so that just the wanted rest is left: with 24 hours and 600
    // seconds to go, it lies 85800 seconds in the past. The reset flag is left as it was.
    if (cooldownHours < 1 || remainingSeconds < 1) Clear();
    else SetCompletedAt(_nowProvider() + remainingSeconds - cooldownHours * SECONDS_PER_HOUR);
}

}  // namespace flumeway
