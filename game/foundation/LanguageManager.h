// Chooses the language of the game's texts from what the device is set to.
#pragma once

#include "engine/async/Task.h"

#include <string>

namespace flumeway {

struct LanguageManager {
    static engine::Task<> ForceSetLanguageFromApplicationSystemLanguageAsync();
    static void ForceSetLanguageFromApplicationSystemLanguage();       // without waiting
    static engine::Task<> SetLanguageAsync(std::string languageCode);  // "PT-BR"

    // The game's language for a device's "pt-BR", "es-419", "zh-Hant-TW"; English where it has none.
    static std::string LanguageCodeOf(std::string_view cultureName);
    static bool IsLatinAmericanSpanishCulture(std::string_view cultureName);
};

}  // namespace flumeway
