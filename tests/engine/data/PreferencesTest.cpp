// The stored values, and what may happen to them: another game, noise in the file, a full disk, a killed process.
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>

#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace {

// The folder's name carries the process id, so test runs side by side do not share a store. The
// log capture lives as long as one test, so its counts are counts of that test alone.
struct PreferencesTest : testing::Test {
    std::string folder = testing::TempDir() + "flumeway-preferences-" + std::to_string(getpid());
    std::string file = folder + "/preferences.db";
    LogCapture log;

    void SetUp() override {
        // Lets go of a store that is still open before its folder is removed beneath it.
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
    // The length is given because the text holds a zero byte, at which a plain literal would end:
    // four bytes up to the first space, three for the dash, one space, two for the ü.
    Preferences::SetText("text", std::string("a\0b — ü", 10));
    Preferences::SetText("picture", picture);
    Preferences::SetInt("gone", 1);
    EXPECT_EQ(Preferences::GetInt("int"), -5) << "visible at once";
    // A number stored as a float is not converted: asking for an int gives back the caller's
    // default, 7.
    EXPECT_EQ(Preferences::GetInt("float", 7), 7) << "of another kind";
    ASSERT_TRUE(Preferences::SaveNow());
    // These changes go by way of Save and one frame instead of SaveNow. The reopened store must
    // hold them, including "int" having turned from an int into a float.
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
    // Nothing asks for a save after this, so the next Open has to write the deletion before it
    // reads.
    Preferences::DeleteAll();
    ASSERT_TRUE(Preferences::Open(folder)) << "opening again saves first";
    EXPECT_FALSE(Preferences::Has("text"));
    EXPECT_EQ(log.Lines().size(), 0u);
}

TEST_F(PreferencesTest, RestoresADamagedStore) {
    // A fixed seed, so that the noise is the same in every run.
    std::mt19937 random(1);
    // Overwrites one byte in every step, beginning at from, and leaves the length alone. Opening
    // for reading as well as writing matters: a stream opened for writing alone would empty the
    // file first.
    const auto scribble = [&](const std::string& path, size_t from, size_t step) {
        std::fstream out(path, std::ios::in | std::ios::out | std::ios::binary);
        for (size_t at = from, size = std::filesystem::file_size(path); at < size; at += step)
            out.seekp(std::streamoff(at)).put(char(random()));
    };
    const std::string copy = folder + "/preferences.copy.db";
    // Byte 18 of an SQLite file is its write version, and a number above 2 makes SQLite treat the
    // database as read-only. With the copy gone, the values can come from the store itself and
    // nowhere else.
    const auto claimReadOnly = [&] {
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(18).put(7);
        std::filesystem::remove(copy);
    };
    // Changes the third letter of the last value: "key1999" takes the places 0 to 6, its value
    // begins at 7, and 9 is two further. The database stays well formed, so only a check of the
    // contents can notice. Reading through buffer iterators sets no end-of-file state, so the
    // stream can seek afterwards without being cleared.
    const auto changeLetter = [&] {
        std::fstream store(file, std::ios::in | std::ios::out | std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(store), {});
        store.seekp(std::streamoff(bytes.rfind("key1999v") + 9)).put('w');
    };
    const struct {
        const char* name;
        std::function<void()> damage;
        // Being set aside means one report and a ".damaged1" file beside the store. An emptied
        // store and a damaged copy cause neither, yet the values must still be there; they may be
        // lost only where store and copy are both ruined.
        bool isSetAside = true, keepsValues = true;
    } cases[] = {
        {"noise", [&] { scribble(file, 0, 1); }},
        {"holes", [&] { scribble(file, 8192, 64); }},
        {"a letter of a value", changeLetter},
        {"cut", [&] { std::filesystem::resize_file(file, std::filesystem::file_size(file) / 3); }},
        {"emptied", [&] { std::filesystem::resize_file(file, 0); }, false},
        {"claims to be read-only, without a copy", claimReadOnly},
        {"only the copy", [&] { scribble(copy, 0, 1); }, false},
        {"both", [&] { scribble(file, 0, 1), scribble(copy, 0, 1); }, true, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        std::filesystem::remove_all(folder);
        ASSERT_TRUE(Preferences::Open(folder));
        // More than 100,000 bytes in all, so that holes from byte 8192 on and a cut to a third
        // strike stored values.
        for (int i = 0; i < 2000; ++i) Preferences::SetText("key" + std::to_string(i), std::string(50, 'v'));
        Preferences::Close();
        one.damage();
        // The log goes on through all the cases, so the difference is what counts.
        const int reports = log.Count("are damaged");
        ASSERT_TRUE(Preferences::Open(folder));
        EXPECT_EQ(log.Count("are damaged") - reports, int(one.isSetAside));
        EXPECT_EQ(std::filesystem::exists(file + ".damaged1"), one.isSetAside);
        Preferences::SetInt("new", 1);
        ASSERT_TRUE(Preferences::SaveNow());
        // A second opening shows that the restored store takes new values and gives them back.
        ASSERT_TRUE(Preferences::Open(folder));
        EXPECT_TRUE(Preferences::Has("new"));
        EXPECT_EQ(Preferences::Has("key1999"), one.keepsValues);
        Preferences::Close();
    }
}

TEST_F(PreferencesTest, ReadsAFolderThatCannotBeWritten) {
    ASSERT_TRUE(Preferences::Open(folder));
    Preferences::SetInt("coins", 5143);
    Preferences::Close();
    // Without the copy, the value has to be read from the store itself.
    std::filesystem::remove(folder + "/preferences.copy.db");
    chmod(folder.c_str(), 0555);
    const bool isRoot = geteuid() == 0;  // whom no folder refuses
    // Permission bits do not hold root back, so root becomes an ordinary user for the one call to
    // Open. It must turn back before the chmod, which is refused to those who neither own the
    // folder nor are root.
    ASSERT_TRUE(!isRoot || seteuid(65534) == 0);
    EXPECT_TRUE(Preferences::Open(folder));
    ASSERT_TRUE(!isRoot || seteuid(0) == 0);
    chmod(folder.c_str(), 0755);
    EXPECT_EQ(Preferences::GetInt("coins"), 5143);
    EXPECT_TRUE(log.Has("Nothing can be stored"));
    // The folder can be written again by now, but the store was opened when it could not, and
    // stays that way.
    EXPECT_FALSE(Preferences::SaveNow());
}

TEST_F(PreferencesTest, BringsBackAFolderThatIsTakenAway) {
    ASSERT_TRUE(Preferences::Open(folder));
    Preferences::SetInt("before", 1);
    ASSERT_TRUE(Preferences::SaveNow());
    // The store is still open here. The next save has to create the folder anew and write "before"
    // too, although that was saved already.
    std::filesystem::remove_all(folder);
    Preferences::SetInt("after", 2);
    EXPECT_TRUE(Preferences::SaveNow());
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(Preferences::Open(folder)) << "also when nothing is written any more";
    EXPECT_EQ(Preferences::GetInt("before"), 1);
    EXPECT_EQ(Preferences::GetInt("after"), 2);
    EXPECT_EQ(log.Count("had been taken away"), 2);
}

TEST_F(PreferencesTest, KeepsTheColumnsOfALaterVersion) {
    // Runs a statement on the file directly and returns the first column of the last row, with
    // null as an empty text. The callback must return 0, or SQLite would abort the statement and
    // report an error.
    const auto run = [&](const char* text) {
        sqlite3* store = nullptr;
        sqlite3_open(file.c_str(), &store);
        std::string first;
        const auto take = [](void* into, int, char** values, char**) {
            *static_cast<std::string*>(into) = values[0] ? values[0] : "";
            return 0;
        };
        EXPECT_EQ(sqlite3_exec(store, text, take, &first, nullptr), SQLITE_OK);
        sqlite3_close(store);
        return first;
    };
    ASSERT_TRUE(Preferences::Open(folder));
    Preferences::SetInt("coins", 1);
    Preferences::Close();
    run("ALTER TABLE preferences ADD COLUMN since; UPDATE preferences SET since = 'May'");
    ASSERT_TRUE(Preferences::Open(folder));
    Preferences::SetInt("coins", 2);
    EXPECT_TRUE(Preferences::SaveNow());
    Preferences::Close();
    // A save that replaced the whole row would lose "May"; joining with null gives null in SQL,
    // and the result would be empty instead of "2May".
    EXPECT_EQ(run("SELECT value || since FROM preferences"), "2May");
}

TEST_F(PreferencesTest, TriesAgainWhenTheDiskIsFull) {
    ASSERT_TRUE(Preferences::Open(folder));
    Preferences::SetInt("before", 1);
    ASSERT_TRUE(Preferences::SaveNow());
    rlimit whole{};
    getrlimit(RLIMIT_FSIZE, &whole);
    // Stands in for a full disk: no file may grow beyond 4096 bytes. The hard limit stays as it
    // was, since an ordinary process could not raise it again.
    const rlimit full{4096, whole.rlim_max};
    // By default this signal ends the process; ignored, it leaves the write to fail with an error.
    const auto ignored = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    Preferences::SetText("big", std::string(100'000, 'x'));
    // The results are kept and checked after the limit is lifted, because test output going to a
    // file would fall under it too.
    const bool saved = Preferences::SaveNow(), savedAgain = Preferences::SaveNow();
    // One letter longer than the text that failed, so the size read at the end tells which of the
    // two was stored.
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
    // Goes on from the stored price, so the numbers keep growing from one game to the next.
    for (int i = Preferences::GetInt("price") + 1;; ++i) {
        Preferences::SetInt("price", i);
        // Asked for between the two changes, when price is already one ahead of goods. A write at
        // this very point would part them, which the test would notice.
        Preferences::Save();
        Preferences::SetText("goods", std::to_string(i));
        Loop::RunFrame(0.02f);
        // A number goes into the pipe only after SaveNow has confirmed it. The child leaves with
        // _exit, which skips the exit handlers it inherited from the test process.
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
        // With this end left open here, a game that died early would leave the read below waiting
        // forever instead of reporting the end of the pipe.
        close(ends[1]);
        for (int i = 0; i < saves; ++i) ASSERT_EQ(read(ends[0], &last, sizeof last), ssize_t(sizeof last));
        if (saves == 1) {
            EXPECT_FALSE(Preferences::Open(folder));
            EXPECT_TRUE(log.Has("Another running game"));
        }
        kill(game, SIGKILL);
        // Waits until the process is really gone; an Open before that could still meet a running
        // game.
        waitpid(game, nullptr, 0);
        close(ends[0]);
        ASSERT_TRUE(Preferences::Open(folder));
        // Not equal, because the game plays on between its last report and the kill.
        EXPECT_GE(Preferences::GetInt("price"), last);
        EXPECT_EQ(std::to_string(Preferences::GetInt("price")), Preferences::GetText("goods"))
            << "together or not at all";
        Preferences::Close();
    }
    // The one line is the refusal in the first round, so coming back after a kill reports nothing.
    EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
