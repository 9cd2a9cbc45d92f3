/*
 * Turns distances along a chain of tubes into places on the slide and stands copies of pickup and
 * coin prefabs there, each a child of the tube it lies on. Rows, spreads and grid patterns come
 * down to a track offset and a lateral, which TryGetCollectablePlacementData makes into a position
 * and a rotation; SpawnCollectable then makes the copy. Pickups on bounce pads and free ones in
 * patterns take their place from the pad or the tube instead. Percentages are measured on the
 * level's own track, so its tubes must be in LevelManager first. The state kept here is the list
 * of pads in use and a flag raised while a copy is made.
 */
#include "game/race/track/CollectableSpawnManager.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/space/Spline.h"
#include "game/foundation/ListUtils.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/AirBoosters.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CustomLevelRuntimeOptimizer.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/SpawnedCollectablePattern.h"
#include "game/race/track/TubeSceneController.h"
#include "game/sdk/TolvexBrume.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CollectableSpawnManager, _config)
FIELDS(CoinSpawnManager, coinPrefab)

namespace {

// The least gap, in track offset, between neighbours that SpawnCollectablesBetweenPercentages
// scatters.
constexpr float LeastSpacing = 20;
// Raised only by SpawnCollectable, and only for the time of the copy. It is shared by the whole
// program, so code that runs while the prefab is copied can ask for it without being handed
// anything.
Static<bool> suppressesDistanceLodRegistration;

// Gives a reference to the caller's list or to the level's own, not a copy, so it is meant for use
// within the call.
const TubeList& ChainOr(const TubeList* tubes) { return tubes ? *tubes : LevelManager::Instance()->Tubes(); }

// Aside and along, from the start of a pattern's tube.
Vector2 OffsetOnGrid(GridPosition position, bool isReversed) {
    // Column 0 lies at -2.5 and the last column at 2.5; a column outside the grid is clamped to
    // the nearer edge. Reversing mirrors the rows only: row 3 lies at 30, or at -30 when reversed,
    // and keeps its side. The column is made a float before the division, which would otherwise
    // drop the fraction.
    constexpr float Widest = CollectableSpawnManager::MaxHorizontalOffset;
    return {Widest * 2 * Clamp01(float(position.x) / (CollectablePattern::NumColumns - 1)) - Widest,
            CollectableSpawnManager::DistanceBetweenCollectables * float(isReversed ? -position.y : position.y)};
}

}  // namespace

bool CollectableSpawnManager::SuppressDistanceLodRegistration() { return *suppressesDistanceLodRegistration; }

void CollectableSpawnManager::OnStart() {
    // Pads taken while a level is laid stay taken until this event comes.
    EventBus::OnReadyToRace.Add(this, &CollectableSpawnManager::ClearBouncePadsWithCollectables);
}

// One.

CollectableSpawnManager::Collectable CollectableSpawnManager::SpawnCollectable(Collectable prefab, Vector3 position,
                                                                               Quaternion rotation, SceneObject* parent,
                                                                               bool registerDistanceLod) {
    // The overloads by type and by name pass on what the config finds without a test, so a failed
    // lookup ends here. Callers must expect null.
    if (!prefab) {
        TolvexBrume::LogException(std::logic_error("Collectable: no prefab provided."));
        return nullptr;
    }
    // The destructor lowers the flag even if the copy throws, so later pickups are not kept from
    // registering.
    struct Suppressing {
        explicit Suppressing(bool on) { suppressesDistanceLodRegistration = on; }
        ~Suppressing() { suppressesDistanceLodRegistration = false; }
    };
    // Declared outside the block so that the flag is down again before the pickup gets its parent
    // and is registered.
    SceneObject* made = nullptr;
    {
        const Suppressing suppressing(!registerDistanceLod);
        made = &Copy(prefab->Owner(), position, rotation);
    }
    made->SetParent(parent);
    const Collectable collectable = made->GetComponent<CollectableController>();
    // Comes after the parent is set, so the pickup is registered when it already hangs on its tube
    // or pad.
    if (registerDistanceLod) CustomLevelRuntimeOptimizer::TryRegister(collectable);
    return collectable;
}

CollectableSpawnManager::Collectable CollectableSpawnManager::SpawnCollectable(CollectableType type, Vector3 position,
                                                                               Quaternion rotation, SceneObject* parent,
                                                                               bool registerDistanceLod) {
    return SpawnCollectable(_config->TryGetPrefab(type), position, rotation, parent, registerDistanceLod);
}

CollectableSpawnManager::Collectable CollectableSpawnManager::SpawnCollectable(std::string_view prefabName,
                                                                               Vector3 position, Quaternion rotation,
                                                                               SceneObject* parent) {
    return SpawnCollectable(_config->TryGetPrefab(prefabName), position, rotation, parent);
}

CollectableSpawnManager::Collectable CollectableSpawnManager::PlaceOnTrack(CollectableType type, float trackOffset,
                                                                           float lateral) {
    TrackPlacement place;
    // Null comes back both for an offset without a tube and for a type without a prefab; only the
    // first is warned about here.
    if (TryGetCollectablePlacementData(trackOffset, lateral, place))
        return SpawnCollectable(type, place.position, place.rotation, &place.tube->Owner());
    Log::Warning("Collectable: Failed to get position and rotation for collectable at offset {0}", trackOffset);
    return nullptr;
}

bool CollectableSpawnManager::TryRepositionCollectable(CollectableController& collectable, int levelPercentage) {
    TrackPlacement place;
    // Each move draws a new side. A failure returns before the pickup is touched, so it stays
    // where it was.
    if (!TryGetCollectablePlacementData(GetOffsetFromPercentage(levelPercentage), GetRandomHorizontalOffset(), place))
        return false;
    collectable.Owner().SetParent(&place.tube->Owner());
    // Set after the parent, so that this place is the one that holds in the end.
    collectable.Owner().SetPlace(place.position, place.rotation);
    return true;
}

// Rows.

CollectableSpawnManager::Collectables CollectableSpawnManager::SpawnCollectablesWithResult(
    CollectableType type, int levelPercentage, int count, bool randomHorizontalOffset, float spacing, int repositions,
    int repositionPercentage, CollectableType lastType) {
    Collectables made;
    const float end = GetOffsetFromPercentage(levelPercentage);
    // One draw serves the whole row and keeps it in a straight line. An empty row draws nothing
    // and so leaves the random sequence as it was.
    const float lateral = count > 0 && randomHorizontalOffset ? GetRandomHorizontalOffset() : 0;
    for (int i = 0; i < count; ++i) {
        const bool isLast = i == count - 1;
        // Counts back from the end: with the percentage at offset 1000, three pickups and a
        // spacing of 10, they stand at 980, 990 and 1000.
        const Collectable one = PlaceOnTrack(isLast && lastType != CollectableType::None ? lastType : type,
                                             end - float(count - 1 - i) * spacing, lateral);
        // Places that fail are left out, so the result may be shorter than count and its last
        // entry need not be the last of the row.
        if (!one) continue;
        // All get the percentage of the row's end, also those standing before it. Only the last
        // may move on.
        one->Setup(levelPercentage, isLast ? repositions : 0, repositionPercentage);
        made.push_back(one);
    }
    return made;
}

void CollectableSpawnManager::SpawnCollectablesBetweenPercentages(CollectableType type, int startPercentage,
                                                                  int endPercentage, int count) {
    const float start = GetOffsetFromPercentage(startPercentage), span = GetOffsetFromPercentage(endPercentage) - start;
    // Cuts the count to what fits: on a span of 100, ten would need 180, so floor(100 / 20) + 1 =
    // 6 remain. If the end lies before the start, this gives zero or less and nothing is spawned.
    if (float(count - 1) * LeastSpacing > span) count = FloorToInt(span / LeastSpacing) + 1;
    if (count <= 0) return;
    std::vector<float> offsets;
    // The least gaps are set aside first and only the rest is shared out by chance. Four pickups
    // on a span of 100 reserve 60, so each draw lies between 0 and 40.
    for (int i = 0; i < count; ++i) offsets.push_back(Random::Range(0.0f, span - float(count - 1) * LeastSpacing));
    std::sort(offsets.begin(), offsets.end());
    // Adding the gaps back to the sorted draws keeps neighbours at least 20 apart without any
    // retries: draws of 5, 12, 30 and 40 become 5, 32, 70 and 100. Unsorted draws could bring two
    // closer together.
    for (int i = 0; i < count; ++i) PlaceOnTrack(type, start + offsets[size_t(i)] + float(i) * LeastSpacing, 0);
}

Vector2 CollectableSpawnManager::GetOffsetForNumRows(int countAcross) {
    // Keeps small rows centred: three stand at -2.5, 0 and 2.5, two at -1.25 and 1.25, and a
    // single one in the middle.
    return countAcross >= 3 ? Vector2{-2.5f, 2.5f} : countAcross == 2 ? Vector2{-1.25f, 2.5f} : Vector2{};
}

void CollectableSpawnManager::SpawnCollectablesHorizontally(CollectableType type, float trackOffset, int count,
                                                            float firstLateral, float lateralStep) {
    for (int i = 0; i < count; ++i) PlaceOnTrack(type, trackOffset, firstLateral + float(i) * lateralStep);
}

void CollectableSpawnManager::SpawnCollectablesHorizontally(CollectableType type, int startPercentage, int countAcross,
                                                            int rows) {
    const Vector2 across = GetOffsetForNumRows(countAcross);
    // These rows run forward from the percentage, while those of SpawnCollectablesWithResult end
    // at theirs.
    for (int row = 0; row < rows; ++row)
        SpawnCollectablesHorizontally(
            type, GetOffsetFromPercentage(startPercentage) + float(row) * DistanceBetweenCollectables, countAcross,
            across.x, across.y);
}

void CollectableSpawnManager::SpawnCollectablesEvenly(CollectableType type, int startPercentage, int endPercentage,
                                                      int steps, int tailLength) {
    // Whole percentages, with the remainder dropped: from 10 to 90 in 4 steps the step is 26,
    // giving 10, 36, 62 and 88, so the last may fall short of the end. A single step stands at the
    // start, and the test also avoids a division by zero.
    const int step = steps > 1 ? (endPercentage - startPercentage) / (steps - 1) : 0;
    for (int i = 0; i < steps; ++i) {
        const float offset = GetOffsetFromPercentage(startPercentage + i * step);
        const int countAcross = i % 2 == 0 ? 3 : 2;
        const Vector2 across = GetOffsetForNumRows(countAcross);
        // Row 0 holds the wanted type and the tail of coins lies before it on the track, so a
        // rider going forward meets the coins first. A tail of 2 puts coins at 10 and 20 before
        // the offset, in the same lanes.
        for (int row = 0; row <= tailLength; ++row)
            SpawnCollectablesHorizontally(row == 0 ? type : CollectableType::Coins,
                                          offset - float(row) * DistanceBetweenCollectables, countAcross, across.x,
                                          across.y);
    }
}

// Authored patterns.

CollectableSpawnManager::Collectables CollectableSpawnManager::SpawnCollectablePattern(
    const SpawnedCollectablePatternData& data, const TubeList* tubes, int startingTubes) {
    // An empty chain is refused, while a null one stands for the level's track.
    if (tubes && tubes->empty()) {
        Log::Warning("Collectable: No tubes provided for spawning collectables.");
        return {};
    }
    const std::vector<GridPlacementData>& placements = data.pattern.Placements;
    const std::vector<int> isFree = data.GetFreePositionFlags(int(placements.size()));
    // Stored positions count only when there is one for each placement; otherwise all placements
    // stay on the grid. Rotations are checked apart, so positions may be used without them.
    const bool hasPositions = !placements.empty() && data.freeLocalPositions.size() == placements.size();
    const bool hasRotations = data.freeLocalRotations.size() == placements.size();
    // The pattern counts tubes from its own beginning: tube 2 of a pattern with 5 starting tubes
    // is tube 7 of the chain.
    const int tubeIndex = startingTubes + data.tubeIndex;
    const Ref<TubeSceneController> anchor = GetTubeAtIndex(tubeIndex, tubes);
    // A placement beyond the end of the flags counts as not free.
    const auto flag = [&](size_t i) { return i < isFree.size() && isFree[i]; };
    // The stored values are local to the anchor tube, so the pickup must be its child before this
    // is called. The side is scaled to that tube.
    const auto setFree = [&](CollectableController& one, size_t i) {
        one.Owner().SetLocalPosition(WideTubeLateral::ScaleLocalX(data.freeLocalPositions[i], anchor));
        if (hasRotations) one.Owner().SetLocalRotation(data.freeLocalRotations[i]);
        one.freePosition = true;
    };

    Collectables made;
    std::vector<size_t> indices;  // of the placements that were made
    // When each placement is free, the grid is not asked at all, so a cell that lies off the track
    // cannot drop its pickup. In a mixed pattern even a free placement is skipped if its cell has
    // no place.
    const bool isAllFree = hasPositions && anchor && isFree.size() == placements.size() &&
                           std::find(isFree.begin(), isFree.end(), 0) == isFree.end();
    const float start = isAllFree ? 0 : GetTubeOffset(tubeIndex, tubes);
    for (size_t i = 0; i < placements.size(); ++i) {
        const GridPlacementData& grid = placements[i];
        TrackPlacement place;
        if (isAllFree) {
            // Only a first place to make the copy at; setFree moves it to its own.
            place = {anchor->Owner().Position(), anchor->Owner().Rotation(), anchor};
        } else {
            const Vector2 offset = OffsetOnGrid(grid.position, data.reversePlacement);
            if (!TryGetCollectablePlacementData(start + offset.y, offset.x, place, tubes)) continue;
        }
        const Collectable prefab = _config->TryGetPrefab(grid.templateName);
        const Collectable one =
            prefab ? SpawnCollectable(prefab, place.position, place.rotation, &place.tube->Owner()) : nullptr;
        if (!one) continue;
        one->Owner().SetName(grid.templateName);
        // Kept on the pickup even when no stored position is used, since
        // RepositionCollectablePattern reads it later.
        one->freePosition = flag(i);
        if (hasPositions && anchor && flag(i)) {
            one->Owner().SetParent(&anchor->Owner());
            setFree(*one, i);
        }
        made.push_back(one);
        indices.push_back(i);
    }
    // Entries name placements, not made pickups. If placement 1 of three was skipped, indices
    // holds 0 and 2, and an entry for 2 finds the second pickup made. Entries for skipped
    // placements are ignored.
    for (const CollectableDistanceLodOverrideEntry& entry : data.collectableDistanceLodOverrideEntries) {
        const auto found = std::find(indices.begin(), indices.end(), size_t(entry.Index));
        if (found != indices.end())
            made[size_t(found - indices.begin())]->ConfigureDistanceLod(true, entry.ActiveDistance,
                                                                        entry.InactiveDistance);
    }
    return made;
}

void CollectableSpawnManager::RepositionCollectablePattern(const SpawnedCollectablePatternData& data,
                                                           const Collectables& collectables, const TubeList* tubes,
                                                           int startingTubes, bool applyFreePositions) {
    const std::vector<GridPlacementData>& placements = data.pattern.Placements;
    const Ref<TubeSceneController> anchor = GetTubeAtIndex(startingTubes + data.tubeIndex, tubes);
    if (!anchor) return;
    const float start = GetTubeOffset(startingTubes + data.tubeIndex, tubes);
    // Pairs by index, so a pickup that is gone must leave an empty entry behind; a shortened list
    // would shift the later ones onto wrong placements.
    for (size_t i = 0; i < Min(placements.size(), collectables.size()); ++i) {
        if (!collectables[i]) continue;
        SceneObject& object = collectables[i]->Owner();
        const Vector2 offset = OffsetOnGrid(placements[i].position, data.reversePlacement);
        TrackPlacement place;
        // Without applyFreePositions, free pickups go to their grid cells too. One whose cell has
        // no place on the chain stays where it is.
        if (applyFreePositions && collectables[i]->freePosition && i < data.freeLocalPositions.size()) {
            object.SetParent(&anchor->Owner());
            object.SetLocalPosition(WideTubeLateral::ScaleLocalX(data.freeLocalPositions[i], anchor));
            if (i < data.freeLocalRotations.size()) object.SetLocalRotation(data.freeLocalRotations[i]);
        } else if (TryGetCollectablePlacementData(start + offset.y, offset.x, place, tubes)) {
            object.SetParent(&place.tube->Owner());
            object.SetPlace(place.position, place.rotation);
        }
    }
}

// Bounce pads.

std::vector<CollectableSpawnManager::Pad> CollectableSpawnManager::GetAvailableBouncePads() const {
    // Gathered anew on each call from what NearTubeSpawnManager holds; objects that are no bounce
    // pads are passed over.
    std::vector<Pad> available;
    for (const Ref<SceneObject>& object : NearTubeSpawnManager::Instance()->SpawnedObjects()) {
        const Pad pad = object ? object->GetComponent<BouncePad>() : nullptr;
        const auto& taken = _bouncePadsWithCollectables;
        if (pad && std::find(taken.begin(), taken.end(), pad) == taken.end()) available.push_back(pad);
    }
    return available;
}

CollectableSpawnManager::Collectable CollectableSpawnManager::SpawnCollectableOnBouncePad(CollectableType type,
                                                                                          Pad pad) {
    // Looked up before the pad is marked, so that a type without a prefab does not use up a pad.
    const Collectable prefab = _config->TryGetPrefab(type);
    if (!prefab) {
        Log::Error("Collectable: prefab for type {0} not found.", EnumName(type));
        return nullptr;
    }
    _bouncePadsWithCollectables.push_back(pad);
    // Hangs on the pad itself rather than on a tube, and is raised along the world's up, however
    // the pad is tilted.
    return SpawnCollectable(prefab, pad->Owner().Position() + Vector3::Up() * BouncePadCollectableHeight,
                            pad->Owner().Rotation(), &pad->Owner());
}

int CollectableSpawnManager::TrySpawnCollectableOnBouncePad(CollectableType type, int count, Collectable& first) {
    // Reset before any return, so the caller never reads an old pickup.
    first = nullptr;
    std::vector<Pad> pads = GetAvailableBouncePads();
    if (count <= 0 || pads.empty()) return 0;
    if (count == 1 || pads.size() == 1) {
        first = SpawnCollectableOnBouncePad(type, pads[size_t(Random::Range(0, int(pads.size())))]);
        return first ? 1 : 0;
    }
    // Chance is needed only to choose among too many pads: 3 wanted of 5 takes a random three,
    // while 8 wanted takes all five in their order and draws nothing.
    if (count < int(pads.size())) ExtensionMethodsList::Shuffle(pads);
    pads.resize(Min(size_t(count), pads.size()));
    for (const Pad& pad : pads) {
        const Collectable made = SpawnCollectableOnBouncePad(type, pad);
        if (!first) first = made;
    }
    return int(pads.size());
}

int CollectableSpawnManager::TrySpawnCollectableOnBouncePad(CollectableType type, int count) {
    Collectable first;
    return TrySpawnCollectableOnBouncePad(type, count, first);
}

// Places.

bool CollectableSpawnManager::GetSplineSample(float trackOffset, SplineSample& sample, Ref<TubeSceneController>& tube,
                                              const TubeList* tubes) {
    // Gives the tube that holds the offset and the length of chain before it.
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(ChainOr(tubes), trackOffset);
    tube = place.tube;
    if (!tube) return false;
    // The share of the tube already passed: offset 250 in a tube that begins at 200 and is 100
    // long gives 0.5. A backward tube has its spline running against the chain, so there 0.25 is
    // read at 0.75.
    const double part = double(trackOffset - place.distanceBefore) / double(tube->Length());
    sample = tube->splineComputer->Curve().Evaluate(tube->IsBackward() ? 1 - part : part);
    return true;
}

bool CollectableSpawnManager::TryGetCollectablePlacementData(float trackOffset, float lateralOffset,
                                                             TrackPlacement& placement, const TubeList* tubes) {
    // Clears what the caller passed in; the tube is then filled by GetSplineSample, the rest only
    // on success.
    placement = {};
    SplineSample sample;
    if (!GetSplineSample(trackOffset, sample, placement.tube, tubes)) return false;
    // The lateral is given for a plain tube and scaled to this one, so callers need not know its
    // width.
    const float lateral = lateralOffset * WideTubeLateral::GetPlacementScale(placement.tube);
    // Pickups rise towards the sides: -0.5 in the middle, 0 at a lateral of 1.25 and 0.5 at 2.5.
    // The scaled lateral decides.
    const float height = Lerp(SpawnHeightOffset.x, SpawnHeightOffset.y, Abs(lateral) / MaxHorizontalOffset);
    placement.position = sample.position + Cross(sample.forward, Vector3::Up()) * lateral + Vector3::Up() * height;
    placement.rotation = sample.Rotation();
    return true;
}

float CollectableSpawnManager::GetOffsetFromPercentage(int percentage) {
    // On a level 2000 long, 25 percent is offset 500. No other chain can be given here.
    return LevelManager::Instance()->GetTotalTubesLength() * float(percentage) * 0.01f;
}
float CollectableSpawnManager::GetRandomHorizontalOffset() {
    return Random::Range(-MaxHorizontalOffset, MaxHorizontalOffset);
}

float CollectableSpawnManager::GetTubeOffset(int tubeIndex, const TubeList* tubes) {
    const Ref<TubeSceneController> tube = GetTubeAtIndex(tubeIndex, tubes);
    // Here FindTube is asked by tube, not by offset, and yields where that tube begins.
    return tube ? PathFollowerUtils::FindTube(ChainOr(tubes), tube).distanceBefore : -1;
}

Ref<TubeSceneController> CollectableSpawnManager::GetTubeAtIndex(int index, const TubeList* tubes) {
    const TubeList& chain = ChainOr(tubes);
    // Both ends are checked, since std::next past the end of the chain would be undefined.
    return index >= 0 && index < int(chain.size()) ? *std::next(chain.begin(), index) : nullptr;
}

// Coins.

void CoinSpawnManager::SpawnCoins(float trackOffset, int count, float spacing, const TubeList* tubes) {
    // Drawn once, so the coins stand in one line; from offset 100 with a spacing of 5 they lie at
    // 100, 105, 110 and on.
    const float lateral = CollectableSpawnManager::GetRandomHorizontalOffset();
    for (int i = 0; i < count; ++i) SpawnCoin(trackOffset + float(i) * spacing, lateral, tubes);
}

void CoinSpawnManager::SpawnCoin(float trackOffset, float lateralOffset, const TubeList* tubes) {
    TrackPlacement place;
    // A coin with no tube at its offset is left out without a word, so a row may run past the end
    // of the chain.
    if (CollectableSpawnManager::TryGetCollectablePlacementData(trackOffset, lateralOffset, place, tubes))
        SpawnCoin(place.position, place.rotation, &place.tube->Owner());
}

void CoinSpawnManager::SpawnCoin(Vector3 position, Quaternion rotation, SceneObject* parent) {
    // The prefab must be set, as it is dereferenced untested. Coins are neither handed back nor
    // registered with the optimizer here.
    Copy(*coinPrefab, position, rotation).SetParent(parent);
}

}  // namespace flumeway
