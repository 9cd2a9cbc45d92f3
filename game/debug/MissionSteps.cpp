/*
 * Gives scripts steps that gain XP and finish missions, and a state that prints how missions, the
 * event and the league stand. Add registers them; the steps then change the managers' live data,
 * and DescribeMissions reads the same managers afresh whenever the state is asked for. Both steps
 * end by waiting a frame, so the next step starts no earlier than the frame after the change.
 */
#include "game/debug/MissionSteps.h"

#include "engine/system/Script.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/MissionsRewardManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/skins/SkinMissionProgress.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> GainXp(Json step) {
    CurrencyManager::Instance()->AddBalance(CurrencyType::XP, int(step["xp"].AsInteger()), TransactionPlacement::cheat);
    co_await NextFrame();
}

// Works on the event's slots or the ordinary ones. An empty slot and a claimed mission are both
// refused before anything changes.
Task<> CompleteMission(Json step) {
    const int slot = int(step["mission"].AsInteger());
    const Mission mission = step["event"].AsBoolean() ? SpecialMissionsManager::Instance()->MissionAt(slot)
                                                      : MissionsManager::Instance()->MissionAt(slot);
    if (!mission || mission->IsClaimed()) throw std::runtime_error("that slot holds no mission");
    // Adding the whole goal is enough whatever the progress so far: a mission at 3 of 10 gets 10
    // more.
    mission->AddProgress(mission->GetGoal());
    co_await NextFrame();
}

// Empty slots are left out, so an entry's place in the array need not be its slot number; use the
// id to tell missions apart.
Json DescribeSlots(const IMissionsSlotHost& host) {
    Json slots = Json::Array();
    // Claimed is tested before complete, so a finished mission whose reward was taken reads as
    // "claimed".
    for (const Mission& mission : host.ActiveMissions())
        if (mission)
            slots.Add(Json::Object({{"id", mission->Id()},
                                    {"type", EnumName(mission->Settings.Type())},
                                    {"progress", mission->GetProgress()},
                                    {"goal", mission->GetGoal()},
                                    {"state", mission->IsClaimed()    ? "claimed"
                                              : mission->IsComplete() ? "complete"
                                                                      : "active"}}));
    return slots;
}

// Being unlocked is not enough: the card's skin mission must also be full, so a skin got some
// other way with its mission at 0.5 does not count. The check for a skin mission comes first,
// before its progress is read.
int SkinsWonByMissions() {
    return int(std::ranges::count_if(CardManager::Instance()->ItemCards(), [](const Ref<CardData>& card) {
        return card->HasSkinMission() && card->IsUnlocked() && card->GetSkinMissionProgress()->GetFillAmount() == 1;
    }));
}

Json DescribeMissions() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Instance();
    const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
    return Json::Object({{"slots", DescribeSlots(*MissionsManager::Instance())},
                         {"medals", MissionsRewardManager::Instance()->RewardProgress()},
                         {"eventSlots", DescribeSlots(*event)},
                         {"eventClaims", SpecialMissionsRewardManager::Instance()->CompletedMissions()},
                         {"eventWon", event->HasFinishedSessionEvent()},
                         {"skins", SkinsWonByMissions()},
                         {"league", leagues->CurrentRank()->RankName},
                         {"pendingSteps", int(leagues->CompletedSteps().size())}});
}

}  // namespace

void MissionSteps::Add() {
    Script::AddStep("xp", GainXp, "number");
    Script::AddStep("mission", CompleteMission, "number event:boolean");
    Script::AddState("missions", [] { return DescribeMissions().ToText(); });
}

}  // namespace flumeway
