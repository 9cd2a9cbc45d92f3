#include "game/sdk/local/LocalRating.h"

#include "engine/data/Assets.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/scene/Scene.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/SimulatedPanel.h"
#include "game/sdk/rating/AppRater.h"

namespace flumeway {

using namespace engine;

FIELDS(SimulatedRatingDialog, title, message, stars, submit, later)

namespace {

SceneObject& ShowOverAll(std::string_view address) {
    SceneObject& object = Copy(*Assets::Template(address));
    Scenes::KeepAcrossLoads(object);
    return object;
}

AndroidValue ShowRatingDialog(const AndroidHandle::Arguments& given) {
    const SimulatedRatingDialog& dialog = *ShowOverAll("ui/panels/rating").GetComponent<SimulatedRatingDialog>();
    dialog.title->SetText(given.at(2).Text());
    dialog.message->SetText(given.at(3).Text());
    dialog.submit->Owner().FindBelow<Label>()->SetText(given.at(4).Text());
    dialog.later->Owner().FindBelow<Label>()->SetText(given.at(5).Text());
    return {};
}

Task<> ShowPhoneToast(std::string text) {
    const Ref<SceneObject> toast = &ShowOverAll("ui/panels/toast");
    toast->FindBelow<Label>()->SetText(text);
    co_await UnscaledSeconds(2);
    if (toast) Destroy(toast.Get());
}

AndroidValue MakePhoneToast(const AndroidHandle::Arguments& given) {
    const auto show = [text = given.at(1).Text()](const AndroidHandle::Arguments&) {
        ShowPhoneToast(text);
        return AndroidValue();
    };
    return AndroidHandle::Make({{"show", show}});
}

class LocalReviewClient final : public IReviewClient {
public:
    void RequestReviewFlow(Completed completed) override {
        Give(LocalAnswers::Take("review").value_or(LocalAnswer()), completed);
    }
    void LaunchReviewFlow(Completed completed) override {
        if (const auto told = LocalAnswers::Take("review")) return Give(*told, completed);
        SimulatedPanel::Show({"Store", "star", "Here the store would ask for your review.", {"Close"}},
                             [completed](int) { completed(std::string(NoError)); });
    }

private:
    static void Give(const LocalAnswer& answer, Completed completed) {
        const std::string error = answer.reason.empty() ? "StoreNotFound" : answer.reason;
        LocalAnswers::Give(answer, [=](bool success) { completed(success ? std::string(NoError) : error); });
    }
};

}  // namespace

void LocalRating::Add() {
    AndroidBridge::AddClass(NativeRatingDialog::TolvexAppRaterClass, AndroidHandle::Make({{"Show", ShowRatingDialog}}));
    AndroidBridge::AddClass("android.widget.Toast", AndroidHandle::Make({{"makeText", MakePhoneToast}}));
    TolvexBrumeServices::Add<IReviewClient>(std::make_shared<LocalReviewClient>());
}

void SimulatedRatingDialog::OnCreate() {
    for (int i = 0; i < stars->ChildCount(); ++i)
        stars->Child(i)->GetComponent<Button>()->Clicked.AddOwned(this, [this, i] { Choose(i + 1); });
    submit->Clicked.AddOwned(this, [this] { Answer(NativeRatingDialog::PositiveMessage, std::to_string(rating)); });
    later->Clicked.AddOwned(this, [this] { Answer(NativeRatingDialog::NeutralMessage, ""); });
    Choose(0);
}

void SimulatedRatingDialog::Choose(int count) {
    rating = count;
    for (int i = 0; i < stars->ChildCount(); ++i) stars->Child(i)->Child(0)->SetActive(i < rating);
    CanvasGroup& button = *submit->GetComponent<CanvasGroup>();
    button.interactable = rating > 0;
    button.alpha = rating > 0 ? 1 : 0.45f;
}

void SimulatedRatingDialog::Answer(const char* method, const std::string& text) {
    Destroy(&Owner());
    AndroidBridge::SendMessage(NativeRatingDialog::NativeCallbackObjectName, method, text);
}

}  // namespace flumeway
