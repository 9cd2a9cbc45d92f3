#include "engine/core/Time.h"
#include "game/debug/CheatsManager.h"
#include "game/debug/CheatsMenu.h"
#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/debug/cheats/CheatInput.h"
#include "game/debug/cheats/CheatSections.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/meta/cards/CardSettings.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/seasons/SeasonManager.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/presentation/quality/QualityController.h"

namespace flumeway {

using namespace engine;

namespace {

// The buttons mean the slots, whatever mission stands in them by then; an empty one does nothing.
template <class Manager>
void AddMissionRows(debugger::Screen& screen, std::string_view titlePattern) {
    for (int slot = 0; slot < int(Manager::Instance()->ActiveMissions().size()); ++slot) {
        const auto button = [&](const char* label, void (*action)(MissionsData&)) {
            screen.Button(label, [slot, action] {
                if (const Mission mission = Manager::Instance()->MissionAt(slot)) action(*mission);
            });
        };
        screen.Label(Format(titlePattern, slot + 1));
        button("+ Progress", [](MissionsData& mission) { mission.AddProgress(1); });
        button("Complete", [](MissionsData& mission) { mission.AddProgress(mission.GetGoal()); });
        button("Reset", [](MissionsData& mission) { mission.ResetProgress(true); });
    }
}

std::string DescribeClocks() {
    const std::string real =
        RealDateTime::IsSynced()
            ? Format("Real Time: {0}", DateTimeUtility::DateTimeToStringFormat(RealDateTime::LocalNow()))
        : RealDateTime::Instance()->GoogleTimeUrl.empty() ? "Real Time: nobody is asked"
                                                          : "Time sync in progress...";
    return Format("Local Time: {0}\n{1}", DateTimeUtility::DateTimeToStringFormat(DateTime::Now()), real);
}

void SetTimeOffset(const std::string& text) {
    constexpr float Farthest = 1e6f;  // further on, dates leave the calendar
    std::vector<float> parts;
    for (const std::string& word : CheatInput::Words(text.empty() ? "0 0 0" : text)) {
        const std::optional<float> part = CheatInput::Number<float>(word);
        if (!part || std::abs(*part) > Farthest) return;
        parts.push_back(*part);
    }
    if (parts.size() == 3) CheatsManager::SetRealTimeOffset(parts[0], parts[1], parts[2]);
}

void AddHidingSwitch(debugger::Screen& screen, std::string label, Static<bool>& isHidden) {
    const auto hide = [&isHidden](bool value) {
        isHidden = value;
        RaceGameplayUiDebugVisibility::Refresh();
    };
    screen.CheckboxButton(std::move(label), hide).SetValue(*isHidden);
}

}  // namespace

void CheatSections::ProgressionMap(debugger::Screen& screen) {
    screen.OpenFoldout("Progression Map");
    screen.Label([] { return Format("Race Stars: {0}", ProgressionMapProgress::Stars()); });
    CheatInput::IntegerButton(screen, "Add Race Stars", "15", CheatsManager::AddRaceStars, 15);
}

void CheatSections::Currencies(debugger::Screen& screen) {
    const auto button = [&](const char* label, CurrencyType type, void (*add)(int)) {
        const int balance = CurrencyManager::Instance()->GetBalance(type);
        CheatInput::IntegerButton(screen, label, std::to_string(balance), add, 100);
    };
    screen.OpenFoldout("Currency");
    button("Add Coins", CurrencyType::Coins, CheatsManager::AddCoins);
    button("Add Gems", CurrencyType::Gems, CheatsManager::AddGems);
    button("Add XP", CurrencyType::XP, CheatsManager::AddXP);
    button("Add Slingshot", CurrencyType::SlingshotTicket, CheatsManager::AddSlingshotTickets);
    screen.Button("Reset Shop Daily Deals", CheatsManager::ResetShopDailyDeals);
}

void CheatSections::Cards(debugger::Screen& screen) {
    screen.OpenFoldout("Cards");
    screen.ButtonWithInput("Drop Card Pack", "0", [](const std::string& text) {
        if (const auto rarity = text.empty() ? CardRarity::Common : CheatInput::Enum<CardRarity>(text))
            CheatsManager::DropCardPack(*rarity);
    });
    screen.ButtonWithInput("Add Card Count", "Boy 10", [](const std::string& text) {
        const std::vector<std::string> words = CheatInput::Words(text);
        if (const auto count = words.size() == 2 ? CheatInput::Number<int>(words[1]) : std::nullopt)
            CheatsManager::AddCardCount(words[0], *count);
    });
    screen.Button("Unlock All", CheatsManager::UnlockAllCards);
    screen.Button("Unlock All Common", CheatsManager::UnlockAllCommonCard);
    screen.Button("Unlock All Rare", CheatsManager::UnlockAllRareCard);
    screen.Button("Unlock All Epic", CheatsManager::UnlockAllEpicCard);
}

void CheatSections::ChestRoom(debugger::Screen& screen) {
    screen.OpenFoldout("Chest Room");
    screen.Button("Collect Three Keys", CheatsManager::CollectThreeKeys);
    screen.Button("Show Chest Room", CheatsManager::ShowChestRoom);
}

void CheatSections::Missions(debugger::Screen& screen) {
    screen.OpenFoldout("Missions");
    AddMissionRows<MissionsManager>(screen, "Mission {0}");
}

void CheatSections::SpecialMissions(debugger::Screen& screen) {
    using Rewards = SpecialMissionsRewardManager;
    screen.OpenFoldout("Special Missions");
    screen.Button("Force event end", [] { SpecialMissionsManager::Instance()->CheatForceEventTimeExpired(); });
    screen.Button("Set 30s remaining", [] { SpecialMissionsManager::Instance()->CheatSetRemainingTimeSeconds(30); });
    if (SpecialMissionsManager::Instance()->ActiveMissions().empty())
        return void(screen.Label("Special Missions not active."));
    screen.Label([] {
        const Rewards& rewards = *Rewards::Instance();
        return Format("Milestone: {0}/{1} | Final: {2}/{3}", rewards.RewardProgress(), rewards.GetTotalAmount(),
                      rewards.CompletedMissions(), Rewards::MissionsRequired());
    });
    AddMissionRows<SpecialMissionsManager>(screen, "Special Mission {0}");
    screen.Button("+ Milestone progress", [] { Rewards::Instance()->AddProgress(1); });
    screen.Button("+ Completed (final reward)", [] { Rewards::Instance()->AddCompletedMission(); });
}

void CheatSections::Seasons(debugger::Screen& screen) {
    screen.OpenFoldout("Seasons");
    screen.Label("Current season", [] {
        return Format("{0} (base: {1})", SeasonManager::currentSeasonId(), SeasonManager::baseSeasonId());
    });
    screen.Button("Cycle force season", SeasonManager::CheatCycleForceSeason);
    screen.Button("Clear force season", [] { SeasonManager::CheatForceSeason(""); });
}

void CheatSections::Clock(debugger::Screen& screen) {
    screen.OpenFoldout("Time");
    screen.Label(DescribeClocks);
    screen.ButtonWithInput("Set Time Offset", "0 0 0", SetTimeOffset);
}

void CheatSections::Language(debugger::Screen& screen) {
    constexpr std::pair<const char*, const char*> Languages[] = {{"Force English", "EN"},
                                                                 {"Force French", "FR"},
                                                                 {"Force Spanish", "ES"},
                                                                 {"Force Spanish (LATAM)", "ES-MX"},
                                                                 {"Force Japanese", "JA"},
                                                                 {"Force Russian", "RU"},
                                                                 {"Force Korean", "KO"},
                                                                 {"Force German", "DE"},
                                                                 {"Force Portuguese", "PT"},
                                                                 {"Force PT Brazilian", "PT-BR"},
                                                                 {"Force Simplified Chinese", "ZH-CN"},
                                                                 {"Force Traditional Chinese", "ZH-TW"},
                                                                 {"Force Turkish", "TR"},
                                                                 {"Force Italian", "IT"},
                                                                 {"Force Dutch", "NL"},
                                                                 {"Force Ukranian", "UK"}};
    screen.OpenFoldout("Language");
    for (const auto& language : Languages)
        screen.Button(language.first, [code = language.second] {
            CheatsManager::SetLanguage(code);
            Debugger::TryClose();
        });
    screen.CloseFoldout();
}

void CheatSections::Other(debugger::Screen& screen) {
    using Trace = GraphicsStateWarmup;
    screen.OpenFoldout("Other");
    AddHidingSwitch(screen, "Hide normal race gameplay UI", CheatsMenu::HideNormalRaceGameplayUi);
    AddHidingSwitch(screen, "Hide revive UI on death (timer still runs)", CheatsMenu::HideNormalRaceDeathUi);
    screen.Label([] { return Format("Target Frame Rate: {0}", Time::TargetFrameRate()); });
    const auto setFrameRate = [](int frames) { QualityController::Instance()->SetTargetFrameRate(Max(frames, 0)); };
    CheatInput::IntegerButton(screen, "Set Target Frame Rate", "60", setFrameRate, 60);
    screen.Label([] { return Format("Quality Level: {0}", QualityController::QualityLevelName()); });
    screen.Button("Increase Quality Level", [] { QualityController::Instance()->IncreaseQualityLevel(); });
    screen.Button("Decrease Quality Level", [] { QualityController::Instance()->DecreaseQualityLevel(); });
    screen.Label([] {
        return Format("Graphics State Trace: {0}, from launch: {1}", Trace::IsTracing() ? "recording" : "off",
                      Trace::TraceFromLaunch());
    });
    screen.Button("Start Graphics State Trace", [] { Trace::StartTrace(); });
    screen.Button("Stop Graphics State Trace", Trace::StopTrace);
    screen.Button("Toggle Trace From Launch", [] { Trace::SetTraceFromLaunch(!Trace::TraceFromLaunch()); });
    screen.Label([] { return Format("Last trace: {0}", Trace::LastTracePath()); });
    screen.Button("Reset Leagues", [] { LeaguesManager::Instance()->ResetProgress(); });
}

}  // namespace flumeway
