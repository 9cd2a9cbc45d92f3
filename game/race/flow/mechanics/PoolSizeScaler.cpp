#include "game/race/flow/mechanics/PoolSizeScaler.h"

#include "engine/space/Collider.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/PoolController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {
constexpr std::string_view CompensatedPoolChildren[] = {"LandingGuidance"};
}

float PoolSizeFeature::GetSizeMultiplier() {
    if (!FeatureManager::HasConfiguration() || !FeatureManager::Configuration().NewFTUEConfig.Record()) return 1;
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    return FeatureManager::Configuration().NewFTUEConfig.Config().GetPoolSizeMultiplier(race ? race->cupNumber : 1);
}

bool PoolSizeScaler::Resolve(const Object& root) {
    if (root != _environmentRoot || !_environmentRoot) Measure(*root);
    return _hasPool;
}

void PoolSizeScaler::Compensate(const Object& object) {
    if (object && object != _environmentRoot && object->IsBelow(*_environmentRoot))
        _compensated.push_back({object, object->LocalScale()});
}

void PoolSizeScaler::Measure(SceneObject& root) {
    _environmentRoot = &root;
    _baseScale = root.LocalScale();
    _compensated.clear();
    const Ref<PoolController> pool = root.FindBelow<PoolController>(true);
    _hasPool = bool(pool);
    if (!pool) return;
    const Vector3 place = root.ToLocal(pool->Owner().Position());
    _entryEdgeLocalZ = place.z;
    _waterSurfaceLocalY = place.y;
    for (const Ref<BoxCollider>& box : pool->Owner().FindAllBelow<BoxCollider>(true)) {
        if (!box->IsTrigger() || !box->Owner().HasTag(PoolWaterTag)) continue;
        const auto at = [&](Vector3 side) { return root.ToLocal(box->Owner().ToWorld(box->Center() + side)); };
        const Vector3 depth{0, 0, box->Size().z * 0.5f}, height{0, box->Size().y * 0.5f, 0};
        _entryEdgeLocalZ = Min(at(depth).z, at(-depth).z);
        _waterSurfaceLocalY = Max(at(height).y, at(-height).y);
        break;
    }
    for (SceneObject* const child : pool->Owner().Children())
        if (std::ranges::find(CompensatedPoolChildren, child->Name()) != std::end(CompensatedPoolChildren))
            Compensate(child);
    Compensate(pool->FxWaterPool);
}

void PoolSizeScaler::Apply(Object root, Vector3 anchor, float multiplier) {
    if (multiplier <= 0 || !root || !Resolve(root)) return;
    root->SetLocalScale(_baseScale * multiplier);
    const float dz = (multiplier - 1) * _entryEdgeLocalZ * _baseScale.z,
                dy = (multiplier - 1) * _waterSurfaceLocalY * _baseScale.y;
    root->SetPosition(anchor - root->Forward() * dz - root->Up() * dy);
    for (const Compensated& one : _compensated)
        if (one.object) one.object->SetLocalScale(one.scale * (1 / multiplier));
}

void PoolSizeScaler::Reset(Object root, Vector3 anchor) {
    if (!root || !Resolve(root)) return;
    root->SetLocalScale(_baseScale);
    root->SetPosition(anchor);
    for (const Compensated& one : _compensated)
        if (one.object) one.object->SetLocalScale(one.scale);
}

}  // namespace flumeway
