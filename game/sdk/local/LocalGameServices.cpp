#include "game/sdk/local/LocalGameServices.h"

#include "game/sdk/IGameServicesClient.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/LocalLog.h"

namespace flumeway {

namespace {

class LocalGameServicesClient final : public IGameServicesClient {
public:
    void Activate() override {}
    bool IsAuthenticated() const override { return isSignedIn; }
    void SignInSilently(SignedIn then) override { SignIn(std::move(then), SignInStatus::InternalError); }
    void SignInInteractively(SignedIn then) override { SignIn(std::move(then), SignInStatus::Canceled); }
    void ReportProgress(const std::string& achievementId, double percent, Reported then) override {
        log.Write(engine::Format("{0}: {1} %", achievementId, percent));
        then(true);
    }
    void ReportScore(int64_t score, const std::string& leaderboardId, Reported then) override {
        log.Write(engine::Format("{0}: {1}", leaderboardId, score));
        then(true);
    }

private:
    void SignIn(SignedIn then, SignInStatus failure) {
        LocalAnswers::Give(LocalAnswers::Take("signin").value_or(LocalAnswer()), [this, then, failure](bool success) {
            isSignedIn = success;
            then(success ? SignInStatus::Success : failure);
        });
    }

    LocalLog log{"achievements.log"};
    bool isSignedIn = false;
};

}  // namespace

void LocalGameServices::Add() {
    TolvexBrumeServices::Add<IGameServicesClient>(std::make_shared<LocalGameServicesClient>());
}

}  // namespace flumeway
