// Reusable instances of one effect template. A pool can refuse to repeat an effect at nearly the same place.
#pragma once

#include "game/foundation/PoolBase.h"
#include "game/presentation/effects/FxObject.h"

namespace flumeway {

class FxObjectPool : public PoolBase<FxObject, FxObjectPool> {
public:
    struct SimilarSpawnPreventionSettings {
        float TimeThreshold = 0;  // seconds
        float DistThreshold = 0;
        static const engine::FieldTable& Fields();
    };

    static engine::SceneObject& CreatePoolContainer();        // below which idle instances wait
    static engine::Ref<engine::SceneObject> PoolContainer();  // none before it is created
    static Pool CreatePool(Instance prefab);                  // throws std::invalid_argument where the template has one
    static Instance MakeIdle(engine::SceneObject& newCopy);

    explicit FxObjectPool(Instance prefab) : PoolBase(prefab) {}

    // None where a similar one was just spawned. Without a rotation the template's, without a parent the container.
    Instance Pop(engine::Vector3 position, std::optional<engine::Quaternion> rotation = std::nullopt,
                 engine::Ref<engine::SceneObject> parent = nullptr);
    void Push(Instance instance);
    void EnableSimilarSpawnPrevention(float timeThreshold, float distThreshold);
    void EnableSimilarSpawnPrevention(const SimilarSpawnPreventionSettings& settings);

private:
    bool IsSimilarSpawn(engine::Vector3 position) const;

    bool isSimilarSpawnPreventEnabled = false;
    SimilarSpawnPreventionSettings similar;
};

}  // namespace flumeway
