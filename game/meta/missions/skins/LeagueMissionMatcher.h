// Goals that name a league: "Gold" is reached with the first rank of that name, "Gold 2" with "Gold II".
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace flumeway {

struct LeaguesRankData;

struct LeagueMissionMatcher {
    static bool HasReachedLeague(std::string_view currentRankName,
                                 std::string_view goal);            // that rank, or a higher one
    static std::string NormalizeLeagueGoal(std::string_view goal);  // a last number from 1 to 5 becomes a Roman one
    static bool MatchesLeagueName(std::string_view rankName, std::string_view goal);
    static int FindGoalRankIndex(const std::vector<LeaguesRankData>& ranks, std::string_view goal);  // -1: none
};

}  // namespace flumeway
