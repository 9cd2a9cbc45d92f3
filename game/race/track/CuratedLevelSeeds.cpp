#include "game/race/track/CuratedLevelSeeds.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "game/race/track/LevelRandom.h"

#include <map>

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

using Pool = std::map<int, std::vector<uint32_t>>;
int Pack(int cupNumber, int raceNumber) { return raceNumber + 100 * cupNumber; }

Pool MakePool(const std::vector<CupSeeds>& list) {
    Pool pool;
    for (const CupSeeds& cup : list)
        if (!cup.Seeds.empty()) pool[Pack(cup.CupNumber, cup.RaceNumber)] = {cup.Seeds.begin(), cup.Seeds.end()};
    return pool;
}

struct Pools {
    Pool common, listA, listB, listV4;
    bool isLoaded = false;
    uint32_t picks = 0;
};
Static<Pools> pools;

const Pool& PoolOfArm(int arm) {
    if (!pools->isLoaded) {
        pools->isLoaded = true;
        if (const Ref<CuratedCupsSeedsData> data = Assets::Get<CuratedCupsSeedsData>("track/seeds")) {
            pools->common = MakePool(data->CupsSeeds);
            pools->listA = MakePool(data->CupsSeedsListA);
            pools->listB = MakePool(data->CupsSeedsListB);
            pools->listV4 = MakePool(data->CupsSeedsListV4);
        }
    }
    switch (arm) {
    case CuratedLevelSeeds::SeedListAArm: return pools->listA;
    case CuratedLevelSeeds::SeedListBArm: return pools->listB;
    case CuratedLevelSeeds::SeedListV4Arm: return pools->listV4;
    default: return pools->common;
    }
}

}  // namespace

const std::vector<uint32_t>& CuratedLevelSeeds::GetCupPool(int arm, int cupNumber, int raceNumber) {
    static const std::vector<uint32_t> none;
    const Pool& pool = PoolOfArm(arm);
    const auto found = pool.find(Pack(cupNumber, raceNumber));
    return found == pool.end() ? none : found->second;
}

uint32_t CuratedLevelSeeds::PickFromCup(int arm, int cupNumber, int raceNumber) {
    const std::vector<uint32_t>& seeds = GetCupPool(arm, cupNumber, raceNumber);
    if (seeds.empty()) return 0;
    const uint64_t count = ++pools->picks;
    return seeds[LevelRandom::Mix(uint64_t(Time::UtcTicks()) ^ count << 32) % seeds.size()];
}

}  // namespace flumeway
