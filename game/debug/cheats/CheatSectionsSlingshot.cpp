/*
 * Adds the foldouts for the slingshot mode and for opening popups by hand. Slingshot buttons reach
 * the mode manager through SlingshotMode() when pressed and change currency, difficulty, stats,
 * jump count or cooldown on it. Popup buttons start a coroutine that loads the popup and then
 * opens it. Buttons made with ClosingButton also close the debugger after their action.
 */
#include "game/debug/cheats/CheatInput.h"
#include "game/debug/cheats/CheatSections.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/views/SlingshotEndOfEventPopup.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

// Popups are made when they are first needed, so it may have to be loaded.
Task<> OpenPopupForCheat(const Type* type) {
    const PopupManager::PopupTask load = PopupManager::Instance()->PreloadPopupAsync(type);
    // Opening has to wait for the load, since TryOpenRegisteredPopupForCheat needs the popup to be
    // there. A refusal is only logged.
    co_await load;
    if (!PopupManager::TryOpenRegisteredPopupForCheat(type))
        Log::Warning("Failed to open popup cheat for type: {0}", type->name);
}

// The current reward skin wins. If it is blank, which includes nothing but spaces, the trimmed id
// from the event configuration is used.
std::string SkinOfEvent() {
    const std::string current = SlingshotEventReward::GetCurrentRewardSkinId();
    if (!PlainText::IsBlank(current)) return current;
    return std::string(PlainText::Trim(FeatureManager::Configuration().SlingshotEventConfig.Config().RewardSkinId));
}

Task<> OpenSlingshotEndOfEventPopupForCheat(SlingshotFinalPoolRewardType rewardType) {
    // The button that starts this task does not await it, so failures are logged here or they
    // would go unnoticed. Cancellation is caught first and passed on, so it is not reported as an
    // error.
    try {
        const auto load = PopupManager::Instance()->PreloadPopupAsync<SlingshotEndOfEventPopup>();
        const Ref<SlingshotEndOfEventPopup> popup = co_await load;
        if (!popup) {
            Log::Warning("Failed to load SlingshotEndOfEventPopup for cheat.");
            co_return;
        }
        // The reward and skin are set before the popup opens, so it does not appear without its
        // content.
        popup->Setup(rewardType, SkinOfEvent(), nullptr);
        UIManager::Instance()->OpenPopup(Ref<UIPopup>(popup));
    } catch (const Cancelled&) { throw; } catch (const std::exception& error) {
        Log::Error("[CheatsMenu] OpenSlingshotEndOfEventPopupForCheat failed: {0}", error.what());
    }
}

// Dereferences the instance without a check, so the manager must exist. Callbacks call this when
// pressed instead of keeping a reference from build time.
SlingshotModeManager& SlingshotMode() { return *SlingshotModeManager::Instance(); }

void ClosingButton(debugger::Screen& screen, std::string label, std::function<void()> action) {
    screen.Button(std::move(label), [action] {
        action();
        Debugger::TryClose();
    });
}

}  // namespace

void CheatSections::Slingshot(debugger::Screen& screen) {
    // Besides hiding the foldout, this keeps the jump count below from being read while the mode
    // is disabled.
    if (!SlingshotModeManager::IsModeEnabled()) return;
    // One helper serves three stats through a pointer to member. "Set height lvl" with 10 typed
    // calls SetLevel(10) on the Height stat. The inner callback captures only that pointer, so it
    // does not refer to this method's locals.
    const auto statButton = [&](const char* label, SlingshotStat SlingshotStatsManager::*stat) {
        CheatInput::IntegerButton(screen, label, "10",
                                  [stat](int level) { (SlingshotMode().Stats().*stat).SetLevel(level); });
    };
    screen.OpenFoldout("Slingshot Cheats");
    CheatInput::IntegerButton(screen, "Add Slingcoins", "100", [](int amount) {
        CurrencyManager::Instance()->AddBalance(CurrencyType::SlingCoin, amount, TransactionPlacement::cheat);
    });
    screen.Button("Increase difficulty", [] { SlingshotMode().IncreaseDifficulty(); });
    CheatInput::IntegerButton(screen, "Set difficulty", "1", [](int level) { SlingshotMode().SetDifficulty(level); });
    screen.Button("Max stats", [] { SlingshotMode().MaxStats(); });
    statButton("Set velocity lvl", &SlingshotStatsManager::Velocity);
    statButton("Set height lvl", &SlingshotStatsManager::Height);
    statButton("Set score lvl", &SlingshotStatsManager::ScoreMultiplier);
    // Read once while the section is built, so the suggested number does not follow later jumps.
    const int jumps = SlingshotMode().FsCadenceTracker().JumpCount();
    CheatInput::IntegerButton(screen, "Set jump count", std::to_string(jumps), [](int count) {
        SlingshotMode().FsCadenceTracker().SetJumpCount(count);
        Debugger::TryClose();
    });
    ClosingButton(screen, "Reset FTUE", [] { SlingshotMode().ResetFtue(); });
    ClosingButton(screen, "Go to last pool", [] { SlingshotMode().GoToLastPool(); });
    screen.Button("Start event cooldown", [] { SlingshotMode().StartEventCooldownNow(); });
    ClosingButton(screen, "Event cooldown 30 sec left", [] { SlingshotMode().SetEventCooldownRemainingSeconds(30); });
    screen.Button("Clear event cooldown", [] { SlingshotMode().ClearEventCooldown(); });
    screen.Button("Reset all", [] { SlingshotMode().ResetStatsAndProgress(); });
}

void CheatSections::Popups(debugger::Screen& screen) {
    screen.OpenFoldout("Popups Test");
    // The task is started and not awaited, so the debugger can close while the popup is still
    // loading.
    for (const Type* const type : PopupManager::GetCheatTestableRegisteredPopupTypes())
        ClosingButton(screen, Format("Open {0}", type->name), [type] { OpenPopupForCheat(type); });
    ClosingButton(screen, "Open Slingshot End of Event popup (reward earned)",
                  [] { OpenSlingshotEndOfEventPopupForCheat(SlingshotFinalPoolRewardType::Earned); });
    ClosingButton(screen, "Open Slingshot End of Event popup (no reward)",
                  [] { OpenSlingshotEndOfEventPopupForCheat(SlingshotFinalPoolRewardType::None); });
}

}  // namespace flumeway
