// The stored values, and what may happen to them: another game, noise in the file, a full disk, a killed process.
#include "engine/data/Preferences.h"
#include "engine/core/Log.h"
#include "engine/scene/Loop.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace {

struct PreferencesTest : testing::Test {
    std::string folder = testing::TempDir() + "flumeway-preferences-" + std::to_string(getpid());
    std::string file = folder + "/preferences.db";
    LogCapture log;

    void SetUp() override {
        Loop::Restart();
        std::filesystem::remove_all(folder);
    }
    void TearDown() override {
        Loop::Restart();
        std::filesystem::remove_all(folder);
    }
};

TEST_F(PreferencesTest, KeepsEachKindOfValue) {
    ASSERT_TRUE(Preferences::Open(folder));
    const std::string picture(1'000'000, 'x');
    Preferences::SetInt("int", -5);
    Preferences::SetFloat("float", 0.1f);
    Preferences::SetText("text", std::string("a\0b — ü", 10));
    Preferences::SetText("picture", picture);
    Preferences::SetInt("gone", 1);
    EXPECT_EQ(Preferences::GetInt("int"), -5) << "visible at once";
    EXPECT_EQ(Preferences::GetInt("float", 7), 7) << "of another kind";
    ASSERT_TRUE(Preferences::SaveNow());
    Preferences::Delete("gone");
    Preferences::SetFloat("int", 2);
    Preferences::Save();
    Loop::RunFrame(0.02f);
    Loop::Restart();
    EXPECT_FALSE(Preferences::Has("int")) << "a restart begins without a store";

    ASSERT_TRUE(Preferences::Open(folder));
    EXPECT_EQ(Preferences::GetFloat("int"), 2);
    EXPECT_EQ(Preferences::GetFloat("float"), 0.1f);
    EXPECT_EQ(Preferences::GetText("text"), std::string("a\0b — ü", 10));
    EXPECT_EQ(Preferences::GetText("picture"), picture);
    EXPECT_FALSE(Preferences::Has("gone"));
    Preferences::DeleteAll();
    ASSERT_TRUE(Preferences::Open(folder)) << "opening again saves first";
    EXPECT_FALSE(Preferences::Has("text"));
    EXPECT_EQ(log.Lines().size(), 0u);
}

TEST_F(PreferencesTest, SetsDamagedFilesAside) {
    std::mt19937 random(1);
    for (const char* const damage : {"noise", "holes", "cut"}) {
        std::filesystem::remove_all(folder);
        ASSERT_TRUE(Preferences::Open(folder));
        for (int i = 0; i < 2000; ++i) Preferences::SetText("key" + std::to_string(i), std::string(50, 'v'));
        Preferences::Close();
        const auto size = std::filesystem::file_size(file);
        if (damage == std::string("cut")) {
            std::filesystem::resize_file(file, size / 3);
        } else {
            std::fstream out(file, std::ios::in | std::ios::out | std::ios::binary);
            for (size_t at = damage == std::string("noise") ? 0 : 8192; at < size;
                 at += damage == std::string("noise") ? 1 : 64) {
                out.seekp(std::streamoff(at));
                out.put(char(random()));
            }
        }
        ASSERT_TRUE(Preferences::Open(folder)) << damage;
        EXPECT_TRUE(log.Has("are damaged") && std::filesystem::exists(file + ".damaged1")) << damage;
        Preferences::SetInt("new", 1);
        ASSERT_TRUE(Preferences::SaveNow());
        ASSERT_TRUE(Preferences::Open(folder));
        EXPECT_TRUE(Preferences::Has("new") && !Preferences::Has("key1")) << damage;
        Preferences::Close();
    }
}

TEST_F(PreferencesTest, TriesAgainWhenTheDiskIsFull) {
    ASSERT_TRUE(Preferences::Open(folder));
    Preferences::SetInt("before", 1);
    ASSERT_TRUE(Preferences::SaveNow());
    rlimit whole{};
    getrlimit(RLIMIT_FSIZE, &whole);
    const rlimit full{4096, whole.rlim_max};
    const auto ignored = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    Preferences::SetText("big", std::string(100'000, 'x'));
    const bool saved = Preferences::SaveNow(), savedAgain = Preferences::SaveNow();
    Preferences::SetText("big", std::string(100'001, 'x'));
    setrlimit(RLIMIT_FSIZE, &whole);
    std::signal(SIGXFSZ, ignored);
    EXPECT_FALSE(saved || savedAgain);
    EXPECT_EQ(log.Count("could not be written"), 1);
    EXPECT_TRUE(Preferences::SaveNow());
    ASSERT_TRUE(Preferences::Open(folder));
    EXPECT_EQ(Preferences::GetText("big").size(), 100'001u);
    EXPECT_EQ(Preferences::GetInt("before"), 1);
}

// A game that changes two values in each frame, and says which of its saves are certain, until it is killed.
[[noreturn]] void PlayUntilKilled(const std::string& folder, int pipe) {
    Preferences::Open(folder);
    for (int i = Preferences::GetInt("price") + 1;; ++i) {
        Preferences::SetInt("price", i);
        Preferences::Save();
        Preferences::SetText("goods", std::to_string(i));
        Loop::RunFrame(0.02f);
        if (i % 3 == 0 && Preferences::SaveNow() && write(pipe, &i, sizeof i) < 0) _exit(1);
    }
}

TEST_F(PreferencesTest, LosesNothingWhenTheProcessIsKilled) {
    int last = 0;
    for (const int saves : {1, 2, 7, 20}) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t game = fork();
        if (game == 0) PlayUntilKilled(folder, ends[1]);
        close(ends[1]);
        for (int i = 0; i < saves; ++i) ASSERT_EQ(read(ends[0], &last, sizeof last), ssize_t(sizeof last));
        if (saves == 1) {
            EXPECT_FALSE(Preferences::Open(folder));
            EXPECT_TRUE(log.Has("Another running game"));
        }
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        close(ends[0]);
        ASSERT_TRUE(Preferences::Open(folder));
        EXPECT_GE(Preferences::GetInt("price"), last);
        EXPECT_EQ(std::to_string(Preferences::GetInt("price")), Preferences::GetText("goods"))
            << "together or not at all";
        Preferences::Close();
    }
    EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
