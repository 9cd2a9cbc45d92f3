// Whether a race gets braids from the catalog, of which segments, and where. All of it follows from the level's seed
// and the race's number; the order of the draws is part of that.
#pragma once

#include "game/race/braids/BraidCatalog.h"
#include "game/race/braids/BraidRaceType.h"

#include <optional>

namespace flumeway {

struct BraidedLanesRemoteConfig;

struct BraidRaceSpec {
    BraidRaceType Type = BraidRaceType::None;
    std::string BraidIds;     // of an intro: one of these, divided by bars; empty: any
    float StartFraction = 0;  // of an intro

    // It comes after a fixed tube of a recorded track, and not at a share of the track's length.
    bool IsAuthoredInsertion() const { return Type == BraidRaceType::Intro && StartFraction < 0; }
};

struct BraidProgression {
    static BraidRaceSpec Resolve(const BraidedLanesRemoteConfig& config, int raceNumber, uint32_t seed,
                                 int installSalt);
    static int TableIndex(const BraidedLanesRemoteConfig& config, int raceNumber);  // -1 where it is not listed
    static bool HasConsistentRaceTable(const BraidedLanesRemoteConfig& config);
    static bool RollsMultiLane(uint32_t seed, int installSalt, float chance);
};

struct BraidPlan {
    std::vector<engine::Ref<BraidSegment>> Segments;  // the split first, the merge last
    float StartDistance = 0;
    float SectionLength = 0;

    void Add(engine::Ref<BraidSegment> segment);
};

struct BraidMultiPlan {
    std::vector<BraidPlan> Sections;
    std::vector<int> LinksBeforeSections;  // plain tubes
    float FirstSplitDistance = 0;
    uint32_t LinkSeed = 1;
};

class BraidRandom {
public:
    static uint32_t SeedOf(uint32_t levelSeed, uint32_t salt);
    explicit BraidRandom(uint32_t seed) : state(seed) { Next(); }

    uint32_t Next();
    int Range(int from, int to) { return from + int(uint64_t(Next()) * uint32_t(to - from) >> 32); }  // without `to`
    float Fraction() { return float(Next() >> 9) / float(1 << 23); }

private:
    uint32_t state;
};

// Each plan is none where the catalog or the track has no room for it.
class BraidPlanner {
public:
    using Segment = engine::Ref<BraidSegment>;
    static constexpr uint32_t PlanSalt = 0xB2A1D5;

    const BraidCatalog& catalog;
    const BraidedLanesRemoteConfig& config;
    uint32_t seed = 0;
    int raceNumber = 0;
    float sceneLength = 0;

    std::optional<BraidPlan> Plan(Segment forcedBraid = nullptr) const;
    std::optional<BraidPlan> PlanIntro(const BraidRaceSpec& spec) const;
    std::optional<BraidPlan> PlanIntroSegments(const BraidRaceSpec& spec) const;  // without a place
    std::optional<BraidMultiPlan> PlanMulti(float firstSplitDistance) const;
    std::optional<BraidPlan> Place(std::optional<BraidPlan> plan, float startFraction) const;
    float LatestStart(const BraidPlan& plan) const;

    static std::vector<std::string_view> SplitIds(std::string_view ids);  // at the bars, trimmed

private:
    struct Wish {
        bool allowsCrossings = true;
        Segment previous;  // not this again
        float maxLength = engine::Infinity;
        int mainSlot = -1;  // a lane that must end in the centre; -1: none
    };
    struct Size {
        float budget = 0;
        int minSegments = 0;
        int maxSegments = 0;
    };
    std::optional<BraidPlan> PlanSection(BraidRandom& random, Size size, Segment forcedBraid) const;
    Segment Pick(const std::vector<Segment>& segments, BraidRandom& random, const Wish& wish) const;
    static Segment PickListed(const std::vector<Segment>& segments, std::string_view ids, BraidRandom& random);
};

}  // namespace flumeway
