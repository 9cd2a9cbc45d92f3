/*
 * Chooses the catalog segments of a race's braided section and how far along the track it starts.
 * BraidProgression settles the kind of race first; BraidPlanner then takes a split, braids and a
 * merge, by weight or from configured lists, and fits their summed length between the earliest
 * allowed start and the end margin. The planner's draws come from a BraidRandom in a fixed order,
 * so an added or moved draw changes the later ones for the same seed.
 */
#include "game/race/braids/catalog/BraidPlanner.h"

#include "game/foundation/SeededChance.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/foundation/texts/PlainText.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr uint32_t MultiLanePlanSalt = 0x7C3E11, LinkSalt = 0x51A7E9, MultiLaneRollSalt = 0x3A11E5;
constexpr int MinLinks = 1, MaxLinks = 2;
constexpr float LinkLengthEstimate = 70;
constexpr float StartFloorTolerance = 0.001f;
constexpr float AuthoredFallbackFraction = 0.45f;  // where an insertion stands on a track that is generated after all
constexpr char IdSeparator = '|';
constexpr int Centre = BraidCatalog::CentreSlot;

}  // namespace

// A listed race is an intro, whatever the multi-lane settings say. Lists shorter than the table
// fall back entry by entry: with three races and two fractions, the third race gets
// MinStartFraction.
BraidRaceSpec BraidProgression::Resolve(const BraidedLanesRemoteConfig& config, int raceNumber, uint32_t seed,
                                        int installSalt) {
    if (!config.IsEnabled || raceNumber < config.FirstTimeAppearance) return {};
    if (const int i = TableIndex(config, raceNumber); i >= 0)
        return {BraidRaceType::Intro, i < int(config.RaceTableBraidIds.size()) ? config.RaceTableBraidIds[i] : "",
                i < int(config.RaceTableStartFractions.size()) ? config.RaceTableStartFractions[i]
                                                               : config.MinStartFraction};
    const bool isMulti = config.MultiLaneEnabled && raceNumber >= config.MultiLaneFromRace &&
                         RollsMultiLane(seed, installSalt, config.MultiLaneChance);
    return {isMulti ? BraidRaceType::Multi : BraidRaceType::Single};
}

int BraidProgression::TableIndex(const BraidedLanesRemoteConfig& config, int raceNumber) {
    const auto found = std::find(config.RaceTableRaces.begin(), config.RaceTableRaces.end(), raceNumber);
    return found == config.RaceTableRaces.end() ? -1 : int(found - config.RaceTableRaces.begin());
}

bool BraidProgression::HasConsistentRaceTable(const BraidedLanesRemoteConfig& config) {
    return config.RaceTableRaces.size() == config.RaceTableBraidIds.size() &&
           config.RaceTableRaces.size() == config.RaceTableStartFractions.size();
}

bool BraidProgression::RollsMultiLane(uint32_t seed, int installSalt, float chance) {
    return SeededChance::Roll(seed, installSalt, MultiLaneRollSalt, chance);
}

void BraidPlan::Add(Ref<BraidSegment> segment) {
    Segments.push_back(segment);
    SectionLength += segment->length;
}

uint32_t BraidRandom::SeedOf(uint32_t levelSeed, uint32_t salt) {
    // The last bit is set because a state of zero would stay zero in Next.
    return (levelSeed * 0x4473BBB1u + salt * 0xCBA11D5Fu + 0x685835CFu) | 1;
}

uint32_t BraidRandom::Next() {
    // Hands out the state from before the step; the constructor drops one draw, so a caller's
    // first number is not the seed itself.
    const uint32_t before = state;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return before;
}

// The views point into ids, whose text must outlive them. "a| b||c" gives a, b and c.
std::vector<std::string_view> BraidPlanner::SplitIds(std::string_view ids) {
    std::vector<std::string_view> list;
    for (size_t from = 0; from < ids.size();) {
        // Without the clamp, an id with no bar after it would give npos, and to + 1 would wrap to
        // 0 and start over.
        const size_t to = Min(ids.find(IdSeparator, from), ids.size());
        if (const std::string_view id = PlainText::Trim(ids.substr(from, to - from)); !id.empty()) list.push_back(id);
        from = to + 1;
    }
    return list;
}

BraidPlanner::Segment BraidPlanner::Pick(const std::vector<Segment>& segments, BraidRandom& random,
                                         const Wish& wish) const {
    const auto weightOf = [&](const Segment& segment) {
        const bool isCandidate = segment && segment->valid && segment->weight >= 1 && segment != wish.previous &&
                                 raceNumber >= segment->minRace && segment->length <= wish.maxLength &&
                                 (wish.allowsCrossings || !segment->hasCrossing) &&
                                 (wish.mainSlot < 0 || segment->ExitSlot(wish.mainSlot) == Centre);
        return isCandidate ? segment->weight : 0;
    };
    int total = 0;
    for (const Segment& segment : segments) total += weightOf(segment);
    if (total <= 0) return nullptr;
    // Weights 3, 0 and 2 sum to 5; a draw of 3 leaves 0, 0 and then -2, so the third segment is
    // taken. The draw is below the total, so the walk is sure to find a segment as long as both
    // passes see the same weights.
    int left = random.Range(0, total);
    return *std::find_if(segments.begin(), segments.end(),
                         [&](const Segment& segment) { return (left -= weightOf(segment)) < 0; });
}

// Gives the listed segments equal chances: weight, minRace, length and crossings play no part. An
// id listed twice gains nothing, as the loop runs over the segments.
BraidPlanner::Segment BraidPlanner::PickListed(const std::vector<Segment>& segments, std::string_view ids,
                                               BraidRandom& random) {
    const std::vector<std::string_view> names = SplitIds(ids);
    std::vector<Segment> listed;
    for (const Segment& segment : segments)
        if (segment && segment->valid && segment->ExitSlot(Centre) == Centre &&
            std::find(names.begin(), names.end(), segment->id) != names.end())
            listed.push_back(segment);
    return listed.empty() ? nullptr : listed[random.Range(0, int(listed.size()))];
}

// The centre lane, which is the track itself, must be in the centre again before the merge.
std::optional<BraidPlan> BraidPlanner::PlanSection(BraidRandom& random, Size size, Segment forcedBraid) const {
    // The merge is drawn before the braids so that its length can be held back from their budget.
    const Segment split = Pick(catalog.splits, random, {config.AllowCrossings}),
                  merge = Pick(catalog.merges, random, {config.AllowCrossings});
    if (!split || !merge) return std::nullopt;
    // Both ends are included: 2 to 4 becomes Range(2, 5). A maximum below the minimum is raised to
    // it.
    const int fewest = Max(1, size.minSegments), count = random.Range(fewest, Max(size.maxSegments, fewest) + 1);
    const bool isForced = forcedBraid && forcedBraid->valid && forcedBraid->kind == BraidKind::Braid;

    BraidPlan plan;
    plan.Add(split);
    int mainSlot = Centre;
    Segment previous;
    for (int k = 0; k < count; ++k) {
        // Of a budget of 300, a split of 40 and a merge of 30 leave 230 for the first braid. The
        // last round also asks for a braid that brings the main lane back to the centre.
        const Wish wish{config.AllowCrossings, previous, size.budget - merge->length - plan.SectionLength,
                        k == count - 1 ? mainSlot : -1};
        // A forced braid skips the checks of length, race number and crossings, and uses no draw.
        const Segment braid = k == 0 && isForced ? forcedBraid : Pick(catalog.braids, random, wish);
        if (!braid) break;
        plan.Add(previous = braid);
        mainSlot = braid->ExitSlot(mainSlot);
    }
    if (mainSlot != Centre) {
        // This braid has no limit of length, so the section can outgrow its budget; Place and
        // PlanMulti measure the whole of it against the track.
        const Segment back = Pick(catalog.braids, random, {config.AllowCrossings, previous, Infinity, mainSlot});
        if (!back) return std::nullopt;
        plan.Add(back);
    }
    if (!previous) return std::nullopt;
    plan.Add(merge);
    return plan;
}

float BraidPlanner::LatestStart(const BraidPlan& plan) const {
    return sceneLength - config.EndMarginLength - plan.SectionLength;
}

std::optional<BraidPlan> BraidPlanner::Place(std::optional<BraidPlan> plan, float startFraction) const {
    if (!plan || sceneLength <= 0) return std::nullopt;
    // A start that is too late moves back to the latest one, and a result below the floor is
    // refused. On a track of 1000, a fraction of 0.6 with a latest start of 500 becomes 500, which
    // a floor of 0.55 would reject.
    plan->StartDistance = Min(sceneLength * startFraction, LatestStart(*plan));
    return plan->StartDistance < config.MinStartFloor * sceneLength - StartFloorTolerance ? std::nullopt : plan;
}

std::optional<BraidPlan> BraidPlanner::Plan(Segment forcedBraid) const {
    BraidRandom random(BraidRandom::SeedOf(seed, PlanSalt));
    const std::optional<BraidPlan> plan = PlanSection(
        random, {config.MaxSectionFraction * sceneLength, config.MinSegments, config.MaxSegments}, forcedBraid);
    // The place is drawn after the segments. Min and Max accept the two fractions in either order.
    return Place(plan, Lerp(Min(config.MinStartFraction, config.MaxStartFraction),
                            Max(config.MinStartFraction, config.MaxStartFraction), random.Fraction()));
}

std::optional<BraidPlan> BraidPlanner::PlanIntroSegments(const BraidRaceSpec& spec) const {
    if (spec.Type != BraidRaceType::Intro) return std::nullopt;
    BraidRandom random(BraidRandom::SeedOf(seed, PlanSalt));
    const Segment split = PickListed(catalog.splits, config.IntroSplitIds, random);
    const Segment braid = spec.BraidIds.empty()
                              ? Pick(catalog.braids, random, {.allowsCrossings = false, .mainSlot = Centre})
                              : PickListed(catalog.braids, spec.BraidIds, random);
    const Segment merge = PickListed(catalog.merges, config.IntroMergeIds, random);
    if (!split || !braid || !merge) return std::nullopt;
    BraidPlan plan;
    for (const Segment& segment : {split, braid, merge}) plan.Add(segment);
    return plan;
}

std::optional<BraidPlan> BraidPlanner::PlanIntro(const BraidRaceSpec& spec) const {
    return Place(PlanIntroSegments(spec), spec.IsAuthoredInsertion() ? AuthoredFallbackFraction : spec.StartFraction);
}

// With the first split at 100, a section of 200 and two links at the estimated 70, the second
// section starts at 440.
std::optional<BraidMultiPlan> BraidPlanner::PlanMulti(float firstSplitDistance) const {
    BraidRandom random(BraidRandom::SeedOf(seed, MultiLanePlanSalt));
    BraidMultiPlan multi{.FirstSplitDistance = firstSplitDistance, .LinkSeed = BraidRandom::SeedOf(seed, LinkSalt)};
    float distance = firstSplitDistance;
    for (int i = 0; sceneLength > 0 && i < Max(1, config.MultiLaneMaxSections); ++i) {
        const int links = i == 0 ? 0 : random.Range(MinLinks, MaxLinks + 1);
        distance += float(links) * LinkLengthEstimate;
        const float room = sceneLength - config.EndMarginLength - distance;
        std::optional<BraidPlan> section =
            PlanSection(random, {room, config.MultiLaneMinSegments, config.MultiLaneMaxSegments}, nullptr);
        // The first section that does not fit ends the planning, and the earlier ones stay.
        if (!section || section->SectionLength > room) break;
        section->StartDistance = distance;
        distance += section->SectionLength;
        multi.Sections.push_back(std::move(*section));
        multi.LinksBeforeSections.push_back(links);
    }
    return multi.Sections.empty() ? std::nullopt : std::optional(std::move(multi));
}

}  // namespace flumeway
