// The maker's services alone, started as in a launch of the game, with a data folder that lasts through relaunches.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/RemoteProfile.h"
#include "game/sdk/TolvexBrume.h"

#include <gmock/gmock.h>

namespace flumeway {

struct Launch : testing::Test {
    void SetUp() override { ASSERT_TRUE(mkdtemp(folder.data())); }
    void TearDown() override {
        engine::Loop::Restart();
        std::filesystem::remove_all(folder);
    }
    void Prepare(std::string_view profile = "defaults") {
        engine::Loop::Restart();
        engine::Time::UseManualClock(engine::DateTime(2026, 6, 1, 12, launches++).ticks);
        engine::Graphics::Start();
        engine::Assets::Mount("content");
        RemoteProfile::Use(profile);
        ASSERT_TRUE(engine::Preferences::Open(folder));
    }
    static void Start() {
        TolvexBrume::Start();
        engine::Loop::RunFor(1);
    }

    std::string folder = testing::TempDir() + "flumeway-launch-XXXXXX";
    int launches = 0;
};

}  // namespace flumeway
