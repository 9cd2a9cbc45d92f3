#include "game/foundation/LanguageManager.h"

#include "engine/core/FormatCulture.h"
#include "game/foundation/Localization.h"

namespace flumeway {

using namespace engine;

bool LanguageManager::IsLatinAmericanSpanishCulture(std::string_view cultureName) {
    constexpr std::string_view regions[] = {"419", "MX", "AR", "BO", "BZ", "CL", "CO", "CR", "CU", "DO", "EC",
                                            "SV",  "GT", "HN", "NI", "PA", "PY", "PE", "PR", "UY", "VE"};
    const std::string name = ToUpper(cultureName);
    return name.starts_with("ES-") && std::ranges::count(regions, name.substr(name.rfind('-') + 1)) > 0;
}

std::string LanguageManager::LanguageCodeOf(std::string_view cultureName) {
    const std::string name = ToUpper(cultureName);
    if (name == "PT-BR") return name;
    if (IsLatinAmericanSpanishCulture(name)) return "ES-MX";
    const std::string language = name.substr(0, name.find('-'));
    if (language == "ZH") {
        const bool traditional =
            name.find("HANT") != name.npos || name.ends_with("-TW") || name.ends_with("-HK") || name.ends_with("-MO");
        return traditional ? "ZH-TW" : "ZH-CN";
    }
    constexpr std::string_view known[] = {"EN", "FR", "ES", "JA", "RU", "KO", "ID", "DE", "IT", "PT", "TR", "UK", "NL"};
    return std::ranges::count(known, language) ? language : "EN";
}

Task<> LanguageManager::SetLanguageAsync(std::string languageCode) {
    return Localization::SetLanguageAsync(std::move(languageCode));
}
Task<> LanguageManager::ForceSetLanguageFromApplicationSystemLanguageAsync() {
    return SetLanguageAsync(LanguageCodeOf(Culture::DeviceName()));
}

}  // namespace flumeway
