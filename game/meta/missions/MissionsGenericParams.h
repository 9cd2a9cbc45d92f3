// What missions ask of the rest of the game: which card, cup or league a new one names, and whether one can be done at
// all. A manager that is missing gives an empty name.
#pragma once

#include "game/meta/missions/MissionsSettings.h"

namespace flumeway {

enum class CardType;

struct MissionsGenericParams {
    static constexpr std::string_view WinRacesMissionId = "mission_60";
    static constexpr std::string_view SlingshotReachPoolMissionId = "mission_61";
    static constexpr std::string_view ReachLeagueMissionId = "mission_62";
    static constexpr std::string_view SlingshotReachLastPoolMissionId = "mission_63";
    static constexpr std::string_view SilverDeerCharacterId = "character_40";

    // `value` is the mission's goal.
    static std::string GetGenericParam(MissionsType type, int value);
    static bool IsMissionSolvable(const MissionsSettings& settings, int value, bool isGenericParam);
    static bool IsMissionSolvable(MissionsType type, int value, bool isGenericParam);

    static bool IsMissionAvailable(std::string_view missionId);  // the mode that it needs is on
    static bool IsDisabledWithoutSlingshot(std::string_view missionId);
    static bool IsWinRacesMission(std::string_view missionId);
    static bool IsSlingshotModeEnabled();
    static bool IsSlingshotEndgameEnabled();

    static std::optional<CardType> TryGetCollectNewCardsType(MissionsType type);
    static int GetRemainingUnlockableCards(MissionsType type);  // 0 for missions that ask for no new cards
    static std::string GetCurrentLeagueName();
};

}  // namespace flumeway
