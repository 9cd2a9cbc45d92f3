// Stored values: their forms, how often they are saved, and what damaged texts do.
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "game/foundation/data/PlayerDataManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/data/PlayerPrefsVar.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

// Writes typed values and whole records, then reads the raw preference texts and the number of
// saves beneath them. A first write saves at once and opens a window of about 5 seconds; later
// writes in it share one save at its end. Records work alike and also keep the previous text as a
// copy, from which a damaged one is restored. The clock starts at this fixed date, since both the
// window and the stored dates depend on it.
const DateTime noon(2026, 6, 1, 12, 0, 0, DateTime::Kind::Utc);

struct PreferencesTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(noon.ticks);
        Preferences::DeleteAll();
        // Taken after DeleteAll, so Saves counts only what the test itself causes.
        saved = Preferences::SaveCount();
    }
    void TearDown() override {
        Preferences::DeleteAll();
        Loop::Restart();
    }
    int Saves() { return Preferences::SaveCount() - saved; }
    int saved = 0;
};

TEST_F(PreferencesTest, ValuesKeepTheirForms) {
    const PlayerPrefsBool flag("flag", true, false);
    // Reading the default doesn't store it, so HasValue stays false.
    EXPECT_TRUE(flag.Value() && !flag.HasValue());
    Preferences::SetInt("flag", 2);
    EXPECT_FALSE(flag.Value()) << "only 1 is true";
    flag.Clean();
    EXPECT_TRUE(flag.Value());

    const PlayerPrefsVector2 place("place", {0.123f, 1}, false);
    // The default comes back in the two decimals of the stored form, 0.123 as 0.12.
    EXPECT_EQ(place.Value(), Vector2(0.12f, 1));
    place.SetValue({-1.5f, 20});
    EXPECT_EQ(Preferences::GetText("place"), "(-1.50, 20.00)");
    EXPECT_EQ(place.Value(), Vector2(-1.5f, 20));
    const LogCapture log;
    Preferences::SetText("place", "(1, 2, 3)");
    // Three numbers are no value for a two-part vector, so the default is used, this time
    // unrounded. The same text is fine for PlayerPrefsVector3 below.
    EXPECT_EQ(place.Value(), Vector2(0.123f, 1));
    EXPECT_EQ(PlayerPrefsVector3("place", {}, false).Value(), Vector3(1, 2, 3));
    EXPECT_TRUE(log.Has("The stored value of place is no vector"));

    const PlayerPrefsDateTime date("date", noon, false);
    EXPECT_EQ(date.Value(), noon);
    // The stored text keeps the kind of the date too, so a local one comes back local.
    date.SetValue(noon.ToLocal());
    EXPECT_TRUE(Preferences::GetText("date").starts_with('-')) << "a local date";
    EXPECT_EQ(date.Value(), noon.ToLocal());
}

TEST_F(PreferencesTest, ABurstOfWritesSavesOnceMoreWhenTheWindowEnds) {
    const PlayerPrefsInt coins("coins");
    coins.SetValue(1);
    EXPECT_EQ(Saves(), 1) << "the first write of a launch";
    // These writes come 0.3, 0.6 and 0.9 seconds after the first, all within its window.
    for (int i = 0; i < 3; ++i) {
        Loop::RunFrame(0.3f);
        coins.SetValue(i);
    }
    // 0.9 + 3.9 = 4.8 seconds is still within the window; the second more that follows takes it
    // past 5.
    Loop::RunFor(3.9f, 0.1f);
    EXPECT_EQ(Saves(), 1);
    Loop::RunFor(1, 0.1f);
    EXPECT_EQ(Saves(), 2) << "about 5 seconds after the first";
    // With no new writes nothing more is saved, and as the window is long over, the 7 below is
    // saved at once.
    Loop::RunFor(20, 0.1f);
    EXPECT_EQ(Saves(), 2);
    coins.SetValue(7);
    EXPECT_EQ(Saves(), 3);

    coins.SetValue(8);
    // Saves the waiting 8 as the fourth; the 9 then waits for its own window and becomes the
    // fifth.
    PlayerPrefsFlush::FlushNow();
    coins.SetValue(9);
    Loop::RunFor(20, 0.1f);
    EXPECT_EQ(Saves(), 5) << "a save by hand cancels the one that was coming, and the next write brings another";
}

TEST_F(PreferencesTest, AClockSetBackDoesNotStopSaving) {
    const PlayerPrefsInt coins("coins");
    coins.SetValue(1);
    // The last save now lies an hour ahead. Waiting for the clock to pass it would hold back
    // saving for that hour, so the write is saved at once.
    Time::SetUtcForTests(noon.ticks - TimeSpan::TicksPerHour);
    coins.SetValue(2);
    EXPECT_EQ(Saves(), 2);
    coins.SetValue(3);
    // Now a save is already waiting when the clock jumps back, and it still has to come within
    // seconds.
    Time::SetUtcForTests(noon.ticks - 3 * TimeSpan::TicksPerHour);
    Loop::RunFor(6, 0.1f);
    EXPECT_EQ(Saves(), 3);
}

TEST_F(PreferencesTest, PausingSaves) {
    SceneObject::Create("prefs").AddComponent<PlayerPrefsFlushLifecycle>();
    Loop::RunFrame(0.1f);
    Loop::NotifyPause(true);
    EXPECT_TRUE(PlayerPrefsFlush::HasFlushedThisFrame() && Saves() > 0);
    Loop::RunFrame(0.1f);
    const int before = Saves();
    Loop::NotifyPause(false);
    // Only going into the pause saves; coming back must not.
    EXPECT_EQ(Saves(), before);
}

TEST_F(PreferencesTest, DamagedRecordsComeBackFromTheirCopy) {
    // Replaces the manager as a new launch would, so that the next Get reads the stored text and
    // not a record in memory.
    const auto start = [] {
        if (const Ref<PlayerDataManager> old = PlayerDataManager::Registered()) Destroy(&old->Owner());
        return Ref(&SceneObject::Create("data").AddComponent<PlayerDataManager>());
    };
    const std::string key = "Flumeway_AdsData", copy = "Flumeway_Previous_AdsData";
    Ref<PlayerDataManager> data = start();
    // A record that was only read has its defaults and isn't written.
    EXPECT_FALSE(data->Get<AdsData>().FirstOpenCheck || Preferences::Has(key));
    data->Get<AdsData>().TimeWithoutInters = 1;
    data->Save<AdsData>();
    const std::string first = Preferences::GetText(key);
    data->Get<AdsData>().TimeWithoutInters = 2;
    data->Save<AdsData>();
    data->Get<AdsData>().TimeWithoutInters = 3;
    data->Save<AdsData>();
    EXPECT_EQ(Preferences::GetText(key), first) << "within the window nothing more is written";
    Loop::RunFor(7, 0.1f);
    // When the window ends the last state, 3, is written, and the text it replaces moves to the
    // copy.
    EXPECT_EQ(Preferences::GetText(copy), first);
    EXPECT_FLOAT_EQ(start()->Get<AdsData>().TimeWithoutInters, 3);

    const LogCapture log;
    // The comma before the closing brace makes the text invalid, so the record comes from the copy
    // with 1, and the copy's text is put back under the key.
    Preferences::SetText(key, R"({"TimeWithoutInters": 4,})");
    EXPECT_FLOAT_EQ(start()->Get<AdsData>().TimeWithoutInters, 1);
    EXPECT_EQ(Preferences::GetText(key), first);
    EXPECT_TRUE(log.Has("JsonError"));
    Preferences::SetText(key, "{");
    Preferences::SetText(copy, "nonsense");
    // With both texts damaged the record starts again from its defaults.
    EXPECT_FLOAT_EQ(start()->Get<AdsData>().TimeWithoutInters, 0);

    data = start();
    data->Get<AdsData>().FirstOpenCheck = true;
    Loop::NotifyPause(true);
    // Removes the stored text and the records in memory, so this manager throws when asked for one
    // afterwards.
    data->ClearAll();
    EXPECT_FALSE(Preferences::Has(key));
    EXPECT_THROW(data->Get<AdsData>(), std::invalid_argument);
}

}  // namespace
