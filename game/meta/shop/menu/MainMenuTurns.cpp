#include "game/meta/shop/menu/MainMenuTurns.h"

#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/MonetizationGate.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/PopupManager.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MainMenuTurns)

namespace {

bool IsCovered() { return !Loop::HasFocus() || LoadingView::Instance()->Owner().IsActive(); }

// The popup or screen that the player looks at is neither the menu nor still on its way.
bool IsSomethingInFront() {
    const UIManager& views = *UIManager::Instance();
    const Ref<UIView> front = views.CurrentPopup() ? Ref<UIView>(views.CurrentPopup()) : views.CurrentScreen();
    return front && !dynamic_cast<MainMenuScreen*>(front.Get()) && front->GetCanvasGroup()->alpha >= 1 && !IsCovered();
}

}  // namespace

void MainMenuTurns::Ask(MenuTurn kind, Turn turn) { waiting.insert_or_assign(kind, std::move(turn)); }

bool MainMenuTurns::IsMenuAlone() {
    const Ref<UIManager> views = UIManager::Registered();
    return ABTestLoader::IsLoadingComplete() && GameManager::IsMainMenuActive() && views && !views->CurrentPopup() &&
           !PopupManager::Instance()->IsOpening() && dynamic_cast<MainMenuScreen*>(views->CurrentScreen().Get()) &&
           !IsCovered() && !MonetizationGate::IsBusy() &&
           !CardPackManager::Instance()->HasPendingOrActiveCardPackOpen();
}

void MainMenuTurns::OnFrame() {
    if (running) return Follow();
    rested = IsMenuAlone() ? rested + Time::UnscaledDelta() : 0;
    while (rested >= MainMenuScreen::OpenScreenDelay && !running && !waiting.empty()) BeginNext();
}

void MainMenuTurns::BeginNext() {
    Turn next = std::move(waiting.extract(waiting.begin()).mapped());
    try {
        if (next.open()) running = Running{std::move(next)};
    } catch (...) { Log::CurrentException("what opens by itself in the main menu"); }
}

// Who rides away while something loads has not seen it: it comes at the next visit.
void MainMenuTurns::Follow() {
    constexpr float LongestLoad = 5;  // seconds; then it will not come any more
    if (!GameManager::IsMainMenuActive()) return running.reset();
    const bool isOpen = running->turn.isOpen ? running->turn.isOpen() : !IsMenuAlone();
    running->hasCome |= isOpen;
    running->waited += Time::UnscaledDelta();
    if (IsSomethingInFront()) running->seen += Time::UnscaledDelta();
    const bool isOver = !isOpen && (running->hasCome || running->waited >= LongestLoad);
    const bool isSeen = running->seen >= SeenSeconds || (isOver && running->seen > 0);
    if (running->turn.onSeen && isSeen) std::exchange(running->turn.onSeen, nullptr)();
    if (!isOver) return;
    running.reset();
    rested = 0;
}

}  // namespace flumeway
