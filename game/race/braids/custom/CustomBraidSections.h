// The braid sections of an authored level as data: their plans, their order, what is nested in what, and what is wrong
// with them. Sections are told by their place in the level's list; messages count them from 1.
#pragma once

#include "game/race/braids/custom/CustomBraidLanes.h"

#include <set>

namespace flumeway {

struct CustomBraidSections {
    using Sections = std::vector<BraidSectionPlacement>;

    static std::optional<BraidPlan> BuildPlan(engine::Ref<BraidCatalog> catalog, const BraidSectionPlacement& placement,
                                              std::string& error);

    struct Findings {
        std::vector<std::string> messages;
        std::set<int> invalid;  // to be left out
    };
    static Findings Validate(engine::Ref<BraidCatalog> catalog, const Sections& sections, int elementCount,
                             const CustomBraidLanes::KnownElementTest& isKnown);
    static std::string NestedProblem(const Sections& sections, int index);  // empty: none

    // Both in riding order.
    static std::vector<int> InTrackOrder(const Sections& sections);  // those that are not nested
    static std::vector<int> NestedIn(const Sections& sections, int parent);
    static int HostSlot(const Sections& sections, int parent);  // the lane that they split; -1 without any

    static void RemoveWithNested(Sections& sections, int index);  // for editing; parents keep their children
};

}  // namespace flumeway
