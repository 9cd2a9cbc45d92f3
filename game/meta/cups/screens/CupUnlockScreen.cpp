/*
 * Plays a fixed sequence as a chain of coroutines: load both cards, show the completed cup and
 * take it away, then reveal the unlocked one. The two cards and the cancel source are shared
 * state, and each start first cancels the old run, then clears what it left. The panel and the
 * effect object are single and serve both halves in turn. Waits are in unscaled time, so the
 * game's time scale does not stretch them.
 */
#include "game/meta/cups/screens/CupUnlockScreen.h"

#include "engine/picture/ParticleSystem.h"
#include "game/meta/cups/screens/CupHUD.h"
#include "game/meta/cups/screens/CupRouletteWidget.h"
#include "game/meta/cups/worlds/WorldManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CupUnlockScreen, widgetsParent, widgetPrefab, cupHudObject, choosingCupTextObject, finalSelectionFxObject)

void CupUnlockScreen::OnCreate() {
    UIScreen::OnCreate();
    ClearWidgets();
}

void CupUnlockScreen::StartUnlock(const CupData& completed, const CupData& unlocked, std::function<void()> onComplete) {
    // The old run is stopped before its cards are destroyed, as it would go on using them. A fresh
    // source follows, because the cancelled one would stop the new run too.
    CancelSequence();
    ClearWidgets();
    _sequenceCancellation = {};
    PlaySequenceAsync(completed, unlocked, std::move(onComplete), _sequenceCancellation.Token());
}

void CupUnlockScreen::ClearWidgets() {
    // Either may be none: on creation no card has been made yet.
    for (const Widget& widget : {_completedCupWidget, _unlockedCupWidget})
        if (widget) Destroy(&widget->Owner());
    cupHudObject->Owner().SetActive(false);
    choosingCupTextObject->SetActive(false);
    finalSelectionFxObject->SetActive(false);
}

// The cups and the callback are taken by value, since the sequence runs on for seconds after
// StartUnlock has returned.
Task<> CupUnlockScreen::PlaySequenceAsync(CupData completed, CupData unlocked, std::function<void()> onComplete,
                                          CancelToken token) {
    try {
        co_await NextFrame();
        const Task<Widget> first = CreateWidgetAsync(completed.GetWorldId(), token);
        const Widget completedWidget = co_await first;
        _completedCupWidget = completedWidget;
        const Task<Widget> second = CreateWidgetAsync(unlocked.GetWorldId(), token);
        const Widget unlockedWidget = co_await second;
        _unlockedCupWidget = unlockedWidget;
        // Both pictures are loaded before anything is shown, so no load interrupts the ceremony.
        // The second card stays inactive until its turn.
        _unlockedCupWidget->Owner().SetActive(false);
        const Task<> farewell = ShowCompletedAsync(completed, token);
        co_await farewell;
        const Task<> welcome = ShowUnlockedAsync(unlocked, token);
        co_await welcome;
    } catch (const std::exception& error) { Log::Error("[CupUnlockScreen] Unlock sequence failed: {0}", error.what()); }
    // Outside the try, so that a failed load or step is logged and the caller still goes on.
    if (onComplete) onComplete();
}

Task<> CupUnlockScreen::ShowCompletedAsync(CupData cup, CancelToken) {
    constexpr float COMPLETED_STATE_DELAY = 1, REVEALED_CUP_HOLD_DURATION = 2;
    // The panel starts in its active state although the cup is completed; the change to the
    // completed state is then seen one second after the card has grown.
    ShowHud(cup, false);
    const TweenHandle growing = _completedCupWidget->PlayUnlockScaleIn();
    while (growing.IsActive()) co_await NextFrame();
    PlaySelectionFx();
    co_await UnscaledSeconds(COMPLETED_STATE_DELAY);
    cupHudObject->ForceSetCompletedState();
    co_await UnscaledSeconds(REVEALED_CUP_HOLD_DURATION);
    // Switched off before the card shrinks, so the effect does not outlast it. PlaySelectionFx
    // switches it on again for the second card.
    finalSelectionFxObject->SetActive(false);
    const TweenHandle shrinking = _completedCupWidget->PlayUnlockScaleOut();
    while (shrinking.IsActive()) co_await NextFrame();
    cupHudObject->Owner().SetActive(false);
    _completedCupWidget->Owner().SetActive(false);
}

Task<> CupUnlockScreen::ShowUnlockedAsync(CupData cup, CancelToken token) {
    constexpr float NEW_MAP_TEXT_HOLD_DURATION = 0.5f, UNLOCKED_CUP_HOLD_DURATION = 2;
    constexpr float DOT_REVEAL_INTERVAL = 0.25f, DOT_REVEAL_DURATION = 0.25f;
    choosingCupTextObject->SetActive(true);
    co_await UnscaledSeconds(NEW_MAP_TEXT_HOLD_DURATION);
    _unlockedCupWidget->Owner().SetActive(true);
    const TweenHandle growing = _unlockedCupWidget->PlayUnlockScaleIn();
    while (growing.IsActive()) co_await NextFrame();
    // The panel comes only once the card is at full size, and its dots must be in before the
    // effect plays. Nothing is hidden at the end: card, text and panel stay until ClearWidgets.
    ShowHud(cup, true);
    const Task<> dots = cupHudObject->AnimateDotsInAsync(DOT_REVEAL_INTERVAL, DOT_REVEAL_DURATION, token);
    co_await dots;
    PlaySelectionFx();
    co_await UnscaledSeconds(UNLOCKED_CUP_HOLD_DURATION);
}

Task<CupUnlockScreen::Widget> CupUnlockScreen::CreateWidgetAsync(std::string worldId, CancelToken) {
    const Task<Ref<Sprite>> load = WorldManager::Instance()->GetWorldRouletteImageAsync(worldId);
    const Ref<Sprite> picture = co_await load;
    // Copied only after the picture has come, so a failed load leaves no half-made card behind.
    CupRouletteWidget& widget = CopyOf(*widgetPrefab, widgetsParent.Get());
    widget.SetId(worldId);
    widget.SetImage(picture);
    widget.PrepareUnlockReveal();
    co_return &widget;
}

void CupUnlockScreen::ShowHud(const CupData& cup, bool withReward) {
    cupHudObject->Owner().SetActive(true);
    cupHudObject->SetRewardVisible(withReward);
    cupHudObject->SetCup(cup);
    cupHudObject->ForceSetActiveState();
}

void CupUnlockScreen::PlaySelectionFx() {
    // Off and on again, so that whatever starts on activation starts over even if the object was
    // still active.
    finalSelectionFxObject->SetActive(false);
    finalSelectionFxObject->SetActive(true);
    for (const Ref<ParticleSystem>& particles : finalSelectionFxObject->FindAllBelow<ParticleSystem>())
        particles->Play();
}

}  // namespace flumeway
