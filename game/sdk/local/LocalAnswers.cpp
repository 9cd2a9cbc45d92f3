#include "game/sdk/local/LocalAnswers.h"

#include "engine/async/Task.h"
#include "engine/core/Static.h"
#include "engine/data/Json.h"
#include "engine/system/Script.h"
#include "game/sdk/Purchases.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/local/PictureGallery.h"
#include "game/services/AdsController.h"

#include <deque>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view questions[] = {"connect", "load",    "interstitial",  "rewarded", "purchase",
                                          "restore", "privacy", "notifications", "review",   "signin"};
Static<std::map<std::string, std::deque<LocalAnswer>, std::less<>>> told;

Task<> Answer(LocalAnswer answer, std::function<void(bool)> callback, std::function<void()> gone) {
    if (answer.after >= 0) co_await UnscaledSeconds(answer.after);
    if (gone) gone();
    for (int i = 0; i < answer.times; ++i) {
        if (answer.late > 0) co_await UnscaledSeconds(answer.late);
        callback(answer.success);
    }
}

Task<> TellFromScript(Json step) {
    const std::string& question = step["answer"].AsText();
    if (std::ranges::count(questions, question) == 0) throw std::runtime_error("nobody asks '" + question + "'");
    LocalAnswers::Tell(question, {
                                     .success = step["success"].AsBoolean(true),
                                     .after = step["after"].AsSingle(),
                                     .late = step["late"].AsSingle(),
                                     .times = int(step["times"].AsInteger(1)),
                                     .reason = step["reason"].AsText(),
                                 });
    co_return;
}

Task<> Ask(Json step) {
    const std::string& question = step["ask"].AsText();
    if (question == "interstitial") AdsController::Instance()->ShowInterstitial({}, {}, true, "script");
    else if (question == "rewarded") AdsController::Instance()->ShowRewarded({}, "script");
    else if (question == "purchase") TolvexBrume::Purchase(Bundle(step["product"].AsText("smallgems")));
    else if (question == "privacy") TolvexBrume::ShowGDPRSettings([] {});
    else throw std::runtime_error("a script cannot ask '" + question + "'");
    co_return;
}

}  // namespace

void LocalAnswers::Tell(std::string_view question, LocalAnswer answer) {
    (*told)[std::string(question)].push_back(std::move(answer));
}

std::optional<LocalAnswer> LocalAnswers::Take(std::string_view question) {
    const auto found = told->find(question);
    if (found == told->end() || found->second.empty()) return std::nullopt;
    const LocalAnswer answer = std::move(found->second.front());
    found->second.pop_front();
    return answer;
}

void LocalAnswers::Give(LocalAnswer answer, std::function<void(bool)> callback, std::function<void()> gone) {
    Answer(std::move(answer), std::move(callback), std::move(gone));
}

void LocalAnswers::AddSteps() {
    Script::AddStep("answer", TellFromScript, "text success:boolean after:number late:number times:number reason:text");
    Script::AddStep("ask", Ask, "text product:text");
    Script::AddStep(
        "gallery",
        [](Json step) -> Task<> {  // the folder of the player's pictures
            PictureGallery::SetFolder(step["gallery"].AsText());
            co_return;
        },
        "text");
}

}  // namespace flumeway
