/*
 * Turns a device's culture name into one of the game's language codes and hands it to
 * Localization. Names are put in upper case first, so the comparisons here don't depend on how the
 * device writes them. Special regional cases come first, then the list of known languages, then
 * the general fallback.
 */
#include "game/foundation/LanguageManager.h"

#include "engine/core/FormatCulture.h"
#include "game/foundation/texts/Localization.h"

namespace flumeway {

using namespace engine;

bool LanguageManager::IsLatinAmericanSpanishCulture(std::string_view cultureName) {
    constexpr std::string_view SpanishLatinAmericaRegions[] = {"419", "MX", "AR", "BO", "BZ", "CL", "CO",
                                                               "CR",  "CU", "DO", "EC", "SV", "GT", "HN",
                                                               "NI",  "PA", "PY", "PE", "PR", "UY", "VE"};
    const std::string name = ToUpper(cultureName);
    // Only the part after the last dash counts as the region: "es-419" gives "419" and matches,
    // "es-ES" gives "ES" and doesn't.
    return name.starts_with("ES-") &&
           std::ranges::count(SpanishLatinAmericaRegions, name.substr(name.rfind('-') + 1)) > 0;
}

std::string LanguageManager::LanguageCodeOf(std::string_view cultureName) {
    const std::string name = ToUpper(cultureName);
    // Has to come before the list below, which holds "PT" but not "PT-BR".
    if (name == "PT-BR") return name;
    if (IsLatinAmericanSpanishCulture(name)) return "ES-MX";
    const std::string language = LocalizationLanguageCode::LanguageOf(name);
    constexpr std::string_view known[] = {"EN", "FR", "ES", "JA", "RU", "ZH-CN", "ZH-TW", "KO",
                                          "ID", "DE", "IT", "PT", "TR", "UK",    "NL"};
    return std::ranges::count(known, language) ? language
                                               : LocalizationLanguageCode::SystemLanguageToLanguageCode(name);
}

Task<> LanguageManager::SetLanguageAsync(std::string languageCode) {
    return Localization::SetLanguageAsync(std::move(languageCode));
}
Task<> LanguageManager::ForceSetLanguageFromApplicationSystemLanguageAsync() {
    return SetLanguageAsync(LanguageCodeOf(Culture::DeviceName()));
}
void LanguageManager::ForceSetLanguageFromApplicationSystemLanguage() {
    // The task is dropped, so a caller can't tell from here when the language has changed.
    ForceSetLanguageFromApplicationSystemLanguageAsync();
}

}  // namespace flumeway
