// Small helpers of the maker's services: dates as they are sent, JSON objects, the device.
#pragma once

#include "engine/core/DateTime.h"

namespace engine {
class Json;
}

namespace flumeway {

struct TimeUtils {
    static int NowAsTimeStamp();                                              // seconds since 1970, UTC
    static int64_t NowInMilliseconds();                                       // the same
    static std::optional<engine::DateTime> TimeStampToDateTime(int seconds);  // none before 1970
};

struct DateTimeExtension {
    static std::string ToIsoFormat(engine::DateTime date);  // "2026-01-15T12:00:00.000Z"
};

struct DictionaryExtension {
    // The value, else the default, else nothing at all.
    static void AddIfNotNull(engine::Json& dictionary, std::string_view key, std::string_view value,
                             std::optional<std::string> defaultValue = std::nullopt);
    static std::string ToJson(engine::Json dictionary);  // compact, without its null entries
};

struct StringExtension {
    static void CopyToClipboard(std::string_view text);
};

struct PrivacyUtils {
    static std::string GetLocale();  // the device's country, "FR"; empty where it sets none
};

std::string NewGuid();  // at random, in lower case: "1b4e28ba-2fa1-4d9c-883f-0016d3cca427"

}  // namespace flumeway
