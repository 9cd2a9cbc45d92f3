// Runs of the whole program from its options and a script.
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/system/FrameBeat.h"
#include "engine/system/Program.h"
#include "engine/system/Script.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include <unistd.h>

using namespace engine;

namespace {

class Quitter : public Component {
    COMPONENT_TYPE(Quitter, Component)
protected:
    void OnApplicationQuit() override { Preferences::SetInt("quits", Preferences::GetInt("quits") + 1); }
};
FIELDS(Quitter)

struct ProgramTest : testing::Test {
    std::string folder = testing::TempDir() + "flumeway-program-" + std::to_string(getpid());
    LogCapture log;
    void SetUp() override { std::filesystem::remove_all(folder), std::filesystem::create_directories(folder); }
    void TearDown() override { std::filesystem::remove_all(folder); }

    int Play(std::string_view script, std::function<void()> start) {
        std::ofstream(folder + "/script.json") << script;
        const std::string path = folder + "/script.json", data = folder + "/data";
        const char* const arguments[] = {"flumeway", "--headless", "--seed",   "7",
                                         "--data",   data.c_str(), "--script", path.c_str()};
        return Program::Run(std::size(arguments), arguments, std::move(start));
    }
};

TEST_F(ProgramTest, PlaysAScriptAndSavesAtTheEnd) {
    int drawn[2] = {}, quits[2] = {};
    std::string seen;
    for (int run = 0; run < 2; ++run) {
        seen.clear();
        testing::internal::CaptureStdout();
        Event<int> bell;
        const int code = Play(
            R"([{"wait": 0.5}, {"ring": 3}, {"until": "event Bell"}, {"press": [0.5, 0.25]}, {"drag": [0.75, 0.25], "seconds": 0.1},
                                  {"release": true}, {"print": "objects"}])",
            [&] {
                drawn[run] = Random::Range(0, 1'000'000);
                quits[run] = Preferences::GetInt("quits");
                SceneObject::Create("quitter").AddComponent<Quitter>();
                Script::AddEvent("Bell", bell);
                struct Steps {
                    static Task<> Ring(Json step, Event<int>* bell) {
                        co_await NextFrame();
                        bell->Raise(int(step["ring"].AsInteger()));
                    }
                };
                Script::AddStep("ring", [&](Json step) { return Steps::Ring(std::move(step), &bell); });
                bell.Add([&](int times) { seen += "bell " + std::to_string(times) + "; "; });
                Loop::Sync().Add([&] {
                    for (const PointerTouch& touch : Input::Touches()) {
                        if (touch.phase == TouchPhase::Began) seen += Format("down {0}; ", touch.position.x);
                        if (touch.phase == TouchPhase::Ended) seen += Format("up {0}; ", touch.position.x);
                    }
                });
            });
        EXPECT_NE(testing::internal::GetCapturedStdout().find("Main/quitter"), std::string::npos);
        EXPECT_EQ(code, 0);
        EXPECT_EQ(seen, "bell 3; down 270; up 405; ");
    }
    EXPECT_EQ(drawn[0], drawn[1]) << "the same seed";
    EXPECT_TRUE(quits[0] == 0 && quits[1] == 1) << "what is stored while quitting stays";
    EXPECT_EQ(log.Lines().size(), 0u);
}

TEST_F(ProgramTest, FailedStepsNameTheirLine) {
    EXPECT_EQ(Play("[{\"wait\": 0.1},\n{\"until\": \"object Nobody\", \"within\": 1}]", [] {}), 1);
    EXPECT_TRUE(log.Has("script.json:2: ") && log.Has("in time"));
    EXPECT_EQ(Play("[{\"dance\": 1}]", [] {}), 1);
    EXPECT_TRUE(log.Has("there is no step 'dance'; there are:"));
    EXPECT_EQ(Play("[{\"tap\": \"PlayButton\"}]", [] {}), 1);
    EXPECT_EQ(Play("[{", [] {}), 1);
    EXPECT_EQ(Play("[]", [] { throw std::runtime_error("no game"); }), 1);
    EXPECT_TRUE(log.Has("no game"));
}

TEST(FrameBeat, IsEvenOnFastDisplays) {
    using namespace std::chrono_literals;
    const FrameBeat::Clock::time_point start = FrameBeat::Clock::now();
    FrameBeat beat;
    EXPECT_EQ(beat.Next(start, start + 5ms, 50, 50) - start, 18ms) << "the display does the rest";
    EXPECT_EQ(beat.Next(start + 20ms, start + 25ms, 25, 50) - start, 60ms) << "not just before the display's beat";
    auto due = beat.Next(start, start + 5ms, 50, 120);
    for (const auto work : {3ms, 12ms, 1ms}) {  // frames begin a little late, and take as long as they like
        const auto next = beat.Next(due + 1ms, due + 1ms + work, 50, 120);
        EXPECT_EQ(next - due, 20ms);
        due = next;
    }
    const auto late = due + 70ms;
    EXPECT_EQ(beat.Next(due, late, 50, 120), late);
    EXPECT_EQ(beat.Next(late, late + 5ms, 50, 120), late + 20ms);
}

}  // namespace
