/*
 * Converts between DateTime and Unix time, prepares JSON objects as text, and makes country codes
 * and random identifiers. The helpers are independent of each other and share only the constant
 * epoch.
 */
#include "game/sdk/core/Extensions.h"

#include "engine/core/FormatCulture.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWithKinds.h"
#include "engine/system/Desktop.h"
#include "game/sdk/core/Digests.h"

#include <cstdlib>

namespace flumeway {

using namespace engine;

namespace {

const DateTime epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);

}  // namespace

int TimeUtils::NowAsTimeStamp() { return int((DateTime::UtcNow() - epoch).ticks / TimeSpan::TicksPerSecond); }
int64_t TimeUtils::NowInMilliseconds() { return (DateTime::UtcNow() - epoch).ticks / 10'000; }
std::optional<DateTime> TimeUtils::TimeStampToDateTime(int seconds) {
    if (seconds < 0) return std::nullopt;
    return epoch + TimeSpan{seconds * TimeSpan::TicksPerSecond};
}

// Adding 1000 keeps the leading zeros: 7 ms gives 1007, then "007". Finer parts are cut off, not
// rounded. The "Z" is added without conversion, so the date must already be in UTC.
std::string DateTimeExtension::ToIsoFormat(DateTime date) {
    const std::string thousandths = std::to_string(1000 + date.ticks % TimeSpan::TicksPerSecond / 10'000);
    return date.ToText("yyyy-MM-ddTHH:mm:ss") + "." + thousandths.substr(1) + "Z";
}

// An empty value counts as missing, but an empty default is written.
void DictionaryExtension::AddIfNotNull(Json& dictionary, std::string_view key, std::string_view value,
                                       std::optional<std::string> defaultValue) {
    if (!value.empty()) dictionary.Set(key, value);
    else if (defaultValue) dictionary.Set(key, *defaultValue);
}

std::string DictionaryExtension::ToJson(Json dictionary) {
    // The keys are copied because Remove changes the dictionary during the loop. Only top-level
    // entries are checked.
    for (const std::string& key : std::vector(dictionary.Keys()))
        if (dictionary[key].IsNull()) dictionary.Remove(key);
    return ToTextWithKinds(dictionary);
}

void StringExtension::CopyToClipboard(std::string_view text) { Desktop::CopyToClipboard(text); }

std::string PrivacyUtils::GetLocale() {
    const std::string culture = Culture::DeviceName();  // "en-US", "zh-Hant-TW", "es-419"
    const std::string country = culture.substr(culture.rfind('-') + 1);
    // "zh-Hant-TW" gives "TW"; "419" is too long. A bare "en" has no hyphen and comes through
    // whole, so the second test rejects it.
    return country.size() == 2 && culture.size() > 2 ? ToUpper(country) : std::string();
}

std::string NewGuid() {
    uint8_t bytes[16];
    arc4random_buf(bytes, sizeof bytes);
    bytes[6] = uint8_t(0x40 | (bytes[6] & 15));  // version 4
    bytes[8] = uint8_t(0x80 | (bytes[8] & 63));
    std::string guid = ToHex(bytes);
    // Each place already counts the hyphens before it, so the order must stay ascending.
    for (const size_t place : {8, 13, 18, 23}) guid.insert(place, 1, '-');
    return guid;
}

}  // namespace flumeway
