/*
 * Fills the debug menu's race foldouts with labels and buttons for levels, seeds, power-ups,
 * flying, speed, bots and performance. Many labels take a function instead of a fixed text, so
 * what they show is worked out from live state. Typed input goes through CheatInput first, and the
 * callbacks then write to the managers or to debug overrides that race code reads. Changes that
 * concern how a level is built are stored first and followed by RestartAndClose, while speed and
 * glide changes are pushed straight to the current rider.
 */
#include "game/debug/CheatsManager.h"
#include "game/debug/CheatsMenu.h"
#include "game/debug/cheats/CheatInput.h"
#include "game/debug/cheats/CheatSections.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/mechanics/Environment3DOptimizer.h"
#include "game/race/flow/mechanics/VelocityPercentageScale.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/FlyController.h"
#include "game/race/riders/FlyGlideDiveConfig.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/skyroutes/FlyingRoutesDebug.h"
#include "game/race/track/CuratedLevelSeeds.h"
#include "game/race/track/LevelRandom.h"

namespace flumeway {

using namespace engine;

namespace {

void RestartAndClose() {
    CheatsManager::RestartCurrentLevel();
    Debugger::TryClose();
}

// Grants nothing while the leagues UI is disabled. The XP is booked under the level_end placement,
// not under a cheat one.
void AddLeaguesXp(int xp) {
    if (LeaguesManager::IsUiEnabled())
        CurrencyManager::Instance()->AddBalance(CurrencyType::XP, xp, TransactionPlacement::level_end);
}

// The cup is asked for only once CheatsManager is initialized. Before that, or with no current
// cup, the label reads "Loading...".
std::string DescribeLevel() {
    const CupData* const cup = CheatsManager::IsInitialized() ? CheatsManager::CurrentCup() : nullptr;
    if (!cup) return "Loading...";
    return Format("Level {0}, Cup {1}: {2} - {3}/{4}", CheatsManager::CurrentLevel(), CheatsManager::CurrentCupIndex(),
                  cup->GetName(), cup->GetProgress(), cup->Settings.levels);
}

// Gives one of three texts: a dash without a registered race, the bare seed when no curated arm is
// active, or the seed with its arm, cup and race and the size of the pool those three numbers
// select.
std::string DescribeSeed() {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!race) return "Current seed: -";
    if (!RaceManager::CupArmSeedsActive()) return Format("Current seed: {0}", race->CurrentLevelSeed);
    const int arm = RaceManager::CupSeedsArmNumber();
    const int cup = RaceManager::CupArmCupNumber();
    const int number = RaceManager::CupArmRaceNumber();
    return Format("Current seed: {0} (curated arm {1}, cup {2} race {3}, {4} in pool)", race->CurrentLevelSeed, arm,
                  cup, number, CuratedLevelSeeds::GetCupPool(arm, cup, number).size());
}

// Refuses text that is not an unsigned number or lies outside the pool. In that case only a
// warning is logged: no seed is forced, the level keeps running and the debugger stays open.
void LoadSeed(const std::string& text) {
    const std::optional<uint32_t> seed = CheatInput::Number<uint32_t>(text);
    if (!seed || !LevelRandom::IsInPool(*seed))
        return Log::Warning("[Cheats] Invalid seed, expected 1-{0}", LevelRandom::PoolSize);
    // Must come before the restart, so that the restarted level is the one to get this seed.
    RaceManager::ForceNextLevelSeed(*seed);
    RestartAndClose();
}

// Takes a plain function pointer, so static CheatsManager methods can be passed as they are. Empty
// input that names no power-up is ignored silently; other text that fails to parse is logged.
void PowerUpButton(debugger::Screen& screen, std::string label, void (*action)(PowerUpType)) {
    screen.ButtonWithInput(std::move(label), "Shark", [action](const std::string& text) {
        if (const auto type = CheatInput::Enum<PowerUpType>(text)) action(*type);
        else if (!text.empty()) Log::Error("Couldn't parse power-up {0}", text);
    });
}

std::string DescribeForcedRoutes() {
    const FlyingRoutesDebug& forced = FlyingRoutesDebug::Current();
    const FlyingCollectiblesRemoteConfig& remote = FeatureManager::Configuration().FlyingCollectibles.Config();
    // An override below 1 counts as not set: 0 is reported as "remote config", 45 as "forced". The
    // remote size is handed to GetShapeSize along with the request.
    return Format("Forcing: {0} | shape size: {1} m ({2}) | ShapeRoutesEnabled: {3}", forced.GetModeName(),
                  forced.GetShapeSize(remote.GetShapeSize()), forced.ShapeSizeOverride < 1 ? "remote config" : "forced",
                  remote.ShapeRoutesEnabled);
}

// Null when there is no rider, so callers have to check before use.
Ref<FlyController> PlayersFlyController() {
    const Ref<CharController> rider = PlayerController::Rider();
    return rider ? rider->Owner().FindBelow<FlyController>(true) : nullptr;
}

// Zero gravity yields an empty string, which drops that part from the preset label; 2.5 gives "G:
// 2.5".
std::string GetGravityString(float gravity) { return gravity == 0 ? "" : Format("G: {0:0.##}", gravity); }

// The override is stored first, because the total speed is read after it and handed to the path
// follower; in the other order the rider would get the old speed. An empty optional clears the
// override. Without a rider the value is only stored.
void OverrideVelocity(std::optional<int> percentage) {
    VelocityPercentageScale::SetDebugOverridePercentage(percentage);
    if (const Ref<CharController> rider = PlayerController::Rider())
        rider->pathFollower->SetSpeed(rider->GetCurrentTotalSpeed());
}

}  // namespace

void CheatSections::Levels(debugger::Screen& screen) {
    screen.OpenFoldout("Levels");
    screen.Label(DescribeLevel);
    screen.ButtonWithInput("Complete Race", "1", [](const std::string& text) {
        // Turns a place counted from 1 into an index counted from 0. Empty input means place 1 and
        // gives 0, "3" gives 2, and zero or a negative number gives -1. Text that is not a number
        // completes no race.
        if (const std::optional<int> place = text.empty() ? 1 : CheatInput::Number<int>(text))
            CheatsManager::Instance()->CompleteEliminationRace(Max(*place, 0) - 1);
        AddLeaguesXp(LeaguesManager::XpRewards().WinRace1st);
        Debugger::TryClose();
    });
    screen.Button("Complete Cup", [] {
        AddLeaguesXp(LeaguesManager::XpRewards().CompleteCup);
        CheatsManager::CompleteCup();
        RestartAndClose();
    });
    screen.Button("Reset Cup Progress", [] {
        CheatsManager::ResetCupProgress();
        // Only restarts the level; unlike the other buttons of this foldout that restart, it
        // leaves the debugger open.
        CheatsManager::RestartCurrentLevel();
    });
    screen.Label(DescribeSeed);
    screen.Button("Reroll Curated Salt", [] {
        RaceManager::RerollCuratedSeedSalt();
        RestartAndClose();
    });
    screen.ButtonWithInput("Load Seed", Format("1-{0}", LevelRandom::PoolSize), LoadSeed);
    screen.Button("Load Random Seed", [] {
        // The seed is drawn on each press, not when the menu is built.
        RaceManager::ForceNextLevelSeed(LevelRandom::NewSeed());
        RestartAndClose();
    });
}

void CheatSections::PowerUps(debugger::Screen& screen) {
    screen.OpenFoldout("PowerUps");
    screen.Button("Reset Power-ups Progression", CheatsManager::ResetPowerUpsProgression);
    screen.Button("Reset Power-ups Progression V2", CheatsManager::ResetPowerUpsV2Progression);
    screen.Button("Max-out Power-ups Progression V2", CheatsManager::MaxOutAllPowersUpsV2Progression);
    PowerUpButton(screen, "Upgrade Power-up V2", CheatsManager::UpgradePowerUpV2);
    PowerUpButton(screen, "Trigger Power-up (in race)", CheatsManager::TriggerPowerUp);
}

void CheatSections::FlyingRoutes(debugger::Screen& screen) {
    constexpr std::pair<const char*, ESkyForceMode> Modes[] = {{"Force Boosters", ESkyForceMode::BOOSTERS},
                                                               {"Force Obstacles", ESkyForceMode::OBSTACLES},
                                                               {"Force Shapes", ESkyForceMode::SHAPES},
                                                               {"Force All", ESkyForceMode::ALL},
                                                               {"Force Off (remote config)", ESkyForceMode::NONE}};
    screen.OpenFoldout("Flying Routes");
    screen.Label(DescribeForcedRoutes);
    // The mode is copied into the callback because the table is local to this method and is gone
    // by the time a button is pressed.
    for (const auto& one : Modes)
        screen.Button(one.first, [mode = one.second] {
            FlyingRoutesDebug::Current().ForceMode = mode;
            RestartAndClose();
        });
    screen.ButtonWithInput("Shape Size (empty = remote config)", "45", [](const std::string& text) {
        // Empty or unreadable input becomes 0, and so does a negative number; 0 is below 1 and so
        // means the remote config size. "45" is stored as 45.
        FlyingRoutesDebug::Current().ShapeSizeOverride = Max(CheatInput::Number<int>(text).value_or(0), 0);
        RestartAndClose();
    });
    screen.Button("Reset Flying Route Overrides", [] {
        FlyingRoutesDebug::Reset();
        RestartAndClose();
    });
}

void CheatSections::FlyGlidePresets(debugger::Screen& screen) {
    // With the feature off there is no foldout at all. With it on but no rider or no glide config,
    // the foldout appears with a single explanatory label.
    if (!FeatureManager::IsOn(&FeatureConfiguration::FlyGlideDiveConfig)) return;
    screen.OpenFoldout("Fly Glide Presets");
    // The preset list is read once, from the rider present while the screen is built.
    const Ref<FlyController> fly = PlayersFlyController();
    if (!fly || !fly->flyGlideConfig) return void(screen.Label("The player has no presets."));
    int index = 0;
    for (const FlyDiveConfigPreset& preset : fly->flyGlideConfig->Presets) {
        const std::string label =
            Format("Preset {0}: Glide S: {1:0.##} {2} Dive S: {3:0.##} {4}", index++, preset.GlidingSpeed,
                   GetGravityString(preset.GlidingGravity), preset.DivingSpeed, GetGravityString(preset.DivingGravity));
        // Preset and label are captured as copies, so the button does not depend on the rider or
        // config they were read from.
        screen.Button(label, [preset, label] {
            // Writes the preset into the feature configuration first, then has the controller set
            // itself up again from it. The controller is looked up at press time, since the rider
            // may have changed since the screen was built; without one, only the configuration
            // changes.
            FeatureManager::Configuration().FlyGlideDiveConfig.Config().OverrideFromPreset(preset);
            if (const Ref<FlyController> controller = PlayersFlyController()) controller->SetupRemoteConfig();
            Log::Error("Applied {0}", label);
        });
    }
}

void CheatSections::Velocity(debugger::Screen& screen) {
    screen.OpenFoldout("Velocity %");
    screen.Label([] {
        return Format("JYD IncreasePercentageVelocity: {0} (effective: {1}, mult: {2:0.###})",
                      VelocityPercentageScale::GetConfigPercentage(), VelocityPercentageScale::GetEffectivePercentage(),
                      VelocityPercentageScale::GetMultiplier());
    });
    CheatInput::IntegerButton(screen, "Set session override %", "20", OverrideVelocity);
    screen.Button("Clear session override", [] { OverrideVelocity(std::nullopt); });
    // Ends the foldout explicitly, whereas the other sections leave theirs open.
    screen.CloseFoldout();
}

void CheatSections::PerformanceTests(debugger::Screen& screen) {
    screen.OpenFoldout("Performance Tests");
    screen.Label([] { return Format("Forced Bots Number: {0}", GameManager::Instance()->ForceBotCount); });
    CheatInput::IntegerButton(screen, "Set Bots Number", "32", [](int count) {
        // The flag goes with the number so that 0 can be a forced count too, distinct from no
        // forcing.
        GameManager::Instance()->IsBotCountForced = true;
        // Keeps the count between 0 and one less than the largest field. If that field were 32,
        // typing 32 would store 31, and -4 would store 0.
        GameManager::Instance()->ForceBotCount = Clamp(count, 0, GameManager::LargestField() - 1);
    });
    const auto batch = [](bool isOn) { Environment3DOptimizer::Instance()->ForceEnable(isOn); };
    // The box starts from the remote config setting as it is when the section is built.
    screen.CheckboxButton("Enable Runtime Batching", batch).SetValue(Environment3DOptimizer::IsRemoteConfigEnabled());
}

void CheatSections::Bots(debugger::Screen& screen) {
    screen.OpenFoldout("AI");
    const auto avoid = [](bool isOn) { CheatsMenu::AvoidBotsAccidentalJumps = isOn; };
    // The box starts unticked whenever the section is built, whatever was chosen before.
    screen.CheckboxButton("Avoid Bots Accidental Jumps", avoid).SetValue(false);
}

}  // namespace flumeway
