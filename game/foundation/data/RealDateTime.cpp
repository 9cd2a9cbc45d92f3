/*
 * Gives the shifted local time and, separately, tells whether the net has answered. The date in
 * the answer is only checked for being readable and never sets the clock. OnStart begins a loop
 * that tries again every three seconds until the first success or the end of the component's life.
 */
#include "game/foundation/data/RealDateTime.h"

#include "engine/system/WebRequest.h"
#include "game/debug/CheatsManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RealDateTime, GoogleTimeUrl)

DateTime RealDateTime::LocalNow() {
    return DateTime::Now() + TimeSpan::FromHours(double(CheatsManager::RealTimeOffsetHours.Value())) +
           TimeSpan::FromMinutes(double(CheatsManager::RealTimeOffsetMinutes.Value())) +
           TimeSpan::FromSeconds(double(CheatsManager::RealTimeOffsetSeconds.Value()));
}

bool RealDateTime::IsSynced() {
    const Ref<RealDateTime> clock = Registered();
    return clock && clock->isSynced;
}

void RealDateTime::OnStart() {
    if (!GoogleTimeUrl.empty()) SyncUntilReached(CancelToken::LifeOf(*this));
}

Task<> RealDateTime::SyncUntilReached(CancelToken life) {
    isSynced = false;
    for (;;) {
        co_await TrySyncTimeWithGoogle();
        if (isSynced || life.IsCancelled()) co_return;
        co_await RealSeconds(3);
    }
}

Task<> RealDateTime::TrySyncTimeWithGoogle() {
    // HEAD asks for the headers alone, which is where the date stands.
    const WebRequest request{.url = GoogleTimeUrl, .method = "HEAD"};
    std::string problem;
    try {
        const WebResponse response = co_await Send(request);
        isSynced = response.Succeeded() && DateTime::Parse(response.Header(ResponseHeader));
        if (isSynced) co_return;
        problem = response.Succeeded()
                      ? "Real Date Time: Failed to parse Google time."
                      : Format("Real Date Time: Failed to fetch time from Google. Error: {0}", response.error);
    } catch (const std::exception& error) {
        // Exceptions become a text like other failures, so the loop goes on trying.
        problem = Format("Real Date Time: Error syncing time with Google: {0}", error.what());
    }
    // Warns only when the problem differs from the one before: A, A, B gives two warnings.
    if (std::exchange(lastProblem, problem) != problem) Log::Warning(problem);
}

}  // namespace flumeway
