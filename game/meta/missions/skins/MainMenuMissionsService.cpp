/*
 * Keeps the main menu's missions, with progress, reward and seen state saved in player
 * preferences. The list is built at first use, which also carries over older saves. A report goes
 * to each step; one that reaches its goal is marked as rewarded and queues a card pack, which
 * ConsumeOne later takes from the saved count. What the player has seen is stored apart from
 * progress, so a finished step can wait for its reveal.
 */
#include "game/meta/missions/skins/MainMenuMissionsService.h"

#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/skins/SkinMissionsService.h"

namespace flumeway {

using namespace engine;

namespace {

using MenuSteps = std::vector<MainMenuMissionsService::Step>;

// An empty optional means not built yet; an empty list inside it means built without usable rows.
Static<std::optional<MenuSteps>> menuSteps;

PlayerPrefsInt PendingMenuPacks() { return {"MainMenuMissions_PendingCardPacks"}; }

// Saved games from before these missions: eight cards were earned by won races there.
void MigrateLegacyMission60Progress(const MenuSteps& steps) {
    const PlayerPrefsBool isMigrated("MainMenuMissions_Mission60Migrated");
    if (isMigrated.Value()) return;
    const std::vector<std::string> LegacyMission60CardIds{"character_3",  "character_13", "character_5",
                                                          "character_29", "character_4",  "character_30",
                                                          "character_20", "character_26"};
    // Paired with the card ids by position: character_3 stood at 3 wins, character_26 at 50. Both
    // lists must keep the same length and order.
    constexpr int LegacyMission60Goals[] = {3, 6, 9, 12, 15, 18, 30, 50};
    std::map<int, int> winsByGoal;
    int wins = 0;
    for (size_t i = 0; i < LegacyMission60CardIds.size(); ++i) {
        const int saved = PlayerPrefsInt(SkinMissionProgress::ProgressKey(LegacyMission60CardIds[i])).Value();
        winsByGoal[LegacyMission60Goals[i]] = saved;
        // Each card saved its own count of wins, so the largest is taken as the player's total.
        wins = Max(wins, saved);
    }
    // Card rewards still pending for these cards are exchanged for as many packs.
    MainMenuMissionRewards::QueueCardPacks(
        int(SkinMissionsRewardService::ConsumePendingRewardsForCardIds(LegacyMission60CardIds).size()));
    for (const auto& step : steps) {
        if (!MissionsGenericParams::IsWinRacesMission(step->MissionId())) continue;
        // A step counts as already rewarded only if the old card with the same goal was full. A
        // goal missing from the table reads as 0 and so is not rewarded.
        step->Migrate(wins, winsByGoal[step->Goal()] >= step->Goal());
        // Needs the values that Migrate has just written. With 12 wins, a step with goal 10 has no
        // old card, so it is stored as 10 of 10, unrewarded, and gets its pack here.
        step->GrantMigratedReward();
    }
    isMigrated.SetValue(true);
}

// Null while there is no catalogue.
const MenuSteps* EnsureMenuSteps() {
    if (*menuSteps) return &**menuSteps;
    const Ref<MissionsConfiguration> configuration = MissionsManager::Configuration();
    // Nothing is stored in this case, so the next call tries again.
    if (!configuration) return nullptr;
    // The list is in place before the migration runs, so a call that comes back here meanwhile
    // finds it and does not build a second one.
    MenuSteps& steps = menuSteps->emplace();
    for (const MainMenuMission& row : SkinMissionsService::Config().GetMainMenuMissions()) {
        // A goal must be positive: Share divides by it and the clamps use it as their upper limit.
        if (PlainText::IsBlank(row.missionId) || row.missionGoal <= 0) continue;
        // The step keeps a reference to these settings, so the configuration must outlive the
        // list.
        if (const MissionsSettings* const settings = configuration->GetSpecialMissionSettingsById(row.missionId))
            steps.push_back(std::make_shared<MainMenuMissionProgress>(*settings, row.missionId, row.missionGoal));
        else Log::Warning("Main-menu mission references unknown mission '{0}'.", row.missionId);
    }
    MigrateLegacyMission60Progress(steps);
    return &steps;
}

// Gives the first match in catalogue order, which makes that order the order of the missions in
// the menu. Null means either no match or no catalogue.
template <class Test>
MainMenuMissionsService::Step FindMenuStep(Test passes) {
    if (const MenuSteps* const steps = EnsureMenuSteps())
        for (const auto& step : *steps)
            if (passes(*step)) return step;
    return nullptr;
}

}  // namespace

// The keys hold both the id and the goal, so one mission can appear with several goals, each saved
// separately. Changing a goal in the catalogue starts that step from new keys.
MainMenuMissionProgress::MainMenuMissionProgress(const MissionsSettings& settings, std::string_view missionId, int goal)
    : _settings(settings),
      goal(goal),
      _progress(Format("MainMenuMission_{0}_{1}_Progress", missionId, goal)),
      _rewarded(Format("MainMenuMission_{0}_{1}_Rewarded", missionId, goal)),
      _seenProgress(Format("MainMenuMission_{0}_{1}_SeenProgress", missionId, goal)) {}

float MainMenuMissionProgress::Share(int progress) const { return Clamp01(float(progress) / float(goal)); }
int MainMenuMissionProgress::SeenProgress() const { return Clamp(_seenProgress.Value(), 0, goal); }
std::string MainMenuMissionProgress::GetDescription() const { return Format(_settings.TitleLocalized(), goal); }

// An explicit amount is added as it is, before the test for a win. Only a Race_Rank report without
// one has to count as a win for this mission.
bool MainMenuMissionProgress::TryReport(const MissionsReport& report) {
    if (report.type != _settings.Type() || IsComplete()) return false;
    if (report.amount) return AddProgress(*report.amount);
    if (report.type == MissionsType::Race_Rank && !report.CountsAsWin(MissionId())) return false;
    return AddProgress(report.GetAmount());
}

bool MainMenuMissionProgress::AddProgress(int amount) {
    if (amount < 1) return false;
    const int before = Progress();
    // The sum is made in 64 bits so that a huge amount cannot overflow. At 48 of 50, adding 5
    // stores 50.
    _progress.SetValue(int(std::clamp<int64_t>(int64_t(before) + amount, 0, goal)));
    RewardIfReached();
    return Progress() != before;
}

void MainMenuMissionProgress::RewardIfReached() {
    // IsComplete reads the rewarded flag, which is set before the pack is queued, so a second call
    // pays nothing.
    if (IsComplete() || Progress() < goal) return;
    _rewarded.SetValue(true);
    MainMenuMissionRewards::QueueCardPacks(1);
}

void MainMenuMissionProgress::Migrate(int progress, bool rewarded) {
    _progress.SetValue(Clamp(progress, 0, goal));
    _rewarded.SetValue(rewarded);
    // Keeps the menu from revealing a step that was paid long ago. Steps paid by
    // GrantMigratedReward are not marked, so their reveal still comes.
    if (rewarded) MarkCompletionSeen();
}

void MainMenuMissionsService::ReportMission(const MissionsReport& report) {
    const MenuSteps* const steps = SkinMissionsService::IsSkinMissionsActive() ? EnsureMenuSteps() : nullptr;
    if (!steps) return;
    bool hasChanged = false;
    // The |= does not cut the evaluation short, so later steps get the report even after an
    // earlier one has changed.
    for (const Step& step : *steps) hasChanged |= step->TryReport(report);
    if (hasChanged) ProgressChanged.Raise();
}

MainMenuMissionsService::Step MainMenuMissionsService::GetMissionAwaitingCompletionReveal() {
    return FindMenuStep([](const MainMenuMissionProgress& step) { return step.NeedsCompletionReveal(); });
}

MainMenuMissionsService::Step MainMenuMissionsService::GetNextMission() {
    return FindMenuStep([](const MainMenuMissionProgress& step) { return !step.IsComplete(); });
}

void MainMenuMissionRewards::QueueCardPacks(int count) {
    if (count <= 0 || !SkinMissionsService::IsSkinMissionsActive()) return;
    // Adds to the checked count rather than the raw one, so a damaged value is replaced here.
    PendingMenuPacks().SetValue(PendingCount() + count);
    SkinMissionsRewardService::AnnounceToMainMenu();
}

// The menu opens them one after another, so a damaged count must not keep the player there for ever.
int MainMenuMissionRewards::PendingCount() {
    constexpr int MoreThanCanBeEarned = 100;
    const int count = PendingMenuPacks().Value();
    // 99 is kept, but 100 or more reads as 0, not as 100; a negative count also reads as 0.
    return count < MoreThanCanBeEarned ? Max(count, 0) : 0;
}

bool MainMenuMissionRewards::ConsumeOne() {
    if (PendingCount() == 0) return false;
    PendingMenuPacks().SetValue(PendingCount() - 1);
    // The lowered count is flushed before the caller learns that it may hand over a pack.
    PlayerPrefsFlush::FlushNow();
    return true;
}

}  // namespace flumeway
