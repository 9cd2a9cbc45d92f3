/*
 * Changes a list of generated placements in two ways: by single edits, and by a set of removed
 * keys with pieces to put in. Both find a generated piece through KeyOf, so its text form is the
 * link between stored data and the generator's output. An edit holds sizes at scale 1, which
 * EditOf divides out and ToPlacement multiplies back in. Both Apply functions leave their input
 * alone and return a new list, with added pieces after the generated ones.
 */
#include "game/meta/cups/skyline/authoring/SkylineLayoutEdits.h"

#include "engine/core/Format.h"

#include <set>

namespace flumeway {

using namespace engine;

FIELDS(SkylinePlacementEdit, _key, _kind, _kitId, _role, _detail, _position, _yaw, _scale, _unitFootprint, _unitHeight,
       _verticalScale)
FIELDS(SkylineRaceEdits, _raceInCup, _edits)
FIELDS(SkylineLayoutEditsData, _races)
FIELDS(SkylineRaceClashes, _raceInCup, _pieces, _removedKeys)
FIELDS(SkylineClashData, _races)

namespace {

SkylinePlacementEdit EditOf(SkylineEditKind kind, std::string key, const SkylinePlacement& from) {
    // A height of 80 at scale 2 is kept as 40, so an edit whose scale is then set to 3 gives 120.
    // A scale of zero or less divides by 1 instead.
    const float unit = from._scale > 0 ? from._scale : 1;
    return {._key = std::move(key),
            ._kind = kind,
            ._kitId = from._kitId,
            ._role = from._role,
            ._detail = from._detail,
            ._position = from._position,
            ._yaw = from._yaw,
            ._scale = from._scale,
            ._unitFootprint = from._footprint / unit,
            ._unitHeight = from._height / unit,
            ._verticalScale = from.VerticalScale()};
}

}  // namespace

// The key names the generated piece as it stood before the move, while the placement says where it
// goes. A key made from the new place would find nothing in Apply.
SkylinePlacementEdit SkylinePlacementEdit::Move(std::string key, const SkylinePlacement& placement) {
    return EditOf(SkylineEditKind::Move, std::move(key), placement);
}
SkylinePlacementEdit SkylinePlacementEdit::Remove(std::string key, const SkylinePlacement& placement) {
    return EditOf(SkylineEditKind::Remove, std::move(key), placement);
}
SkylinePlacementEdit SkylinePlacementEdit::Add(std::string key, const SkylinePlacement& placement) {
    return EditOf(SkylineEditKind::Add, std::move(key), placement);
}

SkylinePlacement SkylinePlacementEdit::ToPlacement() const {
    return {._kitId = _kitId,
            ._role = _role,
            ._position = _position,
            ._yaw = _yaw,
            ._scale = _scale,
            ._detail = _detail,
            ._footprint = _unitFootprint * _scale,
            ._height = _unitHeight * _scale,
            ._manual = true,
            ._verticalScale = _verticalScale > 0 ? _verticalScale : 1};
}

std::vector<SkylinePlacementEdit> SkylineLayoutEditsData::For(int raceInCup) const {
    const auto race = std::ranges::find(_races, raceInCup, &SkylineRaceEdits::_raceInCup);
    return race == _races.end() ? std::vector<SkylinePlacementEdit>() : race->_edits;
}

std::string SkylineLayoutEdits::KeyOf(const SkylinePlacement& placement) {
    const Vector3 at = placement._position;
    // Yaw and scale are not in the key, so turning a piece keeps it. Two pieces of one kit whose
    // places round to the same centimetre share a key. Changing this format cuts stored edits and
    // removed keys off from their pieces.
    return Format("{0}@{1:F2},{2:F2},{3:F2}", placement._kitId, at.x, at.y, at.z);
}

std::vector<SkylinePlacement> SkylineLayoutEdits::Apply(std::span<const SkylinePlacement> generated,
                                                        std::span<const SkylinePlacementEdit> edits,
                                                        std::vector<std::string>& unmatched,
                                                        std::vector<std::string>* keys) {
    std::map<std::string, const SkylinePlacementEdit*> waiting;
    // Of several edits with one key the last wins. The map points into the edits, which must
    // outlive it.
    for (const SkylinePlacementEdit& edit : edits)
        if (edit._kind != SkylineEditKind::Add) waiting[edit._key] = &edit;
    std::vector<SkylinePlacement> result;
    const auto put = [&](SkylinePlacement placement, const std::string& key) {
        result.push_back(std::move(placement));
        if (keys) keys->push_back(key);
    };
    for (const SkylinePlacement& placement : generated) {
        const std::string key = KeyOf(placement);
        // Taking the edit out of the map uses it up: a second generated piece with the same key
        // passes unchanged. What is left in the map afterwards has matched nothing. A removed
        // piece is simply not put back.
        const auto edit = waiting.extract(key);
        if (!edit) put(placement, key);
        else if (edit.mapped()->_kind == SkylineEditKind::Move) put(edit.mapped()->ToPlacement(), key);
    }
    for (const SkylinePlacementEdit& edit : edits) {
        // Erasing as it reports keeps a key that several edits share from being listed twice.
        if (edit._kind == SkylineEditKind::Add) put(edit.ToPlacement(), edit._key);
        else if (waiting.erase(edit._key)) unmatched.push_back(edit._key);
    }
    return result;
}

const SkylineRaceClashes& SkylineClashData::For(int raceInCup) const {
    const auto race = std::ranges::find(_races, raceInCup, &SkylineRaceClashes::_raceInCup);
    // The reference leads into _races or to the shared None, so it lasts only while _races is
    // unchanged.
    return race == _races.end() ? None : *race;
}

std::vector<SkylinePlacement> SkylineClashData::Apply(std::span<const SkylinePlacement> generated,
                                                      const SkylineRaceClashes& clashes) {
    const std::set<std::string> removed(clashes._removedKeys.begin(), clashes._removedKeys.end());
    std::vector<SkylinePlacement> result;
    result.reserve(generated.size() + clashes._pieces.size());
    // Unlike an edit, a removed key takes out all pieces that share it, and one that matches
    // nothing goes unreported. With no removed keys, the building of key texts is skipped.
    for (const SkylinePlacement& placement : generated)
        if (removed.empty() || !removed.contains(SkylineLayoutEdits::KeyOf(placement))) result.push_back(placement);
    result.insert(result.end(), clashes._pieces.begin(), clashes._pieces.end());
    return result;
}

}  // namespace flumeway
