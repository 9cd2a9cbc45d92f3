// Something free that can be claimed again 24 hours after the last time.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class DailyDeal {
public:
    static constexpr int DEAL_COOLDOWN_SECONDS = 86400;

    explicit DailyDeal(std::string key) : lastClaim(std::move(key)) {}

    bool IsCooldownOver() const { return SecondsLeft() == 0; }
    std::string CooldownText() const;  // "23h05m09s"
    void RecordClaim() const;
    void Reset() const { lastClaim.Clean(); }

private:
    int64_t SecondsLeft() const;

    PlayerPrefsInt lastClaim;  // seconds since 1970 in UTC; older games wrote the date as yyyymmdd
};

}  // namespace flumeway
