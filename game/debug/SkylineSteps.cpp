#include "game/debug/SkylineSteps.h"

#include "engine/system/Script.h"
#include "game/meta/cups/skyline/SkylineCupAnalytics.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/race/flow/phases/RaceManager.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> ForceSkylineArm(Json step) {
    const auto force = EnumValue<SkylineCupForce>(step["skyline"].AsText());
    if (!force) throw std::runtime_error("there is no such arm");
    SkylineCupDebug::Force = *force;
    SkylineCupDebug::ForcedDetail = int(step["detail"].AsInteger(SkylineCupDebug::NoDetailOverride));
    co_return;
}

std::string DescribeSkylineRace() {
    Json record = Json::Object({{"seed", RaceManager::Instance()->CurrentLevelSeed}});
    SkylineCupAnalytics::AddRaceFinish(SkylineCupRuntime::Race(), 0, 0, record);
    return record.ToText();
}

}  // namespace

void SkylineSteps::Add() {
    Script::AddStep("skyline", ForceSkylineArm, "text detail:number");
    Script::AddState("skyline", DescribeSkylineRace);
}

}  // namespace flumeway
