#include "game/sdk/core/Extensions.h"

#include "engine/core/FormatCulture.h"
#include "engine/data/Json.h"
#include "engine/system/Desktop.h"

#include <random>

namespace flumeway {

using namespace engine;

namespace {

const DateTime epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);

}  // namespace

int TimeUtils::NowAsTimeStamp() { return int((DateTime::UtcNow() - epoch).ticks / TimeSpan::TicksPerSecond); }
std::optional<DateTime> TimeUtils::TimeStampToDateTime(int seconds) {
    if (seconds < 0) return std::nullopt;
    return epoch + TimeSpan{seconds * TimeSpan::TicksPerSecond};
}

std::string DateTimeExtension::ToIsoFormat(DateTime date) {
    const std::string thousandths = std::to_string(1000 + date.ticks % TimeSpan::TicksPerSecond / 10'000);
    return date.ToText("yyyy-MM-ddTHH:mm:ss") + "." + thousandths.substr(1) + "Z";
}

void DictionaryExtension::AddIfNotNull(Json& dictionary, std::string_view key, std::string_view value,
                                       std::optional<std::string> defaultValue) {
    if (!value.empty()) dictionary.Set(key, value);
    else if (defaultValue) dictionary.Set(key, *defaultValue);
}

std::string DictionaryExtension::ToJson(Json dictionary) {
    for (const std::string& key : std::vector(dictionary.Keys()))
        if (dictionary[key].IsNull()) dictionary.Remove(key);
    return dictionary.ToText();
}

void StringExtension::CopyToClipboard(std::string_view text) { Desktop::CopyToClipboard(text); }

std::string PrivacyUtils::GetLocale() {
    const std::string culture = Culture::DeviceName();  // "en-US", "zh-Hant-TW", "es-419"
    const std::string country = culture.substr(culture.rfind('-') + 1);
    return country.size() == 2 && culture.size() > 2 ? ToUpper(country) : std::string();
}

std::string NewGuid() {
    std::random_device source;
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : guid) {
        const unsigned digit = source() & 15;
        if (c == 'x') c = "0123456789abcdef"[digit];
        else if (c == 'y') c = "89ab"[digit & 3];
    }
    return guid;
}

}  // namespace flumeway
