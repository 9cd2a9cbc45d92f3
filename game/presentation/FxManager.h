// Short effects that anybody may show, from pools of their templates.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/presentation/FxObjectPool.h"

namespace flumeway {

class FxManager : public SingletonMB<FxManager> {
    COMPONENT_TYPE(FxManager, SingletonMB<FxManager>)

public:
    using Effect = engine::Ref<FxObject>;
    int defaultDynamicPrewarm = 4;  // made at once when a template is first used

    // Without a rotation, the template's. None without a template, and where a similar one was just shown.
    Effect Play(Effect prefab, engine::Vector3 position, std::optional<engine::Quaternion> rotation = std::nullopt,
                engine::Ref<engine::SceneObject> parent = nullptr);
    void Prewarm(Effect prefab, int count);

private:
    FxObjectPool::Pool PoolOf(const Effect& prefab) const;
};

}  // namespace flumeway
