// The phone's service for achievements and leaderboards. Its answers come on the main thread, perhaps never.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace flumeway {

enum class SignInStatus { Success = 0, InternalError = 1, Canceled = 2 };

class IGameServicesClient {
public:
    using SignedIn = std::function<void(SignInStatus)>;
    using Reported = std::function<void(bool success)>;

    virtual ~IGameServicesClient() = default;
    virtual void Activate() = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual void SignInSilently(SignedIn then) = 0;
    virtual void SignInInteractively(SignedIn then) = 0;
    virtual void ReportProgress(const std::string& achievementId, double percent, Reported then) = 0;
    virtual void ReportScore(int64_t score, const std::string& leaderboardId, Reported then) = 0;
};

}  // namespace flumeway
