#include "game/meta/shop/store/DailyDeal.h"

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/texts/TimeTexts.h"

namespace flumeway {

using namespace engine;

namespace {

int64_t SecondsSince1970(DateTime date) { return (date - DateTime(1970, 1, 1)).ticks / TimeSpan::TicksPerSecond; }

// From 2038 on the seconds need the sign's bit, too; before, a value below 0 is none.
int64_t NormalizeLegacyClaimTimestamp(int stored, int64_t now) {
    constexpr int LEGACY_UTC_DATE_FORMAT_MAX = 99999999;
    if (stored < 0) return now > INT32_MAX ? uint32_t(stored) : 0;
    if (stored == 0 || stored > LEGACY_UTC_DATE_FORMAT_MAX) return stored;
    const std::optional<DateTime> date = DateTime::ParseExact(std::to_string(stored), "yyyyMMdd");
    return date ? SecondsSince1970(*date) : 0;
}

}  // namespace

int64_t DailyDeal::SecondsLeft() const {
    const int64_t now = SecondsSince1970(DateTime::UtcNow());
    const int64_t claim = NormalizeLegacyClaimTimestamp(lastClaim.Value(), now);
    return claim < 1 ? 0 : std::max<int64_t>(0, claim + DEAL_COOLDOWN_SECONDS - now);
}

std::string DailyDeal::CooldownText() const {
    const int64_t left = SecondsLeft();
    return FormatTime("{0}h{1:D2}m{2:D2}s", left / 3600, left / 60 % 60, left % 60);
}

void DailyDeal::RecordClaim() const {
    lastClaim.SetValue(int(uint32_t(SecondsSince1970(DateTime::UtcNow()))));
    PlayerPrefsFlush::FlushNow();
}

}  // namespace flumeway
