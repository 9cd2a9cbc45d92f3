// What a race remembers: its settings from launch to launch, and its times.
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceTimingTracker.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;

namespace {

TEST(RaceRecordsTest, DamagedSettingsStartAnewAndAreReported) {
    for (const char* const text : {"{\"RaceNum\": 7", "[]", "no settings"}) {
        Loop::Restart();
        Preferences::SetText("RaceSettings", text);
        const LogCapture log;
        EXPECT_EQ(DataManager::GetRaceSettings().RaceNum, RaceSettings().RaceNum) << text;
        EXPECT_TRUE(log.Has("damaged")) << text;
    }
    Loop::Restart();
    Preferences::SetText("RaceSettings", "{\"RaceNum\": 7}");
    EXPECT_EQ(DataManager::GetRaceSettings().RaceNum, 7);
    Loop::Restart();
}

TEST(RaceRecordsTest, TimesStandStillWhileTheRaceDoes) {
    std::vector<bool> pauses;
    RaceTimingTracker timing([&](bool paused) { pauses.push_back(paused); });
    timing.PrepareForRace();
    timing.Reset();  // the race is laid anew
    timing.Tick(1, true);
    timing.Begin();
    timing.Tick(2, true);
    timing.Tick(3, false);
    timing.Pause();
    timing.Tick(10, true);
    timing.Begin();  // only Resume ends a pause
    timing.Tick(10, true);
    timing.Resume();
    timing.Tick(4, true);
    timing.End();
    timing.Tick(10, false);
    EXPECT_EQ(timing.OnTubeSeconds, 6);
    EXPECT_EQ(timing.InAirSeconds, 3);
    EXPECT_THAT(pauses, ElementsAre(true, false, true, false));
}

}  // namespace
