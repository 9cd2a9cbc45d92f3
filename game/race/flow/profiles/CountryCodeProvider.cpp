#include "game/race/flow/profiles/CountryCodeProvider.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/system/WebRequest.h"

namespace flumeway {

using namespace engine;

FIELDS(WebCountryData, country, countryCode)
FIELDS(CountryCodeProvider, lookupAddress)

void CountryCodeProvider::Get(Callback callback) { Instance()->Ask(std::move(callback)); }

Task<> CountryCodeProvider::Ask(Callback callback) {
    std::string answer;
    if (!lookupAddress.empty()) {
        const Task<std::string> loading = LoadText(lookupAddress);
        answer = co_await loading;
    }
    if (IsAlive() && callback) callback(CodeOf(answer));
}

Task<std::string> CountryCodeProvider::LoadText(std::string url) {
    WebResponse response;
    if (url.starts_with("https://")) {
        constexpr size_t MostBytes = 4096;  // a country's name and code take a hundred
        const Task<WebResponse> sending = Send({.url = url, .mostBytes = MostBytes});
        response = co_await sending;
    } else {
        response.error = "only https addresses are asked";
    }
    if (response.Succeeded()) co_return response.body;
    Log::Error("Request error [{0}, {1}]", url, response.error);
    co_return "";
}

std::string CountryCodeProvider::CodeOf(std::string_view answer) {
    try {
        if (answer.empty() || !Json::Parse(answer).IsObject()) return DEFAULT_CODE;
        WebCountryData data;
        OverwriteFromJson(data, answer, "the player's country");
        return data.countryCode;
    } catch (const JsonError& error) {
        Log::Error("Error parsing country code [{0}]", error.what());
        return DEFAULT_CODE;
    }
}

}  // namespace flumeway
