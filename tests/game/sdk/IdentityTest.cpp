// The player's ids through restarts, resets and a phone that fails.
#include "game/sdk/core/AppInfo.h"
#include "game/sdk/identity/AndroidLegacyStickyId.h"
#include "game/sdk/identity/IdentityPackage.h"
#include "game/sdk/local/LocalPhone.h"
#include "tests/support/Launch.h"

#include <fstream>
#include <thread>

using namespace flumeway;
using namespace engine;

namespace {

// Checks how the player's ids are made, stored and brought back. Some tests run a whole launch
// with Prepare and Start and ask the shared service; others take a service of their own from
// OnItsOwn and drive it by hand. Both work against the simulated phone behind LocalPhone::Get(),
// whose state a test replaces to make commits fail or id sources appear. Waiting tasks move on
// only while the test runs the Loop.
struct IdentityTest : Launch {
    static IIdentityService& Service() { return *IdentityPackage::GetIdentityService(); }
    // The tests rely on this order: index 0 is the sticky id, 1 the non-sticky one, 3 the Tolvex
    // id and 4 the legacy one.
    static std::vector<std::string> Ids() {
        return {Service().GetStickyId(), Service().GetNonStickyId(), Service().GetInstallationId(),
                Service().GetTolvexId(), Service().GetLegacyStickyId()};
    }
    // The service gets a pointer to the fixture's keychain, so it must not outlive the fixture.
    IdentityService OnItsOwn() {
        Prepare();
        LocalPhone::AddClasses();
        return IdentityService(std::make_shared<NullUserAuthProvider>(), &keychain);
    }
    IKeychainService keychain;
};

TEST_F(IdentityTest, IdsSurviveRestartsAndAResetKeepsOnlyTheLegacyOne) {
    Prepare();
    // Stored in capitals before the start, this id has to come out in small letters.
    Preferences::SetText("TOLVEX_ANALYTICS_USER_IDENTIFIER", "AB-CD");
    Start();
    const std::vector<std::string> first = Ids();
    // The form of a random (version 4) UUID: the third group starts with 4, the fourth with 8, 9,
    // a or b.
    EXPECT_THAT(first[0], testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_EQ(first[3], "ab-cd");
    EXPECT_EQ(LocalPhone::Get().backupRequests, 1);

    Prepare();
    Start();
    EXPECT_EQ(Ids(), first);
    EXPECT_EQ(LocalPhone::Get().backupRequests, 0);

    Service().ResetLocalData();
    const std::vector<std::string> second = Ids();
    // Both sides are booleans, so indices 0 to 3 must have changed and index 4 must not have.
    for (size_t i = 0; i < first.size(); ++i) EXPECT_EQ(second[i] == first[i], i == 4) << i;

    // The JSON breaks off inside a key. The temporary stream closes at the end of the statement,
    // so the text is on disk before the next launch.
    std::ofstream(folder + "/shared_prefs/tolvex_identity.json") << "{\"identity.sti";
    Prepare();
    Start();
    EXPECT_EQ(Ids()[0].size(), 36u) << "a damaged file gives way to a new id";
    EXPECT_EQ(Ids()[1], second[1]);
}

TEST_F(IdentityTest, AnIdThatCannotBeStoredYetStaysTheSame) {
    IdentityService service = OnItsOwn();
    const LogCapture log;
    LocalPhone::Get().hasActivity = false;
    const Task<std::string> impatient = service.GetStickyIdAsync(1);
    // Without an activity the call gives an empty text instead of throwing, and two calls warn
    // once.
    EXPECT_EQ(service.GetStickyId() + service.GetStickyId(), "");
    EXPECT_EQ(log.Count("Sticky id unavailable"), 1);
    const Task<std::string> patient = service.GetUserIdOrStickyIdAsync();
    // Two seconds pass the limit of 1 given to the first task, while the second has no limit and
    // goes on waiting.
    Loop::RunFor(2);
    EXPECT_THROW(impatient.Result(), Cancelled);

    // The assignment replaces the whole phone, so hasActivity returns to its default as well.
    LocalPhone::Get() = {.failingCommits = 2, .applicationFlags = 1 << 15 | 1 << 26};
    Loop::RunFor(0.2f);
    EXPECT_EQ(service.GetStickyId(), patient.Result());
    EXPECT_EQ(LocalPhone::Get().backupRequests, 0);
    // Asking again is what changes the count from 0 to 1: a backup is requested only once the
    // failing commits are used up, yet the id is the same before and after.
    EXPECT_EQ(service.GetStickyId(), patient.Result());
    EXPECT_EQ(LocalPhone::Get().backupRequests, 1);
    EXPECT_EQ(log.Count("could not be persisted"), 1);
    EXPECT_EQ(log.Count("fullBackupOnly=True"), 1);
}

TEST_F(IdentityTest, TheLegacyIdComesFromTheFirstSourceThatHasOne) {
    // Each case drops the source that won before it. The bytes 0A FF become "0aff", and a services
    // id with the text "null" counts as absent.
    const std::pair<LocalPhone, std::string> cases[] = {
        {{.drmId = {0x0A, 0xFF}, .servicesId = "g", .androidId = "a"}, ":mediadrm:0aff"},
        {{.servicesId = "g", .androidId = "a"}, ":gsf:g"},
        {{.servicesId = "null", .androidId = "a"}, ":android:a"},
    };
    EXPECT_TRUE(StickyIdHash::Sha256Hex("abc").starts_with("ba7816bf8f01cfea"));
    for (const auto& [phone, source] : cases) {
        IdentityService service = OnItsOwn();
        const std::string fallback = service.GetLegacyStickyId();
        LocalPhone::Get() = phone;
        // The id given while the phone had no source is not final; a real source replaces it.
        EXPECT_NE(service.GetLegacyStickyId(), fallback);
        // With the phone emptied again the id must still be the one from the source, so it was
        // remembered and not worked out afresh.
        LocalPhone::Get() = {};
        EXPECT_EQ(service.GetLegacyStickyId(), StickyIdHash::Sha256Hex(AppInfo::BundleId + source));
    }
}

TEST_F(IdentityTest, TheFirstProviderOfAnIdSignsThePlayerIn) {
    Prepare();
    const LogCapture log;
    EXPECT_EQ(UserAuthProviderSelector().GetPrimaryProvider()->ProviderId(), "None");
    EXPECT_EQ(log.Count("No auth providers were created"), 1);

    // The null entry has to be skipped, and two providers of one type are listed as one type.
    const std::vector<AuthProvider> providers{nullptr, std::make_shared<MockUserAuthProvider>(),
                                              std::make_shared<MockUserAuthProvider>(true, 0)};
    IdentityService service(std::make_shared<UserAuthProviderSelector>(providers), &keychain);
    EXPECT_THAT(service.GetAvailableProviderTypes(), testing::ElementsAre(AuthProviderType::Mock));
    EXPECT_EQ(service.TryRestoreSessionAsync().Result().Error, "No session to restore.");
    CancelSource impatience;
    const auto givenUp = service.GetUserAuthInfoAsync("", impatience.Token());
    // A second sign-in during the first is answered with an error in its result, not with an
    // exception.
    EXPECT_EQ(service.GetUserAuthInfoAsync().Result().Error, "Authentication already in progress.");
    impatience.Cancel();
    Loop::RunFrames(2);
    EXPECT_THROW(givenUp.Result(), Cancelled);

    const Task<std::string> id = service.GetUserIdOrStickyIdAsync();
    Loop::RunFor(0.2f);
    EXPECT_TRUE(id.Result().starts_with("MOCK-USER-"));
    // The same call failed before the sign-in, so a session now exists to restore.
    EXPECT_TRUE(service.TryRestoreSessionAsync().Result().Success);
}

}  // namespace
