/*
 * Decides whether a player's rank fulfils a goal written as a league name. The goal is normalized,
 * the first rank that matches it is found, and the player's rank must stand at that place in the
 * configured list or later. The order of Ranks therefore carries the meaning of higher and lower.
 */
#include "game/meta/missions/skins/LeagueMissionMatcher.h"

#include "game/foundation/texts/PlainText.h"
#include "game/meta/missions/leagues/LeaguesManager.h"

#include <charconv>

namespace flumeway {

using namespace engine;

std::string LeagueMissionMatcher::NormalizeLeagueGoal(std::string_view goal) {
    constexpr std::string_view Roman[] = {"I", "II", "III", "IV", "V"};
    constexpr size_t Highest = 3999;
    goal = PlainText::Trim(goal);
    // For "Gold 2" this is 5, the length of "Gold ". Where the goal is empty or all digits, npos +
    // 1 wraps round to 0.
    const size_t nameLength = goal.find_last_not_of("0123456789") + 1;
    size_t number = 0;
    // Without digits, or with a number too large for size_t, number stays 0 and the trimmed goal
    // is returned unchanged below.
    std::from_chars(goal.data() + nameLength, goal.data() + goal.size(), number);
    if (nameLength == 0 || number < 1 || number > Highest) return std::string(goal);
    const std::string_view name = PlainText::Trim(goal.substr(0, nameLength));
    // "Gold 4" becomes "Gold IV", while "Gold12" becomes "Gold 12".
    return number <= std::size(Roman) ? Format("{0} {1}", name, Roman[number - 1]) : Format("{0} {1}", name, number);
}

bool LeagueMissionMatcher::MatchesLeagueName(std::string_view rankName, std::string_view goal) {
    const std::string wanted = NormalizeLeagueGoal(goal);
    // The match must end at the name's end or at a space: "Gold" accepts "Gold II", but "Gold I"
    // does not. A rank name shorter than the goal fails the comparison first, so the index stays
    // in range.
    return PlainText::EqualsIgnoringCase(rankName.substr(0, wanted.size()), wanted) &&
           (rankName.size() == wanted.size() || rankName[wanted.size()] == ' ');
}

int LeagueMissionMatcher::FindGoalRankIndex(const std::vector<LeaguesRankData>& ranks, std::string_view goal) {
    const auto found = std::ranges::find_if(ranks, [=](const LeaguesRankData& rank) {
        return !PlainText::IsBlank(rank.RankName) && MatchesLeagueName(rank.RankName, goal);
    });
    return found == ranks.end() ? -1 : int(found - ranks.begin());
}

bool LeagueMissionMatcher::HasReachedLeague(std::string_view currentRankName, std::string_view goal) {
    if (PlainText::IsBlank(currentRankName) || PlainText::IsBlank(goal)) return false;
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    // Without a list there is no order to compare, so only a matching name counts and a higher
    // league does not.
    if (!leagues || leagues->Configuration().Ranks.empty()) return MatchesLeagueName(currentRankName, goal);
    const std::vector<LeaguesRankData>& ranks = leagues->Configuration().Ranks;
    const int wanted = FindGoalRankIndex(ranks, goal);
    // The player's rank is looked up by its full name, as a mere prefix could find a lower rank of
    // the same league. If either rank is not in the list, the answer is false.
    const auto current = std::ranges::find_if(ranks, [=](const LeaguesRankData& rank) {
        return PlainText::EqualsIgnoringCase(rank.RankName, currentRankName);
    });
    return wanted >= 0 && current != ranks.end() && current - ranks.begin() >= wanted;
}

}  // namespace flumeway
