// Texts by key in the chosen language, and the files that translators write.
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/foundation/texts/FallbackFontsEnabler.h"
#include "game/foundation/texts/Localization.h"
#include "game/foundation/texts/Translate.h"
#include "game/foundation/texts/Translator.h"

#include <gmock/gmock.h>

#include <regex>

using namespace flumeway;
using namespace engine;

namespace {

struct TextsTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        SetWorkersInline(true);
        Assets::Mount("content");
        Preferences::DeleteAll();
    }
    void TearDown() override { SetUp(); }
};

// Everything in braces, sorted: what the game fills in.
std::vector<std::string> PlacesOf(const std::string& text) {
    static const std::regex place(R"(\{[^}]*\})");
    std::vector<std::string> found(std::sregex_token_iterator(text.begin(), text.end(), place), {});
    std::ranges::sort(found);
    return found;
}

TEST_F(TextsTest, EveryTranslationHasThePlacesOfTheEnglishText) {
    EXPECT_GT(Localization::TranslationKeys().size(), 100u);
    for (const std::string& key : Localization::TranslationKeys()) {
        const std::string english = Localization::GetTranslation(key, "EN");
        EXPECT_FALSE(english.empty()) << key << " has no English text";
        for (const std::string& code : Localization::LanguageCodes())
            EXPECT_EQ(PlacesOf(Localization::GetTranslation(key, code)), PlacesOf(english)) << key << " in " << code;
    }
}

TEST_F(TextsTest, PlacesAreFilled) {
    Localization::SetLanguage("EN");
    EXPECT_EQ(Translate("LOSE_X", 120), "You lose 120");
    EXPECT_EQ(Translate("LOSE_X", "{[0]} {0}"), "You lose {[0]} {0}") << "a value is no pattern";
    EXPECT_EQ(Translate("%_BONUS", 60), "60% bonus");
    EXPECT_EQ(Translate("%_BONUS", {{"OTHER", 1}, {"PERCENTAGE", 60}}), "60% bonus");
}

TEST_F(TextsTest, PlacesAndTimesAreWrittenAsTheLanguageDoes) {
    const TimeSpan left = TimeSpan::FromHours(35);
    const struct {
        const char *language, *place, *time;
    } cases[] = {{"EN", "3rd", "1d11h"}, {"DE", "3", "1T11h"}, {"JA", "3", "1日11時間"}};
    for (const auto& one : cases) {
        Localization::SetLanguage(one.language);
        EXPECT_EQ(FormatUtils::FormatPosition(3), one.place);
        EXPECT_EQ(DateTimeUtility::FormatTimeSpan(left, DateTimeUtility::TimeFormat::TwoLargestDenominations),
                  one.time);
    }
}

TEST_F(TextsTest, AMissingTextComesFromTheBaseLanguageThenFromEnglish) {
    LocalizationSheet& sheet = LocalizationIO::Data()->sheetVersions.emplace_back();
    sheet.name = "test";
    sheet.languageCodes = {"en", "PT", "PT-BR"};
    sheet.translationRows = {
        {"ALL", {"all", "tudo", "todos"}}, {"BASE", {"base", "base pt", ""}}, {"NONE", {"none", "", ""}}};
    LocalizationIO::SelectSheet(LocalizationIO::SheetIndexOf("test"));
    LogCapture log;
    const struct {
        const char *key, *language, *expected;
    } cases[] = {{"ALL", "PT-BR", "todos"},
                 {"BASE", "PT-BR", "base pt"},
                 {"NONE", "PT-BR", "none"},
                 {"ALL", "PL", "all"},
                 {"ALL", "EN", "all"}};
    for (const auto& one : cases)
        EXPECT_EQ(Localization::GetTranslation(one.key, one.language), one.expected) << one.language;
    EXPECT_FALSE(log.Has("exist"));
    EXPECT_EQ(Localization::GetTranslation("UNKNOWN"), "");
    EXPECT_TRUE(log.Has("Key: <color=cyan>UNKNOWN</color> doesn't exist."));
    LocalizationIO::SelectSheet(-1);
    LocalizationIO::SelectSheet(99);
    EXPECT_EQ(LocalizationIO::Sheet()->name, "test");

    EXPECT_EQ(LocalizationDebugger::GetRoughLength("Mil"), 6);
    EXPECT_EQ(LocalizationDebugger::GetRoughLength("ab"), 4);
    SceneObject::Create("debugger").AddComponent<LocalizationDebugger>().longestStringModeEnabled = true;
    EXPECT_EQ(Localization::GetTranslation("ALL"), "todos");
}

TEST_F(TextsTest, DisposedTextsAreEmptyButTheirKeysAreKnown) {
    const std::string key = Localization::TranslationKeys().front();
    for (int i = 0; i < 2; ++i) Localization::Dispose();
    EXPECT_TRUE(Localization::KeyExist(key));
    EXPECT_EQ(Localization::GetTranslation(key), "");
    EXPECT_TRUE(Localization::TranslationKeys().empty());
}

TEST_F(TextsTest, TheStoredLanguageIsTakenWhereThereAreTextsForIt) {
    Preferences::SetText(Localization::LANGUAGE_PP_KEY, "JA");
    EXPECT_EQ(Localization::LanguageCode(), "JA");
    Preferences::SetText(Localization::LANGUAGE_PP_KEY, "XX");
    LogCapture log;
    Localization::Initialize();
    EXPECT_EQ(Localization::LanguageCode(), "EN");
    EXPECT_FALSE(Preferences::Has(Localization::LANGUAGE_PP_KEY));
    EXPECT_TRUE(log.Has("Language code: XX doesn't exist in the localization dataset."));
    const std::pair<const char*, const char*> devices[] = {
        {"ca-ES", "ES"}, {"zh-Hant-HK", "ZH-TW"}, {"zh-CN", "ZH-CN"}, {"he-IL", "HE"}, {"pl-PL", "EN"}};
    for (const auto& [culture, code] : devices)
        EXPECT_EQ(LocalizationLanguageCode::SystemLanguageToLanguageCode(culture), code);
}

TEST_F(TextsTest, LabelsFollowTheLanguageAndShrinkWhereTheyMust) {
    RectTransform& canvas = RectTransform::Create("Canvas", nullptr);
    canvas.Owner().AddComponent<Canvas>();
    RectTransform& place = RectTransform::Create("Label", &canvas.Owner());
    place.SetSizeDelta({130, 40});
    Label& label = place.Owner().AddComponent<Label>();
    label.SetFontSize(32);
    label.SetWrap(false);
    place.Owner().AddComponent<Translator>().key = "CONTINUE";
    Loop::RunFrames(1);
    EXPECT_EQ(label.Text(), "Continue");
    Localization::SetLanguage("RU");
    EXPECT_EQ(label.Text(), "Продолжить");
    EXPECT_LT(label.FontSize(), 32);
    Localization::SetLanguage("JA");
    EXPECT_EQ(label.FontSize(), 32) << "never larger than designed";
    EXPECT_EQ(Preferences::GetText(Localization::LANGUAGE_PP_KEY), "JA");
    Localization::SetForcedLanguage("RU");
    EXPECT_EQ(Localization::GetTranslation("CONTINUE"), "Продолжить") << "it goes before the chosen one";
    Localization::SetForcedLanguage("");
    Localization::ResetLanguage();
    EXPECT_EQ(label.Text(), "Continue");
}

TEST_F(TextsTest, LanguagesBringTheirFontsOnce) {
    Font& base = UntilRestart(*new Font);
    FallbackFontsEnabler& fonts = UntilRestart(*new FallbackFontsEnabler);
    fonts._fallBackFonts = {
        {&base, "ui/fonts/noto", {"*"}}, {&base, "ui/fonts/text", {"JA"}}, {&base, "ui/fonts/none", {"EN"}}};
    LogCapture log;
    for (int i = 0; i < 2; ++i) {
        fonts.LoadRequiredFallbackFontsAsync(10);
        Loop::RunFrames(5);
    }
    ASSERT_EQ(base.fallbacks.size(), 1u);
    EXPECT_TRUE(log.Has("Base font or fallback font is null"));
    Destroy(&base);
    Destroy(&fonts);
}

}  // namespace
