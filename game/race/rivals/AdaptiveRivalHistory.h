// What the player's last races say about how strong a rival should be. The history is a text of one character for each
// race, the latest first: "1" for a win, "0" for a loss.
#pragma once

#include <string>
#include <string_view>

namespace flumeway {

class AdaptiveRivalHistory {
public:
    static constexpr int MaxRecentRaces = 10, MaxStreakChasers = 5;
    static constexpr std::string_view BandWeakRival = "weak_rival";  // of the first cups, whatever the history says
    static constexpr std::string_view BandWarmUp = "warmup";         // too few races yet
    static constexpr std::string_view BandCold = "cold", BandNormal = "normal", BandHot = "hot";

    static std::string Append(std::string_view history, bool won);
    static int ClampWindow(int window);  // races that are looked at
    static int ClampHotWins(int hotWins, int window);
    static int CountWins(std::string_view history, int window);
    static int CountWinStreak(std::string_view history);
    static std::string_view GetBand(std::string_view history, int window, int hotWins);
    static float GetPaceOffset(std::string_view band, float usual, float hot, float cold);

    // Rivals who come after a player who wins too often.
    static bool IsStreakChaserArmed(std::string_view history, int streakWins);
    static int GetStreakChaserCount(std::string_view history, int streakWins, int winsPerExtraChaser, int maxChasers);
};

}  // namespace flumeway
