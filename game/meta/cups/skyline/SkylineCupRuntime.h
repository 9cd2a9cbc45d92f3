// The skyline experiment as the rest of the game meets it: the first cup of a new player runs on three pinned seeds,
// and in the arm City between the towers of a city.
#pragma once

#include "game/meta/cups/skyline/SkylineRaceState.h"

namespace flumeway {

class CupData;
class SkylineFrameSampler;
struct RaceSettings;

struct SkylineCupRuntime {
    static constexpr const char* CupOneWorldId = "01_beach";
    static constexpr const char* SkylineCupName = "Skyline Cup";
    static constexpr int CupOne = 1;

    static SkylineCupArm Arm();
    static SkylineRaceState& Race();

    // While a level's seed is resolved. The settings may be null.
    static void ResetRace() { Race().Reset(); }
    static bool TryPinSeed(const RaceSettings* settings, uint32_t& seed);
    static bool HasCupOneRaceSeeds(const RaceSettings* settings);

    // What the player sees of a cup.
    static bool ShowsSkylineCard(const CupData& cup);
    static std::string CupName(const CupData& cup, std::string liveName);
    static std::string CupWorldId(const CupData& cup);
    static std::string RouletteWorldId(std::string worldId);

    // Both do nothing for a race that is not reported.
    static void AddRaceStartContext(engine::Json& abContext);
    static void AddRaceFinishContext(engine::Json& abContext);
    static SkylineFrameSampler& GetSampler();
};

}  // namespace flumeway
