// The one entry through which the game tells the missions that something countable happened.
#pragma once

#include "game/foundation/CurrencyType.h"

namespace flumeway {

class CardData;

enum class MissionsType {  // in the order of their numbers, from 0
    Race_Rank,
    Kill,
    Coins,
    Gems,
    Keys,
    Speed_Boost,
    Landing,
    Landing_Perfect,
    WinRace_NoJump,
    Jump,
    Gliding,
    Floating,
    Obstacles,
    Fountains,
    Revive,
    Shark_Boost,
    Discord,
    Profile,
    Claim_Gems,
    Claim_Coins,
    Double_Reward,
    Complete_Cup,
    Unlock_Powerup,
    Upgrade_Powerup,
    Use_Powerup,
    Collect_Cardpack,
    Collect_Cards,
    Upgrade_Card,
    WinRace_Character,
    WinRace_Glider,
    WinRace_Floatie,
    Collect_Characters,
    Collect_Floaties,
    Collect_Gliders,
    Upgrade_Characters,
    Upgrade_Floaties,
    Upgrade_Gliders,
    Upgrade_Characters_Level,
    Upgrade_Floaties_Level,
    Upgrade_Gliders_Level,
    Upgrade_Card_Level,
    Die,
    Race_Rank_First,
    Play_Days_Consecutive,
    Slingshot_Reach_Pool,
    Reach_League,
    Slingshot_Reach_Last_Pool
};

enum class MissionsReportParamType {
    Rank = 0,  // from 0
    Amount = 1,
    Cup_Name = 2,
    Card_Type = 3,
    Card_level = 4,
    Character_Name = 5,
    Floaty_Name = 6,
    Glider_Name = 7,
    PowerUp_Name = 8,
    League_Name = 9,
};

struct MissionsReportController {
    using Parameters = std::map<MissionsReportParamType, std::string>;  // numbers are written in decimal

    // Each reaches, inside the call: every day's missions, the event's, those of skins, and those of the main menu.
    static void ReportMission(MissionsType type);
    static void ReportMission(MissionsType type, const Parameters& parameters);
    static void ReportMission(MissionsType type, MissionsReportParamType paramType, std::string valueParam);
    static void ReportMission(MissionsType type, int amountParam);  // seconds or days
    static void ReportCardMission(MissionsType type, const engine::Ref<CardData>& card);
    static void ReportCurrencyMission(CurrencyType currencyType, const Parameters& parameters);
};

}  // namespace flumeway
