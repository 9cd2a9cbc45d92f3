// Lays sections of ready-made segments ahead of the track's end, a tube in each step of the generator. A planned
// section waits for a tube that a split may follow and for free room ahead; once begun, it is laid to its end.
#pragma once

#include "game/race/braids/LaneWorks.h"
#include "game/race/braids/catalog/BraidPlanner.h"

namespace flumeway {

// How far a race with several sections has come, and the plain tubes between them.
class BraidMultiLaneStepper {
public:
    using Template = engine::Ref<engine::SceneObject>;
    static constexpr int MaxExtraLinks = 3;

    BraidMultiLaneStepper(BraidMultiPlan plan, std::vector<Template> linkTemplates)
        : plan(std::move(plan)), linkTemplates(std::move(linkTemplates)), random(this->plan.LinkSeed) {}

    const std::vector<BraidPlan>& Sections() const { return plan.Sections; }
    const BraidPlan& Section() const { return plan.Sections[section]; }
    bool LinksDue(float spawnedLength) const;
    bool TryExtraLink() { return _extraLinks++ < MaxExtraLinks; }  // while no split may follow
    Template NextLink();
    bool NextSection();  // whether there is one

private:
    BraidMultiPlan plan;
    std::vector<Template> linkTemplates;
    BraidRandom random;
    size_t section = 0;
    int _linksPlaced = 0;
    int _extraLinks = 0;
};

class CatalogBraids {
public:
    explicit CatalogBraids(LaneWorks& works) : works(works) {}

    bool PlanBraidSection();  // whether the race may have braids, be there room or not
    void Prewarm() const;
    void PrewarmBraidPlan(const BraidPlan& plan) const;
    bool TryStepBraid();                       // whether it placed a tube
    void PlaceSection(const BraidPlan& plan);  // at once, after the track's last tube
    int AuthoredTubeCount() const;
    void FinishBraidTrack();
    void Reset() { race = {}; }

private:
    enum class BraidState { None, Pending, Placing, Done };

    bool BraidsAllowedThisRace(BraidRaceSpec& spec);
    void PlanAllowedBraids(const BraidRaceSpec& spec);
    bool TryPlanMultiLane();
    BraidPlanner Planner() const;

    bool TryStepMultiLane();
    void TryBeginSingleSection();
    bool IsPastLatestBraidStart() const;
    bool MaySplitHere() const;
    bool IsBraidCorridorClear() const;
    void GiveUp();
    void StartBraidSection();
    void PlaceNextBraidPiece();

    LaneWorks& works;
    struct Race {
        BraidState state = BraidState::None;
        BraidPlan plan;  // of the section that waits or is being laid
        std::optional<BraidMultiLaneStepper> multi;
        bool isAuthoredInsertion = false;
        int mainPieceCount = 0;
        float uncountedLength = 0;  // of an insertion: the recorded track must still come to its end

        size_t segmentCursor = 0;
        int chainCursor = 0;
        std::array<int, 3> chainSlots{};
        std::array<LaneWorks::Colour, 3> chainMaterials;
    } race;
};

}  // namespace flumeway
