#include "game/meta/shop/store/DailyDeal.h"

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/texts/TimeTexts.h"

namespace flumeway {

using namespace engine;

namespace {

int64_t SecondsSince1970(DateTime date) { return (date - DateTime(1970, 1, 1)).ticks / TimeSpan::TicksPerSecond; }

int64_t NormalizeLegacyClaimTimestamp(int stored) {
    constexpr int LEGACY_UTC_DATE_FORMAT_MAX = 99999999;
    if (stored <= 0) return 0;
    if (stored > LEGACY_UTC_DATE_FORMAT_MAX) return stored;
    const std::optional<DateTime> date = DateTime::ParseExact(std::to_string(stored), "yyyyMMdd");
    return date ? SecondsSince1970(*date) : 0;
}

}  // namespace

int64_t DailyDeal::SecondsLeft() const {
    const int64_t claim = NormalizeLegacyClaimTimestamp(lastClaim.Value());
    if (claim < 1) return 0;
    return std::max<int64_t>(0, claim + DEAL_COOLDOWN_SECONDS - SecondsSince1970(DateTime::UtcNow()));
}

std::string DailyDeal::CooldownText() const {
    const int64_t left = SecondsLeft();
    return FormatTime("{0}h{1:D2}m{2:D2}s", left / 3600, left / 60 % 60, left % 60);
}

void DailyDeal::RecordClaim() const {
    lastClaim.SetValue(int(SecondsSince1970(DateTime::UtcNow())));
    PlayerPrefsFlush::FlushNow();
}

}  // namespace flumeway
