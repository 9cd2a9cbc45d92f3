// Texts: measured and broken into lines in every script, dressed by markup, and open to code that bends them.
#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Label.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

struct LabelTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Assets::Mount("content");
        Graphics::Start();
        Interface::Start();
        Screen::Set(1080, 1920);
        canvas = &RectTransform::Create("Canvas", nullptr);
        canvas->Owner().AddComponent<Canvas>();
    }
    void TearDown() override { Loop::Restart(); }
    Label& Make(std::string text, Vector2 size = {400, 200}) {
        RectTransform& rect = RectTransform::Create("label", &canvas->Owner());
        rect.SetSizeDelta(size);
        Label& label = rect.Owner().AddComponent<Label>();
        // At this size a line is 50 units high, which the line counts and heights in the tests
        // below rely on.
        label.SetFontSize(40);
        label.SetText(std::move(text));
        return label;
    }
    // Corner 0 is the lower left and corner 2 the upper right. The 3 units of play allow for
    // letters whose shape reaches slightly beyond their own space.
    static void ExpectInside(Label& label, const std::string& what) {
        const Rect room = label.GetRect();
        for (const TextCharacter& character : label.Characters()) {
            if (!character.isVisible) continue;
            EXPECT_GE(character.corners[0].x, room.x - 3) << what;
            EXPECT_LE(character.corners[2].x, room.Right() + 3) << what;
            EXPECT_GE(character.corners[0].y, room.y - 3) << what;
            EXPECT_LE(character.corners[2].y, room.Top() + 3) << what;
        }
    }
    RectTransform* canvas = nullptr;
};

TEST_F(LabelTest, EveryScriptIsMeasuredAndFits) {
    const std::string texts[] = {
        "Play again and take your reward right now",   "Сыграйте ещё раз и заберите свою награду",
        "Παίξε ξανά και πάρε το βραβείο σου τώρα",     "العب مرة أخرى واحصل على 25 عملة ذهبية",
        "שחקו שוב וקבלו 25 מטבעות זהב עכשיו",          "เล่นอีกครั้งแล้วรับรางวัลใหญ่ของคุณได้เลย",
        "再玩一次就能领取你的大奖励，快来吧朋友们！",  "もう一度すべって、コインをたくさんゲットしよう！",
        "다시 플레이하고 큰 보상을 받으세요 지금 바로"};
    for (const std::string& text : texts) {
        Label& label = Make(text);
        const Vector2 oneLine = label.PreferredSize(), wrapped = label.PreferredSize(400);
        // Longer than 450 on one line, so a width of 400 forces at least two lines; 99 instead of
        // 100 leaves room for rounding.
        EXPECT_GT(oneLine.x, 450) << text;
        EXPECT_NEAR(oneLine.y, 50, 1) << text;
        EXPECT_LE(wrapped.x, 400) << text;
        EXPECT_GE(wrapped.y, 99) << text;
        EXPECT_EQ(label.LineCount(), RoundToInt(wrapped.y / 50)) << text;
        ExpectInside(label, text);
        // The place of a character is its byte offset in the text, which allows looking up what it
        // came from. Nothing but spaces may be invisible, so a letter that no font can show fails
        // here.
        for (const TextCharacter& character : label.Characters())
            EXPECT_TRUE(character.isVisible || text[size_t(character.place)] == ' ') << text;

        label.SetAutoSizeRange(10, 200);
        label.SetAutoSize(true);
        ExpectInside(label, "as large as it can be: " + text);
        // A size that is merely small enough would pass the check before; this one asks that the
        // search also fills more than 120 of the 200 units of height.
        EXPECT_GT(label.TextSize().y, 120) << text;
        const float found = label.FontSize();
        label.SetAutoSize(false);
        EXPECT_EQ(label.FontSize(), found) << "the size that was found stays";
        Destroy(&label.Owner());
    }
}

TEST_F(LabelTest, LinesBreakBetweenWords) {
    // The first part must stay on its line and the second move down whole. The pairs cover a break
    // at a space, Thai words written without spaces, Korean broken by words, a small kana that may
    // not begin a line, and numbers that keep their icon or sign.
    const std::pair<std::string, std::string> cases[] = {{"Keep ", "sliding!"},      {"ความเป็นส่วน", "ตัว"},
                                                         {"아직 ", "사진이"},        {"あいう", "え。"},
                                                         {"Win ", "5<sprite=coin>"}, {"Hız ", "+%5"}};
    const auto expectBreak = [&](const std::string& first, const std::string& second) {
        Label& label = Make(first + second);
        // Four units less than the whole text needs, so the break falls at the last place where
        // one is allowed.
        label.GetRectTransform().SetWidth(label.PreferredSize().x - 4);
        const std::span<TextCharacter> letters = label.Characters();
        const auto next = std::ranges::find(letters, 1, &TextCharacter::line);
        ASSERT_NE(next, letters.end()) << first;
        EXPECT_EQ(next->place, int(first.size())) << first;
    };
    for (const auto& [first, second] : cases) expectBreak(first, second);
    // With the language set, Japanese breaks before the whole word instead of before its last
    // letter. It comes after the other pairs, which are checked without it.
    Font::SetLanguage("JA");
    expectBreak("先の", "コインを");
}

TEST_F(LabelTest, RightToLeftRunsReadTheirWay) {
    // Returns the letters' numbers as the eye meets them from left to right, sorted by their left
    // edges. The numbers are written without gaps, so texts must stay within ten characters to be
    // readable.
    const auto order = [&](const std::string& text, bool rightToLeft) {
        Label& label = Make(text, {1000, 100});
        label.SetRightToLeft(rightToLeft);
        std::vector<std::pair<float, int>> places;
        for (const TextCharacter& character : label.Characters())
            if (character.isVisible) places.emplace_back(character.corners[0].x, character.letter);
        std::sort(places.begin(), places.end());
        std::string read;
        for (const auto& [x, letter] : places) read += std::to_string(letter);
        return read;
    };
    EXPECT_EQ(order("abc", false), "012");
    EXPECT_EQ(order("אבג", false), "210");
    // a and b are 0 and 1, the Hebrew letters 3 and 4, the digits 6 and 7. The Hebrew run is
    // turned around as a whole, which puts the number on its left, while the digits inside it keep
    // their order.
    EXPECT_EQ(order("ab אב 12", false), "016743") << "a number after Hebrew belongs to it, and reads as ever";
    EXPECT_EQ(order("אב +5%", false), "34510") << "and so do its signs";
    // Both lines are sorted together by x. The b, 4, lies left of the Hebrew letter, 2, so the
    // second paragraph runs from right to left; the a of the first line falls between them.
    EXPECT_EQ(order("a\nא b", false), "402") << "each paragraph finds its own direction";
}

TEST_F(LabelTest, MarkupDressesOrStandsAsWritten) {
    // Known tags vanish from the characters, while the unknown <x> and the lone < are kept as
    // letters.
    Label& label = Make("ab<size=200%>C</size> <color=orange>d</color> <x> 1 < 2", {3000, 200});
    // Measured from the baseline to the upper edge, so letters of different sizes on one line can
    // be compared.
    const auto height = [&](int letter) {
        return label.Characters()[size_t(letter)].corners[1].y - label.Characters()[size_t(letter)].baseline;
    };
    EXPECT_EQ(label.Characters().size(), std::string("abC d <x> 1 < 2").size());
    EXPECT_NEAR(height(2) / height(1), 2, 0.15f);
    label.SetText("l<size=50%>l<size=100%>l");
    EXPECT_NEAR(height(1) / height(0), 0.5f, 0.05f);
    EXPECT_NEAR(height(2), height(0), 0.01f) << "percents are of the label's own size";
    label.SetMarkup(false);
    // Without markup the tags are plain letters, one character for each byte of this text.
    EXPECT_EQ(label.Characters().size(), label.Text().size());
    label.SetMarkup(true);
    label.SetText("read our <link=terms>terms</link>");
    // Letter 11 is the first r of "terms", counted without the tag; letter 1 lies in "read",
    // outside the link.
    const Vector3 word = label.Characters()[11].corners[0];
    EXPECT_EQ(label.LinkAt(word.XY()), "terms");
    EXPECT_EQ(label.LinkAt(label.Characters()[1].corners[0].XY()), "");
    label.SetText("{0} of {1:2}%", {3, 12.345f});
    // The number after the colon is the count of decimals, and Text returns the text with its
    // values already filled in.
    EXPECT_EQ(label.Text(), "3 of 12.35%");
    label.SetCase(LetterCase::Upper);
    label.SetText("größer żółw");
    // Makes the label lay out the text in capitals, including letters beyond ASCII, before the
    // next text replaces it.
    label.Characters();
    label.SetText(std::string("broken \xFF\xC3 text"));
    // Seven characters before, five after, and one for each of the two broken bytes: bad UTF-8 is
    // replaced, not dropped, and does not swallow the space behind it.
    EXPECT_EQ(label.Characters().size(), 14u);
}

TEST_F(LabelTest, AnIconKeepsTheFaceOfTheNumberBesideIt) {
    // Measures the 3, which is character 1 after the plus. The icon comes from elsewhere than the
    // letters, and must not make the number beside it change its font.
    const auto widthOfThree = [&](std::string text) {
        Label& label = Make(std::move(text));
        label.SetFont(Assets::Get<Font>("ui/fonts/display"));
        const auto& corners = label.Characters()[1].corners;
        return corners[2].x - corners[0].x;
    };
    EXPECT_NEAR(widthOfThree("+3 <sprite=key>"), widthOfThree("+3"), 0.01f);
}

TEST_F(LabelTest, LongTextsEndWithDots) {
    Label& label =
        Make("A longer text that runs over several lines and finds no room for all of them in here", {300, 110});
    label.SetOverflow(TextOverflow::Ellipsis);
    EXPECT_EQ(label.LineCount(), 2);
    ExpectInside(label, "dots");
    // Characters holds what is shown, not the whole text, so the count grows again once the box is
    // higher.
    const int shown = int(label.Characters().size());
    label.GetRectTransform().SetSizeDelta({300, 400});
    EXPECT_GT(int(label.Characters().size()), shown);
    EXPECT_GT(label.LineCount(), 4);
}

TEST_F(LabelTest, HandlersMayEndWhatIsBeingDrawn) {
    const LogCapture log;
    // The reference becomes empty when the label is destroyed, which is how the test learns of its
    // end.
    const Ref<Label> label = &Make("last words");
    Make("another");
    Label::TextChanged().Add([&](Label&) {
        // Asks for the frontmost object in the middle of the update, then destroys the canvas with
        // both labels. The frame has to carry on without touching the label that called or the one
        // still waiting its turn.
        EventSystem::FrontAt({540, 960});
        Destroy(&canvas->Owner());
    });
    Loop::RunFrames(3, 0.02f);
    EXPECT_FALSE(label);
    EXPECT_TRUE(log.Lines().empty()) << log.Lines()[0].text;
}

TEST_F(LabelTest, CodeBendsTextsAndHearsOfThem) {
    Label& label = Make("bend", {400, 100});
    int changes = 0, renders = 0;
    Label::TextChanged().Add([&](Label& changed) {
        ++changes;
        // Moves the finished corners and hands them back. UpdateVertices must not announce another
        // change, or the handler would call itself without end; the count of 1 after three frames
        // shows that.
        for (TextCharacter& character : changed.Characters())
            for (Vector3& corner : character.corners) corner.y += 100;
        changed.UpdateVertices();
    });
    label.PreRender.Add([&](Label&) { ++renders; });
    Loop::RunFrames(3, 0.02f);
    EXPECT_EQ(changes, 1);
    EXPECT_GE(renders, 1);
    float lowest = Infinity;
    // Looks at the mesh that is drawn, since moved characters alone would not show that
    // UpdateVertices carried them over.
    for (const FlatVertex& vertex : label.CurrentMesh().vertices) lowest = Min(lowest, vertex.position.y);
    EXPECT_GT(lowest, 50);
    label.Owner().SetActive(false);
    label.SetText("other");
    // An inactive label is passed over by the frames, so the new text is announced through this
    // direct call.
    label.ForceMeshUpdate();
    EXPECT_EQ(changes, 2) << "also while it is inactive";
}

}  // namespace
