// When the player last completed the event, which closes the mode for a while, and whether its progress is yet to be
// wiped.
#pragma once

#include <functional>

#include "engine/core/DateTime.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class SlingshotEventCooldown {
public:
    using Clock = std::function<int64_t()>;  // Unix seconds

    explicit SlingshotEventCooldown(Clock nowProvider = nullptr, const std::string& keyPrefix = {});

    engine::TimeSpan GetRemaining(int cooldownHours) const;
    bool IsOnCooldown(int cooldownHours) const { return GetRemaining(cooldownHours).ticks > 0; }
    bool isResetPending() const { return resetPending.Value(); }

    void MarkCompleted();
    void MarkResetDone() { resetPending.SetValue(false); }
    void Clear();
    void SetRemainingSeconds(int cooldownHours, int64_t remainingSeconds);

    static int64_t GetUtcNow();

private:
    static constexpr int64_t SECONDS_PER_HOUR = 3600;
    static constexpr int BITS_PER_INT = 32;

    int64_t CompletedAt() const;  // 0 or less: never
    void SetCompletedAt(int64_t seconds);

    Clock _nowProvider;
    PlayerPrefsInt completedAtHigh;
    PlayerPrefsInt completedAtLow;
    PlayerPrefsBool resetPending;
};

}  // namespace flumeway
