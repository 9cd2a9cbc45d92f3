/*
 * Checks authored braid sections and turns their ids into plans. Sections form a flat list in
 * which a nested one names its parent by index, so order and nesting are worked out from indices
 * throughout. Validate runs BuildPlan, the lane checks and NestedProblem on each section, then
 * spreads invalidity from parents to what is nested in them. The ordering functions return indices
 * into that list, which RemoveWithNested renumbers, so indices obtained before a removal must not
 * be used after it.
 */
#include "game/race/braids/custom/CustomBraidSections.h"

#include "engine/core/Format.h"
#include "game/foundation/texts/PlainText.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace flumeway {

using namespace engine;

namespace {

using Sections = CustomBraidSections::Sections;

// The sort is stable: sections after the same element keep their order in the list.
std::vector<int> InRidingOrder(const Sections& sections,
                               const std::function<bool(const BraidSectionPlacement&)>& wanted) {
    std::vector<int> indices;
    for (int i = 0; i < int(sections.size()); ++i)
        if (wanted(sections[i])) indices.push_back(i);
    std::ranges::stable_sort(indices, {}, [&](int i) { return sections[i].AfterElementIndex; });
    return indices;
}

// Adds what is nested in those of the set, however deep, and gives what it added.
std::vector<int> AddNested(const Sections& sections, std::set<int>& set) {
    std::vector<int> added;
    // Passes repeat until one adds nothing, since a child may stand before its parent in the list.
    // With 0 nested in 1, 1 in 2 and the set {2}, the first pass adds 1, the second adds 0 and the
    // third ends it. Parents therefore come before their children in the result, and sections
    // nested in a loop still end, as each is added once.
    for (size_t before = 0; std::exchange(before, set.size()) != set.size();)
        for (int i = 0; i < int(sections.size()); ++i)
            if (sections[i].IsNested() && set.contains(sections[i].ParentSection) && set.insert(i).second)
                added.push_back(i);
    return added;
}

}  // namespace

// Segments are added in riding order: split, braids, merge. A section with lane elements gets only
// split and merge, and its BraidIds are not read.
std::optional<BraidPlan> CustomBraidSections::BuildPlan(Ref<BraidCatalog> catalog,
                                                        const BraidSectionPlacement& placement, std::string& error) {
    BraidPlan plan;
    const auto fail = [&](std::string message) {
        error = std::move(message);
        return std::nullopt;
    };
    // A segment that is found but not valid is refused just like an unknown id.
    const auto add = [&](const std::vector<Ref<BraidSegment>>& segments, std::string_view id) {
        const Ref<BraidSegment> segment = BraidCatalog::Find(segments, PlainText::Trim(id));
        if (segment && segment->valid) plan.Add(segment);
        return segment && segment->valid;
    };
    error.clear();
    if (!catalog) return fail("No BraidCatalog");
    if (!add(catalog->splits, placement.SplitId))
        return fail(Format("Unknown or invalid split Id '{0}'", placement.SplitId));
    if (!placement.HasLaneElements()) {
        if (placement.BraidIds.empty())
            return fail("A section needs at least one braid between its split and its merge, or custom LaneElements");
        // Follows the centre lane through the braids, each telling on which slot it leaves. If one
        // braid moves it to the left, a later one must bring it back before the merge.
        int slot = BraidCatalog::CentreSlot;
        for (size_t k = 0; k < placement.BraidIds.size(); ++k) {
            if (!add(catalog->braids, placement.BraidIds[k]))
                return fail(Format("Unknown or invalid braid Id '{0}' (braid {1})", placement.BraidIds[k], k + 1));
            slot = plan.Segments.back()->ExitSlot(slot);
        }
        if (slot != BraidCatalog::CentreSlot)
            return fail(
                Format("The centre lane ends on the {0} slot after the last braid: add or swap a braid that brings it "
                       "back to the centre",
                       CustomBraidLanes::LaneName(slot)));
    }
    if (!add(catalog->merges, placement.MergeId))
        return fail(Format("Unknown or invalid merge Id '{0}'", placement.MergeId));
    return plan;
}

// Collects every section's problems instead of stopping at the first. Messages count sections from
// 1, while the invalid set holds indices from 0.
CustomBraidSections::Findings CustomBraidSections::Validate(Ref<BraidCatalog> catalog, const Sections& sections,
                                                            int elementCount,
                                                            const CustomBraidLanes::KnownElementTest& isKnown) {
    Findings findings;
    const auto report = [&](int index, const std::string& problem) {
        if (problem.empty()) return;
        findings.messages.push_back(Format("Section {0}: {1}", index + 1, problem));
        findings.invalid.insert(index);
    };
    std::map<std::tuple<int, int, int>, int> sectionAt;  // by parent, its lane and the element before
    std::map<int, int> hostSlotOf;
    for (int i = 0; i < int(sections.size()); ++i) {
        const BraidSectionPlacement& section = sections[i];
        std::string error;
        const std::optional<BraidPlan> plan = BuildPlan(catalog, section, error);
        report(i, error);
        if (section.HasLaneElements()) {
            for (const std::string& problem : CustomBraidLanes::Validate(section, isKnown, plan ? &*plan : nullptr))
                report(i, problem);
            // Lane elements are numbered from 1000, so the track's own numbers must stay below:
            // 998 elements pass, 999 do not.
            if (elementCount + 1 >= CustomBraidLanes::LaneAnchorBase)
                report(i, Format("custom lanes need a level under {0} elements", CustomBraidLanes::LaneAnchorBase - 1));
        }

        if (!section.IsNested()) {
            // The last element is excluded, so with 10 elements a section may start after 0 to 8.
            if (section.AfterElementIndex < 0 || section.AfterElementIndex > elementCount - 2)
                report(i, Format("after element {0} is outside 0-{1}", section.AfterElementIndex, elementCount - 2));
        } else if (const std::string problem = NestedProblem(sections, i); !problem.empty()) {
            // ParentSlot is used in the next branch only once NestedProblem has found the parent
            // and the lane valid.
            report(i, problem);
        } else if (const int host = hostSlotOf.try_emplace(section.ParentSection, section.ParentSlot()).first->second;
                   host != section.ParentSlot()) {
            // The first valid nested section of a parent fixes the lane; only later ones that
            // differ are reported.
            report(i, Format("section {0} already has a nested section in its {1} lane; every section nested in one "
                             "section must split the same lane",
                             section.ParentSection + 1, CustomBraidLanes::LaneName(host)));
        }

        // A nested section with an error does not claim a place. One on the track itself does,
        // even if it is invalid, so another at the same place is still reported.
        if (section.IsNested() && findings.invalid.contains(i)) continue;
        const std::tuple start{section.IsNested() ? section.ParentSection : -1, Max(section.ParentLane, 0),
                               section.AfterElementIndex};
        // try_emplace keeps the first section at a place and returns it, so a second or third one
        // there finds the same holder, and all of them end up invalid.
        if (const int holder = sectionAt.try_emplace(start, i).first->second; holder != i) {
            report(i, Format("another section already starts after element {0}{1} (both are left out)",
                             section.AfterElementIndex, section.IsNested() ? " of the same lane" : ""));
            findings.invalid.insert(holder);
        }
    }
    // Runs after the loop, because a parent may be found invalid later than its children. The
    // indices come from a separate list, so report can insert into the set meanwhile.
    for (const int i : AddNested(sections, findings.invalid))
        report(i, Format("not built because its parent section {0} has an error", sections[i].ParentSection + 1));
    return findings;
}

// The order of the checks matters, as each one makes the next lookups possible: the lane's range
// before ParentSlot, the parent's index before sections[parent], the element's range before ids is
// read.
std::string CustomBraidSections::NestedProblem(const Sections& sections, int index) {
    const BraidSectionPlacement& section = sections[index];
    const int count = int(sections.size()), parent = section.ParentSection;
    if (section.ParentLane < 1 || section.ParentLane > CustomBraidLanes::LaneCount)
        return Format("ParentLane {0} is not 1 (left), 2 (centre) or 3 (right)", section.ParentLane);
    if (parent < 0 || parent >= count || parent == index)
        return Format("ParentSection {0} is not another section of this level", parent + 1);
    if (!section.HasLaneElements()) return "a nested section needs custom LaneElements";
    if (sections[parent].LaneElements.size() != CustomBraidLanes::LaneCount)
        return Format("its parent section {0} has no custom lanes to split", parent + 1);
    for (int ancestor = parent, steps = 0; sections[ancestor].IsNested(); ++steps) {
        // The step limit catches loops that do not pass through this section: if it hangs on two
        // others nested in each other, the walk never comes back to index.
        if (ancestor == index || steps > count) return "its parent sections loop back to it";
        const int next = sections[ancestor].ParentSection;
        if (next < 0 || next >= count) return Format("its parent section {0} is not on a valid lane", ancestor + 1);
        ancestor = next;
    }

    const std::vector<std::string>& ids = sections[parent].LaneElements[section.ParentSlot()].Elements;
    const char* const lane = CustomBraidLanes::LaneName(section.ParentSlot());
    // Must come before the range message, where ids.size() - 1 would wrap around for an empty
    // lane.
    if (ids.empty())
        return Format("the {0} lane of section {1} is empty: add an element to split after", lane, parent + 1);
    if (section.AfterElementIndex < 0 || section.AfterElementIndex >= int(ids.size()))
        return Format("after lane element {0} is outside 0-{1} of the {2} lane of section {3}",
                      section.AfterElementIndex, ids.size() - 1, lane, parent + 1);
    if (ids[section.AfterElementIndex] == CustomBraidLanes::JumpStartId)
        return "a nested section cannot start right after a jump start (its landing must follow it)";
    return {};
}

std::vector<int> CustomBraidSections::InTrackOrder(const Sections& sections) {
    return InRidingOrder(sections, [](const BraidSectionPlacement& one) { return !one.IsNested(); });
}

std::vector<int> CustomBraidSections::NestedIn(const Sections& sections, int parent) {
    return InRidingOrder(
        sections, [&](const BraidSectionPlacement& one) { return one.IsNested() && one.ParentSection == parent; });
}

// Looking at the first nested section is enough, since Validate accepts only one split lane per
// parent. Gives -1 if nothing is nested there.
int CustomBraidSections::HostSlot(const Sections& sections, int parent) {
    const std::vector<int> nested = NestedIn(sections, parent);
    return nested.empty() ? -1 : sections[nested.front()].ParentSlot();
}

// An index outside the list changes nothing.
void CustomBraidSections::RemoveWithNested(Sections& sections, int index) {
    const int count = int(sections.size());
    if (index < 0 || index >= count) return;
    std::set<int> removed{index};
    AddNested(sections, removed);
    Sections kept;
    for (int i = 0; i < count; ++i) {
        if (removed.contains(i)) continue;
        int& parent = kept.emplace_back(std::move(sections[i])).ParentSection;
        // A parent moves down by the number of removed sections before it. If 1 goes together with
        // 3 nested in it, a section whose parent was 2 now names 1. The parent itself cannot be
        // among the removed, or this section would have gone too.
        if (kept.back().IsNested() && parent < count)
            parent -= int(std::distance(removed.begin(), removed.lower_bound(parent)));
    }
    sections = std::move(kept);
}

}  // namespace flumeway
