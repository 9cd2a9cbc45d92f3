// The texts that the player reads, by key, in the chosen language.
//
//     Localization::GetTranslation("NEXT_RACE")
//
// The device's language is chosen at first, unless one is stored. A text that a language lacks comes from its base
// ("ES" for "ES-MX"), then from English. Labels with a Translator follow when the language changes.
#pragma once

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/foundation/texts/LocalizationData.h"

namespace flumeway {

struct Localization {
    static constexpr std::string_view LANGUAGE_PP_KEY = "Localization_language_override";  // where the choice is stored

    static std::string LanguageCode();                       // "PT-BR"
    static const std::vector<std::string>& LanguageCodes();  // that there are texts for
    static const std::vector<std::string>& TranslationKeys();
    static const LocalizationSet& Set();
    static void SetForcedLanguage(std::string code);  // goes before the chosen one, and is not stored; empty: none
    static bool IsRightToLeftLanguage();

    static void Initialize();  // reads the texts and chooses the language; the first question does it
    // In the given language, or the chosen one. Empty, with a message, for a key that doesn't exist.
    static std::string GetTranslation(std::string_view key, std::string_view languageCode = {});
    static std::string TranslationOr(std::string_view key, std::string_view fallback);  // where the text is blank
    static bool KeyExist(std::string_view key);

    static void SetLanguage(std::string code) { SetLanguageAsync(std::move(code)); }
    static engine::Task<> SetLanguageAsync(
        std::string code);        // stored; over when its letters are there and all labels are right
    static void ResetLanguage();  // to the device's
    static void TranslateAll();
    static void Dispose();  // known keys give empty texts from now on; the end of the program frees the rest
};

struct LocalizationLanguageCode {
    static constexpr std::string_view englishLanguageCode = "EN", hebrewLanguageCode = "HE";

    static std::string GetLanguageCode(const LocalizationSet& set);  // the device's, or English with a message
    static std::string SystemLanguageToLanguageCode(std::string_view cultureName);  // "pt-BR", as the device says it
    static std::string LanguageOf(std::string_view cultureName);  // "PT"; of Chinese, which letters: "ZH-TW"
};

// For tools that look for labels that are too small: every key answers with its longest text.
class LocalizationDebugger : public engine::Component {
    COMPONENT_TYPE(LocalizationDebugger, engine::Component)

public:
    bool longestStringModeEnabled = false;
    static int GetRoughLength(std::string_view text);

protected:
    void OnCreate() override;
};

}  // namespace flumeway
