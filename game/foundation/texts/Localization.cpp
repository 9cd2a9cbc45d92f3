#include "game/foundation/texts/Localization.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Utf8.h"
#include "engine/data/Preferences.h"
#include "engine/interface/Label.h"
#include "engine/scene/Scene.h"
#include "game/foundation/texts/FallbackFontsEnabler.h"
#include "game/foundation/texts/PlainText.h"
#include "game/foundation/texts/Translator.h"

#include <algorithm>
#include <set>

namespace flumeway {

using namespace engine;

FIELDS(LocalizationDebugger, longestStringModeEnabled)

namespace {

struct Mounted {
    bool isInitialized = false;
    std::string languageCode{LocalizationLanguageCode::englishLanguageCode}, forcedLanguage;
    std::vector<std::string> languageCodes, keys;
    std::set<std::string, std::less<>> keySet;  // still known after Dispose
    std::optional<LocalizationSet> set;

    const std::string& Code() const { return forcedLanguage.empty() ? languageCode : forcedLanguage; }
};
Static<Mounted> mounted;
Static<Ref<LocalizationDebugger>> _debugger;

void Mount() {
    const LocalizationSheet* const sheet = LocalizationIO::Sheet();
    mounted->keySet.clear();
    mounted->keys.clear();
    mounted->languageCodes = sheet ? sheet->languageCodes : std::vector<std::string>();
    if (!sheet) return mounted->set.reset();
    for (const LocalizationRow& row : sheet->translationRows) mounted->keys.push_back(row.key);
    mounted->keySet.insert(mounted->keys.begin(), mounted->keys.end());
    mounted->set = sheet->GetLocalizationSet();
}
Mounted& The() {
    if (!mounted->isInitialized) Localization::Initialize();
    return *mounted;
}

const std::string* FindText(const LocalizationSet& set, std::string_view code, std::string_view key) {
    const auto language = set.languages.find(code);
    if (language == set.languages.end()) return nullptr;
    const auto text = language->second.translations.find(key);
    return text == language->second.translations.end() || text->second.empty() ? nullptr : &text->second;
}

std::string LongestText(const LocalizationSet& set, std::string_view key) {
    std::string longest;
    for (const auto& [code, registry] : set.languages) {
        const std::string* const text = FindText(set, code, key);
        if (text && LocalizationDebugger::GetRoughLength(*text) > LocalizationDebugger::GetRoughLength(longest))
            longest = *text;
    }
    return longest;
}

}  // namespace

std::string Localization::LanguageCode() { return The().Code(); }
void Localization::SetForcedLanguage(std::string code) { The().forcedLanguage = std::move(code); }
const std::vector<std::string>& Localization::LanguageCodes() { return The().languageCodes; }
const std::vector<std::string>& Localization::TranslationKeys() { return The().keys; }
const LocalizationSet& Localization::Set() {
    static const LocalizationSet none;
    return The().set ? *The().set : none;
}
bool Localization::IsRightToLeftLanguage() { return LanguageCode() == LocalizationLanguageCode::hebrewLanguageCode; }

void Localization::Initialize() {
    if (!std::exchange(mounted->isInitialized, true)) LocalizationIO::sheetChanged.Add(&Mount);
    Mount();
    if (!mounted->set) return Log::Error("No valid Localization dataset could be load.");
    mounted->languageCode = LocalizationLanguageCode::GetLanguageCode(*mounted->set);
    const std::string stored = Preferences::GetText(LANGUAGE_PP_KEY);
    if (!stored.empty() && mounted->set->languages.contains(stored)) {
        mounted->languageCode = stored;
    } else if (!stored.empty()) {
        Log::Error("Language code: {0} doesn't exist in the localization dataset.", stored);
        Preferences::Delete(LANGUAGE_PP_KEY);
    }
    Font::SetLanguage(mounted->languageCode);
    TranslateAll();
}

std::string Localization::TranslationOr(std::string_view key, std::string_view fallback) {
    const std::string text = GetTranslation(key);
    return PlainText::IsBlank(text) ? std::string(fallback) : text;
}

bool Localization::KeyExist(std::string_view key) { return The().keySet.contains(key); }

std::string Localization::GetTranslation(std::string_view key, std::string_view languageCode) {
    if (!KeyExist(key)) return Log::Error("Key: <color=cyan>{0}</color> doesn't exist.", key), "";
    if (!mounted->set) return "";
    if (*_debugger && (*_debugger)->longestStringModeEnabled) return LongestText(*mounted->set, key);

    const std::string_view code = languageCode.empty() ? std::string_view(mounted->Code()) : languageCode;
    for (const std::string_view one :
         {code, code.substr(0, code.find('-')), LocalizationLanguageCode::englishLanguageCode})
        if (const std::string* const text = FindText(*mounted->set, one, key)) return *text;
    return "";
}

Task<> Localization::SetLanguageAsync(std::string code) {
    The();
    Preferences::SetText(LANGUAGE_PP_KEY, code);
    mounted->languageCode = code;
    Font::SetLanguage(code);
    if (const Ref<FallbackFontsEnabler> fonts = FallbackFontsEnabler::Find()) {
        const Task<> load = fonts->LoadRequiredFallbackFontsAsync(FallbackFontsEnabler::DefaultLoadTimeoutSeconds);
        co_await load;
    }
    TranslateAll();
    for (const Ref<Label>& label : Scenes::FindComponents<Label>(true)) label->ForceMeshUpdate();
}

void Localization::ResetLanguage() {
    Preferences::Delete(LANGUAGE_PP_KEY);
    Initialize();
}
void Localization::TranslateAll() {
    for (const Ref<Translator>& label : Scenes::FindComponents<Translator>()) label->Translate({}, true);
}
void Localization::Dispose() {
    mounted->set.reset();
    mounted->languageCodes.clear();
    mounted->keys.clear();
}

std::string LocalizationLanguageCode::LanguageOf(std::string_view cultureName) {
    const std::string name = ToUpper(cultureName);
    const std::string language = name.substr(0, name.find('-'));
    if (language == "IW") return "HE";  // the old codes of Hebrew and Indonesian, which phones still say
    if (language == "IN") return "ID";
    if (language != "ZH") return language;
    const bool isTraditional =
        name.find("HANT") != name.npos || name.ends_with("-TW") || name.ends_with("-HK") || name.ends_with("-MO");
    return isTraditional ? "ZH-TW" : "ZH-CN";
}
std::string LocalizationLanguageCode::SystemLanguageToLanguageCode(std::string_view cultureName) {
    constexpr std::string_view known[] = {"AR", "ES", "ZH-CN", "ZH-TW", "FR", "DE", "HE", "ID",
                                          "IT", "JA", "KO",    "PT",    "RU", "TH", "TR"};
    const std::string language = LanguageOf(cultureName);
    if (language == "CA") return "ES";
    return std::ranges::count(known, language) ? language : std::string(englishLanguageCode);
}
std::string LocalizationLanguageCode::GetLanguageCode(const LocalizationSet& set) {
    const std::string code = SystemLanguageToLanguageCode(Culture::DeviceName());
    if (set.languages.contains(code)) return code;
    Log::Error("{0} is not defined in the localization registry. Switching to English as default.", code);
    return std::string(englishLanguageCode);
}

void LocalizationDebugger::OnCreate() { _debugger = Ref(this); }

int LocalizationDebugger::GetRoughLength(std::string_view text) {
    int length = 0;
    for (size_t at = 0; at < text.size();) {
        const char32_t letter = Utf8::Next(text, at);
        const auto isOneOf = [=](std::u32string_view letters) { return letters.find(letter) != letters.npos; };
        length += isOneOf(U"MWmw") ? 4 : isOneOf(U"Iil") ? 1 : 2;
    }
    return length;
}

}  // namespace flumeway
