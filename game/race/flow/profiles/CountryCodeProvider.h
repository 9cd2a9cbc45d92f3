// Asks a web service from which country the player plays. It never fails outward: without an answer that can be read,
// the country is the default one.
#pragma once

#include "engine/async/Task.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

struct WebCountryData {  // the service's answer
    std::string country;
    std::string countryCode;
    static const engine::FieldTable& Fields();
};

class CountryCodeProvider : public SingletonMB<CountryCodeProvider> {
    COMPONENT_TYPE(CountryCodeProvider, SingletonMB<CountryCodeProvider>)

public:
    static constexpr const char* DEFAULT_CODE = "US";
    using Callback = std::function<void(const std::string& code)>;

    std::string lookupAddress;  // "https://..."; empty: nobody is asked

    static void Get(Callback callback);
    static std::string CodeOf(std::string_view answer);  // empty where it names no country

private:
    engine::Task<> Ask(Callback callback);
    static engine::Task<std::string> LoadText(std::string url);  // empty after an error
};

}  // namespace flumeway
