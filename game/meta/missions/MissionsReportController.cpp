#include "game/foundation/MissionsReportController.h"

#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/MissionsReport.h"
#include "game/meta/missions/skins/LeagueMissionMatcher.h"
#include "game/meta/missions/skins/MainMenuMissionsService.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

namespace {

bool ShouldReportRegularMissions() { return MissionsManager::Registered() && MissionsManager::IsEnabled(); }

bool ShouldReportSpecialMissions() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
    return event && event->IsEventActive();
}

bool ValideGenericParam(const MissionsData& mission, const MissionsReport& report) {
    if (!mission.Settings.IsGeneric()) return true;
    const std::string wanted = mission.GetGenericParam();
    return std::ranges::any_of(*report.values,
                               [&](const auto& value) { return PlainText::EqualsIgnoringCase(value.second, wanted); });
}

void Advance(MissionsData& mission, const MissionsReport& report) {
    if (report.amount) {
        if (report.type == MissionsType::Play_Days_Consecutive) mission.SetProgress(*report.amount);
        else if (!mission.Settings.IsGeneric()) mission.AddProgress(*report.amount);
    } else if (report.type == MissionsType::Reach_League) {
        const std::string* const league = report.Find(MissionsReportParamType::League_Name);
        const std::string wanted = mission.Settings.IsGeneric() ? mission.GetGenericParam() : "";
        if (league && (wanted.empty() || LeagueMissionMatcher::HasReachedLeague(*league, wanted)))
            mission.AddProgress(mission.GetGoal());
    } else if (!report.values || (report.IsWinRace() && ValideGenericParam(mission, report))) {
        mission.AddProgress(report.GetAmount());
    }
}

// Whether the slots listen is asked last: most reports concern none of their missions.
void CheckActiveMissions(const MissionSlots& slots, const MissionsReport& report, bool (*areListening)()) {
    for (size_t i = 0; i < slots.size(); ++i) {  // who hears of a completion may empty them
        if (!slots[i] || slots[i]->Settings.Type() != report.type || !areListening()) continue;
        const bool isInRace = !GameManager::IsMainMenuActive() && LevelManager::IsNormalMode();
        if (slots[i]->Settings._inOneRace && !isInRace) continue;
        if (const Mission mission = slots[i]; mission->IsActive()) Advance(*mission, report);
    }
}

void DispatchReport(const MissionsReport& report) {
    if (const Ref<MissionsManager> regular = MissionsManager::Registered())
        CheckActiveMissions(regular->ActiveMissions(), report, ShouldReportRegularMissions);
    if (const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered())
        CheckActiveMissions(event->ActiveMissions(), report, ShouldReportSpecialMissions);
    if (!SkinMissionsService::IsSkinMissionsActive()) return;
    SkinMissionsService::ReportMission(report);
    MainMenuMissionsService::ReportMission(report);
}

void ExpandCardReport(MissionsType type, const CardData& card, void (*send)(const MissionsReport&)) {
    using enum MissionsType;
    using Parameters = MissionsReportController::Parameters;
    constexpr MissionsType Collected[] = {Collect_Characters, Collect_Floaties, Collect_Gliders};
    constexpr MissionsType Upgraded[] = {Upgrade_Characters, Upgrade_Floaties, Upgrade_Gliders};
    constexpr MissionsType UpgradedTo[] = {Upgrade_Characters_Level, Upgrade_Floaties_Level, Upgrade_Gliders_Level};
    const Parameters::value_type kind{MissionsReportParamType::Card_Type, EnumName(card.Type())};
    const Parameters::value_type level{MissionsReportParamType::Card_level, std::to_string(card.Level.Value())};
    const auto sendWith = [=](MissionsType derived, const Parameters& values) { send({derived, &values}); };
    const size_t item = size_t(card.Type());
    if (type == Collect_Cards) {
        sendWith(Collect_Cards, {kind});
        if (item < std::size(Collected)) send({Collected[item]});
    } else if (type == Upgrade_Card) {
        sendWith(Upgrade_Card, {kind});
        sendWith(Upgrade_Card_Level, {kind, level});
        if (item >= std::size(Upgraded)) return;
        send({Upgraded[item]});
        sendWith(UpgradedTo[item], {level});
    }
}

}  // namespace

void MissionsReportController::ReportMission(MissionsType type) { DispatchReport({type}); }
void MissionsReportController::ReportMission(MissionsType type, const Parameters& parameters) {
    DispatchReport({type, &parameters});
}
void MissionsReportController::ReportMission(MissionsType type, int amountParam) {
    DispatchReport({.type = type, .amount = amountParam});
}
void MissionsReportController::ReportMission(MissionsType type, MissionsReportParamType paramType,
                                             std::string valueParam) {
    ReportMission(type, Parameters{{paramType, std::move(valueParam)}});
}

void MissionsReportController::ReportCurrencyMission(CurrencyType currencyType, const Parameters& parameters) {
    if (currencyType == CurrencyType::Coins) ReportMission(MissionsType::Coins, parameters);
    else if (currencyType == CurrencyType::Gems) ReportMission(MissionsType::Gems, parameters);
}

void MissionsReportController::ReportCardMission(MissionsType type, const Ref<CardData>& card) {
    if (!card) return;
    if (ShouldReportRegularMissions() || ShouldReportSpecialMissions()) ExpandCardReport(type, *card, DispatchReport);
    else if (SkinMissionsService::IsSkinMissionsActive())
        ExpandCardReport(type, *card, SkinMissionsService::ReportMission);
}

}  // namespace flumeway
