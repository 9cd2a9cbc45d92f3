// Events on their way from the game through files to a server on this machine.
#include "game/sdk/analytics/AnalyticsApi.h"
#include "game/sdk/analytics/AnalyticsSettings.h"
#include "game/sdk/analytics/Tracker.h"
#include "game/sdk/core/WebRequest.h"
#include "game/sdk/local/LocalAnswers.h"
#include "tests/support/Launch.h"
#include "tests/support/LoopbackServer.h"

#include <sys/resource.h>
#include <csignal>
#include <fstream>
#include <future>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Follows events from Tracker through files in its save folder to LoopbackServer, a real server on
// this machine. Begin starts the tracker afresh with its own ticking stopped, so each test decides
// through Tick when files are written and sent. The server notes each request and answers with the
// current status; Taken hands the requests over. What the tests compare is mostly these two ends:
// what arrived, and which files are left.
struct TrackerTest : Launch {
    // Tracker is static and would go on using the folder and the server, so it is shut down before
    // both disappear.
    void TearDown() override {
        Tracker::Shutdown();
        Launch::TearDown();
    }
    // The leading Shutdown lets a second Begin in one test act as a restart that finds the files
    // of the first. An empty gateway means that events are kept and not sent.
    void Begin(const std::string& gateway, std::string enabledEvents = "") {
        Tracker::Shutdown();
        Prepare();
        AnalyticsConfig config;
        config.enabledEvents = std::move(enabledEvents);
        Tracker::Initialise(config, "", gateway);
        Tracker::Stop();  // the test ticks
    }
    static void Track(int number, std::string name = "jump") {
        Tracker::TrackEventOptimized({name, Json::Object({{"n", number}})});
    }
    // The order matters: the requests must have ended before the frame runs. The frame has length
    // 0, so no game time passes.
    static void Tick() {
        Tracker::Tick();
        AnalyticsApi::WaitUntilIdle();
        Loop::RunFrame(0);
    }
    // The order of the entries is not defined, and a missing folder throws.
    static std::vector<std::filesystem::path> Files() {
        return {std::filesystem::directory_iterator(Tracker::SaveFolder()), {}};
    }

    // Guards the requests, which the server's handler fills while the test thread reads them.
    std::mutex lock;
    std::vector<std::string> requests;
    std::atomic<int> status = 200;
    // Declared after the lock, the list and the status that its handler uses: members are
    // destroyed in reverse, so the server goes first.
    LoopbackServer server{[this](const std::string& request) {
        const std::lock_guard guard(lock);
        requests.push_back(request);
        return LoopbackServer::Reply(status);
    }};
    // Empties the list as it returns it, so each call gives only what came since the last.
    std::vector<std::string> Taken() {
        const std::lock_guard guard(lock);
        return std::exchange(requests, {});
    }
};

TEST_F(TrackerTest, AnEventIsSignedAndKeepsItsOrder) {
    Begin("");
    Json line;
    // The checks below need the callback to have run before Create returns; otherwise "line" would
    // still be null.
    QirEvent::Create({.name = "rv_shown", .data = R"({"a":1})", .eventId = "e1"},
                     {.bundleId = "b", .platform = "linux", .trackingKey = "key", .mediation = "m"}, {.id = "s1"},
                     [&](const QirEvent& event) { line = Json::Parse(event.ToJson()); });
    EXPECT_EQ(line["type"].AsText(), "impression");
    EXPECT_EQ(line["tracking_id"].AsText(), "H3Ihk4LxirDxyX50P+8xkLyAdAik+c5f/1yeKIfq4KI=")
        << "as another language's library signs it";
    // The order of the keys is part of the format, so the last four are compared by position.
    EXPECT_THAT(std::vector(line.Keys().end() - 4, line.Keys().end()),
                ElementsAre("limit_ad_tracking", "tracking_id", "mediation", "data"));
    EXPECT_EQ(QirEvent::GetType("game_start"), "app");
    EXPECT_EQ(QirEvent::GetType("jump"), "custom");
}

TEST_F(TrackerTest, UploadsGoThroughAWrappedProxyWithItsCredentials) {
    struct Office final : IWebProxy {
        std::string GetProxy(std::string_view) const override { return address; }
        // Only the proxy's own address is bypassed, which gives the test one address of each kind.
        bool IsBypassed(std::string_view host) const override { return host.starts_with(address); }
        NetworkCredentials Credentials() const override { return credentials; }
        void SetCredentials(NetworkCredentials value) override { credentials = value; }
        std::string address;
        NetworkCredentials credentials;
    };
    const auto office = std::make_shared<Office>();
    office->address = server.url;
    const auto proxy = std::make_shared<TolvexWebProxy>(office);
    proxy->SetCredentials({"ann", "open"});
    const auto upload = [&](const std::string& gateway) {
        Begin(gateway);
        // Comes after Begin, so that the client belongs to the tracker just started.
        AnalyticsApi::SetHttpClient(AnalyticsApi::CreateHttpClient(proxy));
        Track(1);
        Tick();
        return Taken();
    };
    // The name ends in .invalid and can never be resolved, so the request can arrive only through
    // the proxy. The whole address in its first line is how a proxy is asked, and the credentials
    // are "ann:open" in Base64.
    EXPECT_THAT(upload("http://gateway.invalid/events"),
                ElementsAre(testing::AllOf(testing::StartsWith("POST http://gateway.invalid/events "),
                                           HasSubstr("Proxy-Authorization: Basic YW5uOm9wZW4="))));
    // Sent directly, the request names only the path.
    EXPECT_THAT(upload(server.url + "/events"), ElementsAre(testing::StartsWith("POST /events ")));
    // A bare host name is completed with http and port 8888.
    EXPECT_EQ(TolvexWebProxy("desk").GetProxy("https://anywhere"), "http://desk:8888");
}

TEST_F(TrackerTest, WhatEarlierRunsLeftArrivesOnceAndInOrderButForATornLine) {
    Begin("", "jump|land");
    for (int i = 0; i < 551; ++i) Track(i);
    Track(-1, "unwanted");
    Tick();
    // A file takes 50 events: 551 fill 11 files and leave one for the twelfth. The event that is
    // not on the list "jump|land" is not among them.
    ASSERT_EQ(Files().size(), 12u) << "without a gateway they are kept";
    // The first line is whole and must arrive as number 551; the second breaks off and is dropped.
    std::ofstream(Tracker::SaveFolder() + "torn.json") << "{\"n\":551}\n{\"n\":55";
    // Neither line is a JSON object, so the file adds nothing, yet it has to go as well.
    std::ofstream(Tracker::SaveFolder() + "noise.json") << "[1]\n{}}\n";
    std::ofstream(Tracker::SaveFolder() + "old.json") << "{\"n\":-2}\n";
    // An hour past seven days is too old: its event, -2, must not arrive.
    std::filesystem::last_write_time(Tracker::SaveFolder() + "old.json",
                                     std::chrono::file_clock::now() - std::chrono::hours(7 * 24 + 1));

    Begin(server.url);
    Tick();
    Tick();
    int next = 0;
    for (const std::string& request : Taken()) {
        EXPECT_THAT(
            request,
            HasSubstr("Content-Type: application/json\r\nCharset: UTF-8\r\nX-Tolvex-App: com.tolvex.flumeway\r\n"));
        const Json events = Json::Parse(LoopbackServer::BodyOf(request));
        // Counting on across the requests catches a lost, repeated or misplaced event at once.
        for (const Json& event : events.Elements()) ASSERT_EQ(event["n"].AsInteger(), next++);
    }
    // Numbers 0 to 550 from the first run and 551 from the torn file make 552.
    EXPECT_EQ(next, 552);
    EXPECT_TRUE(Files().empty());
}

TEST_F(TrackerTest, FailuresSlowTheSendingAndARejectedFileGoes) {
    Begin(server.url);
    Track(1);
    status = 500;
    std::vector<int> sentAt;
    for (int tick = 1; tick <= 16; ++tick) {
        if (tick == 8) status = 200;
        if (tick == 16) Track(2);
        Tick();
        if (!Taken().empty()) sentAt.push_back(tick);
    }
    // Each failure doubles the distance to the next try: 1 + 2 = 3, 3 + 4 = 7, 7 + 8 = 15. The
    // server is well again from tick 8, but that shows only at 15. The success ends the slowing,
    // so the event of tick 16 goes out at once.
    EXPECT_THAT(sentAt, ElementsAre(1, 3, 7, 15, 16));

    const LogCapture log;
    // Unlike 500, a 400 means that the same file would be refused again, so it is deleted and not
    // kept for another try.
    status = 400;
    Track(3);
    Tick();
    EXPECT_TRUE(log.Has("QIR rejected the event file (total=1 truncation_likely=False)"));
    EXPECT_TRUE(Files().empty());
}

TEST_F(TrackerTest, AGatewayThatHasMovedCostsNoEvent) {
    const LoopbackServer moved([&](const std::string&) {
        return "HTTP/1.1 301 Moved\r\nLocation: " + server.url + "\r\nContent-Length: 0\r\n\r\n";
    });
    Begin(moved.url);
    Track(1);
    Tick();
    // The redirect is not followed, and since it is no success either, the file stays.
    EXPECT_TRUE(Taken().empty());
    EXPECT_EQ(Files().size(), 1u);
}

TEST_F(TrackerTest, AServerThatHangsDelaysNoQuitAndLosesNothing) {
    std::promise<void> asked;
    // Tells the test that the request has come in and then gives no answer. The promise can be
    // fulfilled only once, so a second request would throw here.
    const LoopbackServer silent([&](const std::string&) { return asked.set_value(), std::string(); });
    Begin(silent.url);
    Track(1);
    // Not the fixture's Tick, which would wait for the very request that hangs.
    Tracker::Tick();
    // Without this wait Shutdown could come before the request is under way, and the test would
    // show nothing.
    asked.get_future().wait();
    const auto start = std::chrono::steady_clock::now();
    Tracker::Shutdown();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    EXPECT_EQ(Files().size(), 1u);
}

TEST_F(TrackerTest, AWipedFolderIsMadeAnewAndAnUnusableOneIsReported) {
    Begin(server.url);
    std::filesystem::remove_all(Tracker::SaveFolder());
    Track(1);
    Tick();
    EXPECT_EQ(Taken().size(), 1u);

    const LogCapture log;
    std::filesystem::remove_all(Tracker::SaveFolder());
    // A plain file now has the name of the folder, so the folder cannot be made. Track must log
    // that and return.
    std::ofstream(folder + "/TolvexAnalyticsSDK") << "a file in its place";
    Track(2);
    EXPECT_TRUE(log.Has("[Tracker] Exception happened on Analytics Module: "));
}

TEST_F(TrackerTest, AFullDiskCostsOnlyWhatDidNotFit) {
    Begin(server.url);
    Track(1);
    // Puts the first line on disk before the limit applies.
    Tracker::FlushPendingEvents();
    {
        const LogCapture log;
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        // A line such as {"n":1} takes 8 bytes with its line break, so a second one in the same
        // file would end at 16 and is cut off at 12. Only the soft limit is lowered, which allows
        // it to be raised again.
        const rlimit full{12, before.rlim_max};  // bytes: the next line is torn
        // By default this signal ends the process. Ignored, it lets the write fail with an error
        // that the tracker can report.
        const auto handler = std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &full);
        Track(2);
        Tracker::FlushPendingEvents();
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
        EXPECT_EQ(log.Count("cannot be written"), 1);
    }
    Track(3);
    Tick();
    std::vector<std::string> bodies;
    for (const std::string& request : Taken()) bodies.emplace_back(LoopbackServer::BodyOf(request));
    // Event 2 is lost, but the torn line spoils neither the one before it nor the one after it.
    EXPECT_THAT(bodies, ElementsAre(R"([{"n":1}])", R"([{"n":3}])"));
}

TEST_F(TrackerTest, OnlyWithConsentAreEventsKeptAndARefusalDeletesThem) {
    Prepare();
    Start();
    // The flush is needed because events wait in memory first. The pair tells how many files exist
    // and whether the readable log has any text.
    const auto jump = [&] {
        TolvexBrume::TrackCustomEventWithContext("jump", Json::Object({{"cup", 7}}));
        Tracker::FlushPendingEvents();
        return std::pair(Files().size(), std::filesystem::file_size(folder + "/analytics.log") > 0);
    };
    // No frame runs between an answer and the checks, so it has to take effect inside the call.
    const auto answer = [](bool allows) {
        LocalAnswers::Tell("privacy", {.success = allows, .after = -1});
        TolvexBrume::ShowGDPRSettings({});
    };
    EXPECT_EQ(jump(), std::pair(0ul, false)) << "nobody was asked";
    answer(true);
    ASSERT_EQ(jump(), std::pair(1ul, true));
    std::string line;
    std::getline(std::ifstream(Files()[0]), line);
    const Json event = Json::Parse(line);
    EXPECT_EQ(event["context"].ToText(), R"({"cup":7})");
    // The default "none" makes a missing preference fail here, where an empty one could match an
    // empty id.
    EXPECT_EQ(event["user_id"].AsText(), Preferences::GetText("TOLVEX_ANALYTICS_USER_IDENTIFIER", "none"));
    EXPECT_EQ(event["app_open_count"].AsInteger(), 1);
    answer(false);
    // The refusal removes what was already kept, and at once, not at the next event.
    EXPECT_TRUE(Files().empty());
    EXPECT_EQ(jump(), std::pair(0ul, false));
}

TEST_F(TrackerTest, EachWebRequestReachesItsOwnCallback) {
    Prepare();
    Web::SetOnline(true);
    const LogCapture log;
    std::vector<std::string> answers;
    // The text is captured by value, as the callback runs long after note has returned.
    const auto note = [&](std::string what) {
        return [&answers, what](const WebResponse&) { answers.push_back(what); };
    };
    // This header must not turn up in the request the server receives, as the last check shows.
    Network::WebRequest::SetRequestHeader("X-Key", "not-plain");
    Network::WebRequest::Put(server.url, "{}", note("put"), note("put failed"));
    // Not a web address, so its failure callback is the one to run, with status 0 and an empty
    // message.
    Network::WebRequest::Get("ftp://127.0.0.1/", note("got"), note("get failed"));
    while (answers.size() < 2) Loop::RunFrame(0.01f);
    // The two requests may end in either order.
    EXPECT_THAT(answers, testing::UnorderedElementsAre("put", "get failed"));
    EXPECT_TRUE(log.Has("ftp://127.0.0.1/ 0\nFailed with message : \n"));
    EXPECT_THAT(Taken(), ElementsAre(testing::AllOf(testing::StartsWith("PUT"), testing::Not(HasSubstr("X-Key")))));
}

}  // namespace
