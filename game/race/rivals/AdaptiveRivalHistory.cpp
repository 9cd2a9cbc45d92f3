#include "game/race/rivals/AdaptiveRivalHistory.h"

#include "engine/core/Maths.h"

#include <algorithm>

namespace flumeway {

using engine::Clamp, engine::Max, engine::Min;

std::string AdaptiveRivalHistory::Append(std::string_view history, bool won) {
    return (won ? "1" : "0") + std::string(history.substr(0, MaxRecentRaces - 1));
}

int AdaptiveRivalHistory::ClampWindow(int window) { return Clamp(window, 1, MaxRecentRaces); }
int AdaptiveRivalHistory::ClampHotWins(int hotWins, int window) { return Clamp(hotWins, 1, ClampWindow(window)); }

int AdaptiveRivalHistory::CountWins(std::string_view history, int window) {
    return int(std::ranges::count(history.substr(0, size_t(ClampWindow(window))), '1'));
}

int AdaptiveRivalHistory::CountWinStreak(std::string_view history) {
    return int(std::min(history.find_first_not_of('1'), history.size()));
}

std::string_view AdaptiveRivalHistory::GetBand(std::string_view history, int window, int hotWins) {
    if (int(history.size()) < ClampWindow(window)) return BandWarmUp;
    const int wins = CountWins(history, window);
    return wins == 0 ? BandCold : wins < ClampHotWins(hotWins, window) ? BandNormal : BandHot;
}

float AdaptiveRivalHistory::GetPaceOffset(std::string_view band, float usual, float hot, float cold) {
    return band == BandHot ? hot : band == BandCold ? cold : usual;
}

bool AdaptiveRivalHistory::IsStreakChaserArmed(std::string_view history, int streakWins) {
    return CountWinStreak(history) >= Max(1, streakWins);
}

int AdaptiveRivalHistory::GetStreakChaserCount(std::string_view history, int streakWins, int winsPerExtraChaser,
                                               int maxChasers) {
    if (!IsStreakChaserArmed(history, streakWins)) return 0;
    if (winsPerExtraChaser < 1) return 1;
    const int extra = (CountWinStreak(history) - Max(1, streakWins)) / winsPerExtraChaser;
    return Min(Clamp(maxChasers, 1, MaxStreakChasers), extra + 1);
}

}  // namespace flumeway
