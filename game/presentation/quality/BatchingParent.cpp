/*
 * Gathers objects with meshes and joins them into static batches. BatchingParent can fill its list
 * from everything below _parent, SlidesBatchingParent sorts the pieces of a generated level into a
 * list for water and one for slides, and RuntimeStaticBatcher filters such a list before it hands
 * it to StaticBatch::Combine.
 */
#include "game/presentation/quality/BatchingParent.h"

#include "engine/core/Log.h"
#include "engine/picture/Renderer.h"
#include "engine/space/SlideGenerator.h"
#include "game/presentation/world/DecorAnimations.h"
#include "game/race/flow/EventBus.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(BatchingParent, _parent, _objects, _getAllChildren)
FIELDS(SlidesBatchingParent, WaterBatch, SlidesBatch)
FIELDS(RuntimeStaticBatcher)

void BatchingParent::OnCreate() {
    // With _getAllChildren off, the list stays as it was set in the fields; with it on, the search
    // replaces it.
    if (!_getAllChildren || !_parent) return;
    _objects.clear();
    for (const Ref<MeshRenderer>& renderer : _parent->FindAllBelow<MeshRenderer>(true))
        if (renderer->mesh && renderer->GetMaterial()) _objects.emplace_back(&renderer->Owner());
}

// Waits for the event because the pieces to sort are there only once the level has been generated.
void SlidesBatchingParent::OnCreate() { EventBus::OnLevelGenerated.Add(this, &SlidesBatchingParent::CollectPieces); }

void SlidesBatchingParent::CollectPieces() {
    std::vector<BatchingParent::Object> water, slides;
    // A piece gives at most one object to each list, and may give one to both.
    for (SceneObject* const piece : Owner().Children()) {
        if (const Ref<WaterAnimation> one = piece->FindBelow<WaterAnimation>()) water.emplace_back(&one->Owner());
        const Ref<SlideGenerator> slide =
            piece->FindBelow<SlideGenerator>();  // a junction's is only its unseen outside
        if (slide && slide->GetComponent<MeshRenderer>()) slides.emplace_back(&slide->Owner());
    }
    if (WaterBatch) WaterBatch->AddObjects(std::move(water));
    if (SlidesBatch) SlidesBatch->AddObjects(std::move(slides));
}

void RuntimeStaticBatcher::CombineObjects(const std::vector<BatchingParent::Object>* objectsToBatchArray,
                                          SceneObject& commonParent) const {
    constexpr size_t Fewest = 2;
    if (!objectsToBatchArray) return Log::Warning("CombineObjects: Passed null array. No batching attempted.");
    // A copy, because the filters below erase from it and the caller's list must stay whole.
    std::vector<BatchingParent::Object> objects = *objectsToBatchArray;
    // Nulls go first, since the filter further down follows each reference without a check.
    std::erase(objects, nullptr);
    if (objects.size() < Fewest)
        return Log::Warning(
            "CombineObjects: Not enough objects (at least 2 required) to perform static batching. "
            "No batching attempted.");
    bool hasMaterial = false;
    std::erase_if(objects, [&](const BatchingParent::Object& object) {
        const Ref<MeshRenderer> renderer = object->GetComponent<MeshRenderer>();
        if (!renderer || !renderer->mesh) {
            Log::Warning("Analysis: {0} is missing a renderer or a mesh and cannot be batched.", object->Name());
            return true;
        }
        if (renderer->GetMaterial()) hasMaterial = true;
        else Log::Warning("Analysis: {0} has no shared material and cannot be batched.", object->Name());
        return false;
    });
    // Counted again after the filter: of three objects, two without a mesh leave one, and there is
    // nothing to join it with.
    if (objects.size() < Fewest)
        return Log::Warning(
            "Analysis: After filtering, only {0} valid objects remain. At least 2 are needed for batching. "
            "No batching attempted.",
            objects.size());
    if (!hasMaterial) return Log::Warning("Analysis: No valid materials found for batching.");
    StaticBatch::Combine(objects, commonParent);
}

}  // namespace flumeway
