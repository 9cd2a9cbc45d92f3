/*
 * Serves level seeds for a cup and race from one of four lists, and picks among them by chance.
 * The first request fills all four pools from the data asset. Later requests read the same pools,
 * which are not changed afterwards, so the references handed out stay good.
 */
#include "game/race/track/CuratedLevelSeeds.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "game/race/track/LevelRandom.h"

#include <map>
#include <utility>

namespace flumeway {

using namespace engine;

struct CupSeeds {
    int CupNumber = 0, RaceNumber = 0;
    std::vector<int> Seeds;
    static const FieldTable& Fields();
};

class CuratedCupsSeedsData : public DataAsset {
    OBJECT_TYPE(CuratedCupsSeedsData, DataAsset)

public:
    std::vector<CupSeeds> CupsSeeds, CupsSeedsListA, CupsSeedsListB, CupsSeedsListV4;
};

FIELDS(CupSeeds, CupNumber, RaceNumber, Seeds)
FIELDS(CuratedCupsSeedsData, CupsSeeds, CupsSeedsListA, CupsSeedsListB, CupsSeedsListV4)

namespace {

class CupsSeedsPool {
public:
    void Read(const std::vector<CupSeeds>& list) {
        // Where a list has a cup and race twice, the later entry with seeds replaces the earlier;
        // an empty entry replaces nothing.
        for (const CupSeeds& cup : list)
            if (!cup.Seeds.empty()) seeds[Pack(cup.CupNumber, cup.RaceNumber)] = {cup.Seeds.begin(), cup.Seeds.end()};
    }
    const std::vector<uint32_t>& GetSeeds(int cupNumber, int raceNumber) const {
        static const std::vector<uint32_t> none;
        const auto found = seeds.find(Pack(cupNumber, raceNumber));
        return found == seeds.end() ? none : found->second;
    }

private:
    // Cup 2, race 3 becomes 203. Keys stay distinct while race numbers run from 0 to 99.
    static int Pack(int cupNumber, int raceNumber) { return raceNumber + 100 * cupNumber; }
    std::map<int, std::vector<uint32_t>> seeds;
};

struct Pools {
    CupsSeedsPool CupsSeeds, CupsSeedsListA, CupsSeedsListB, CupsSeedsListV4;
    bool isLoaded = false;
    uint32_t _cupPickCounter = 0;
};
Static<Pools> pools;

const CupsSeedsPool& GetArm(int arm) {
    // The flag goes up before the load, so an asset that is not there is looked for once and the
    // pools then stay empty.
    if (!std::exchange(pools->isLoaded, true)) {
        if (const Ref<CuratedCupsSeedsData> data = Assets::Get<CuratedCupsSeedsData>("track/seeds")) {
            pools->CupsSeeds.Read(data->CupsSeeds);
            pools->CupsSeedsListA.Read(data->CupsSeedsListA);
            pools->CupsSeedsListB.Read(data->CupsSeedsListB);
            pools->CupsSeedsListV4.Read(data->CupsSeedsListV4);
        }
    }
    switch (arm) {
        case CuratedLevelSeeds::SeedListAArm: return pools->CupsSeedsListA;
        case CuratedLevelSeeds::SeedListBArm: return pools->CupsSeedsListB;
        case CuratedLevelSeeds::SeedListV4Arm: return pools->CupsSeedsListV4;
        default: return pools->CupsSeeds;
    }
}

}  // namespace

const std::vector<uint32_t>& CuratedLevelSeeds::GetCupPool(int arm, int cupNumber, int raceNumber) {
    return GetArm(arm).GetSeeds(cupNumber, raceNumber);
}

uint32_t CuratedLevelSeeds::PickFromCup(int arm, int cupNumber, int raceNumber) {
    const std::vector<uint32_t>& seeds = GetCupPool(arm, cupNumber, raceNumber);
    if (seeds.empty()) return 0;
    const uint64_t count = ++pools->_cupPickCounter;
    // The shift binds before the xor, so the count lands in the upper 32 bits, and two picks
    // within one tick still mix different values. The remainder keeps the index below the size.
    return seeds[LevelRandom::Mix(uint64_t(Time::UtcTicks()) ^ count << 32) % seeds.size()];
}

}  // namespace flumeway
