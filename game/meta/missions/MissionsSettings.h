// One mission of the catalogue, as designers describe it.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/foundation/MissionsReportController.h"

namespace flumeway {

ENUM_NAMES(MissionsType, Race_Rank, Kill, Coins, Gems, Keys, Speed_Boost, Landing, Landing_Perfect, WinRace_NoJump,
           Jump, Gliding, Floating, Obstacles, Fountains, Revive, Shark_Boost, Discord, Profile, Claim_Gems,
           Claim_Coins, Double_Reward, Complete_Cup, Unlock_Powerup, Upgrade_Powerup, Use_Powerup, Collect_Cardpack,
           Collect_Cards, Upgrade_Card, WinRace_Character, WinRace_Glider, WinRace_Floatie, Collect_Characters,
           Collect_Floaties, Collect_Gliders, Upgrade_Characters, Upgrade_Floaties, Upgrade_Gliders,
           Upgrade_Characters_Level, Upgrade_Floaties_Level, Upgrade_Gliders_Level, Upgrade_Card_Level, Die,
           Race_Rank_First, Play_Days_Consecutive, Slingshot_Reach_Pool, Reach_League, Slingshot_Reach_Last_Pool)

enum class MissionsCategory { Gameplay = 0, Misc = 1, Cups = 2, Powerups = 3, Cards = 4 };
ENUM_NAMES(MissionsCategory, Gameplay, Misc, Cups, Powerups, Cards)

enum class MissionsDifficulty { Easy = 0, Medium = 1, Hard = 2 };  // also the slot, and one less than the medals
ENUM_NAMES(MissionsDifficulty, Easy, Medium, Hard)

enum class MissionsRepetition {  // what follows a claim
    Once = 0,
    Repeated_Incrimental = 1,  // the next goal of its list
    Repeated_Random = 2,       // another goal of its list
    Repeated_Generic = 3       // another card, power-up, cup or league
};
ENUM_NAMES(MissionsRepetition, Once, Repeated_Incrimental, Repeated_Random, Repeated_Generic)

struct MissionsSettings {
    std::string _missionId;      // saved games hold it; also the key of its text
    bool _isDepricated = false;  // never chosen again
    bool _useInSpecialMissions = false;
    bool _isFTUE = false;     // offered first
    bool _inOneRace = false;  // its progress does not outlast a race
    MissionsCategory _missionsCategory = MissionsCategory::Gameplay;
    MissionsDifficulty _missionsDifficulty = MissionsDifficulty::Easy;
    MissionsRepetition _missionsRepetition = MissionsRepetition::Once;
    MissionsType _missionsType = MissionsType::Race_Rank;
    engine::Ref<engine::Sprite> _icon;
    std::string _title;  // for designers; players read TitleLocalized
    std::vector<int> _goals;
    std::vector<int> _specialMissionGoals;

    const std::string& MissionId() const { return _missionId; }
    MissionsType Type() const { return _missionsType; }
    bool IsGeneric() const { return _missionsRepetition == MissionsRepetition::Repeated_Generic; }
    bool IsRepeated() const { return _missionsRepetition != MissionsRepetition::Once; }
    std::string TitleLocalized() const;  // with places for the goal; the id, where there is no text
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
