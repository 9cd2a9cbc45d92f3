/*
 * Gives scripts their steps, conditions and states for the interface. A step is a coroutine that
 * looks up what its JSON names, throws where that cannot be had, and otherwise acts through the
 * registered managers. Opening a view and changing the language are waited for, while a message or
 * a cover is only started. Conditions and states just read what stands there now.
 */
#include "game/ui/views/ViewSteps.h"

#include "engine/core/Time.h"
#include "engine/system/Script.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

// Open, and no cover before it.
bool IsShown(const Ref<UIView>& view, std::string_view type) {
    // A mistyped name would otherwise just give false and look like a view that has not opened
    // yet.
    if (!Type::Find(type)) throw std::runtime_error("there is no such view");
    const Ref<LoadingView> cover = LoadingView::Registered();
    // Matches the view's own type or its direct base, no deeper: "UIScreen" holds for a class
    // derived straight from it, but not for one derived from that class.
    return view && (!cover || !cover->Owner().IsActiveInTree()) &&
           (view->GetType().name == type || (view->GetType().base && view->GetType().base->name == type));
}

Task<> Open(Json step) {
    // The step is taken by value and so lives in the coroutine, which keeps the name valid for the
    // reports after the waits.
    const std::string& name = step["open"].AsText();
    const Type* const type = Type::Find(name);
    if (!type) throw std::runtime_error("there is no view " + name);
    // Whatever is not a popup goes to the screen manager, without a check here that it is a
    // screen.
    if (type->Is(TypeOf<UIPopup>())) {
        const Task<Ref<UIPopup>> popup = PopupManager::Instance()->ShowPopupAsync(type);
        const Ref<UIPopup> shown = co_await popup;
        if (!shown) throw std::runtime_error(name + " cannot be had");
    } else {
        const Task<Ref<UIScreen>> screen = ScreenManager::Instance()->ShowScreenAsync(type);
        const Ref<UIScreen> shown = co_await screen;
        if (!shown) throw std::runtime_error(name + " cannot be had");
    }
}

Task<> Speak(Json step) {
    const std::string code = step["language"].AsText();
    // Checked first, so that a change is only begun towards a language in the set.
    if (!Localization::Set().languages.contains(code)) throw std::runtime_error("there are no texts in " + code);
    const Task<> change = Localization::SetLanguageAsync(code);
    co_await change;
}

Task<> Notify(Json step) {
    const std::optional<NotificationType> type = EnumValue<NotificationType>(step["notify"].AsText());
    const Ref<InGameNotificationManager> messages = InGameNotificationManager::Registered();
    if (!type) throw std::runtime_error("there is no such message: " + step["notify"].AsText());
    if (!messages) throw std::runtime_error("nothing shows messages yet");
    const int amount = int(step["amount"].AsInteger());
    messages->NotificationView()->NewNotif(NotifInfoCoin(*type, amount).SetText(step["text"].AsText()).SetIconID(0));
    co_return;
}

Task<> Cover(Json step) {
    const double seconds = step["cover"].AsNumber();
    // Both callbacks may run after this step has ended, so they share the end time on the heap.
    // The first sets it: run at 10 with a cover of 2 seconds, it stores 12, and the second gives
    // true from 12 on. Unscaled time keeps this independent of the game's time scale.
    const auto end = std::make_shared<double>(0);
    LoadingView::Show([=] { *end = Time::UnscaledNow() + seconds; }, [=] { return Time::UnscaledNow() >= *end; }, true,
                      true, "a script");
    co_return;
}

Task<> Gain(Json step) {
    const auto type = EnumValue<CurrencyType>(step["gain"].AsText());
    const Ref<CurrencyManager> currencies = CurrencyManager::Registered();
    if (!type || !currencies) throw std::runtime_error("there is no such balance");
    // Without a text in "from" the origin is null.
    const Ref<SceneObject> origin = step["from"].IsText() ? Scenes::FindObject(step["from"].AsText()) : nullptr;
    currencies->AddBalance(*type, int(step["amount"].AsInteger(100)), TransactionPlacement::cheat, origin);
    co_await NextFrame();
}

// Writes one line for the object, then goes down into its active children, two spaces deeper each
// time; an inactive child is left out with all below it. At depth 2, an object Play at 10.4, 20
// with size 300 by 50 gives four spaces and "Play 10 20 300 50", followed by its alpha if it has a
// canvas group.
void Describe(const SceneObject& object, int depth, std::string& text) {
    const Ref<CanvasGroup> group = object.GetComponent<CanvasGroup>();
    const RectTransform* const place = RectTransform::Of(object);
    const Rect rect = place ? place->WorldRect() : Rect();
    text += Format("{0}{1} {2:F0} {3:F0} {4:F0} {5:F0}{6}\n", std::string(size_t(depth) * 2, ' '), object.Name(),
                   rect.x, rect.y, rect.width, rect.height, group ? Format(" alpha {0}", group->alpha) : "");
    for (const SceneObject* const child : object.Children())
        if (child->IsActive()) Describe(*child, depth + 1, text);
}

}  // namespace

void ViewSteps::Add() {
    Script::AddState("boot", [] { return ABTestLoader::Report(); });
    Script::AddState("views", [] {
        std::string text;
        // Before there is a manager the text stays empty.
        if (const Ref<UIManager> manager = UIManager::Registered()) Describe(manager->Owner(), 0, text);
        return text;
    });
    // The last argument gives the kind of the step's own value first, then its further fields,
    // each with its kind.
    Script::AddStep("open", Open, "text");
    Script::AddStep("cover", Cover, "number");
    Script::AddStep("language", Speak, "text");
    Script::AddStep("gain", Gain, "text amount:number from:text");
    Script::AddStep("notify", Notify, "text amount:number text:text");
    Script::AddCondition("screen", [](std::string_view type) {
        const Ref<UIManager> manager = UIManager::Registered();
        // Without a manager this is false before the type's name is even looked up.
        return manager && IsShown(Ref<UIView>(manager->CurrentScreen()), type);
    });
    Script::AddCondition("popup", [](std::string_view type) {
        const Ref<UIManager> manager = UIManager::Registered();
        return manager && IsShown(Ref<UIView>(manager->CurrentPopup()), type);
    });
}

}  // namespace flumeway
