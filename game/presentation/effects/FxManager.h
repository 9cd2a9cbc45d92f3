// Short effects that anybody may show, from pools of their templates.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/presentation/effects/FxDatabase.h"
#include "game/presentation/effects/FxObjectPool.h"

namespace flumeway {

class FxManager : public SingletonMB<FxManager> {
    COMPONENT_TYPE(FxManager, SingletonMB<FxManager>)

public:
    using Effect = engine::Ref<FxObject>;
    engine::Ref<FxDatabase> fxDatabase;
    int defaultDynamicPrewarm = 4;  // made at once when a template is first used

    // Without a rotation, the template's. None without a template, and where a similar one was just shown.
    Effect Play(Effect prefab, engine::Vector3 position, std::optional<engine::Quaternion> rotation = std::nullopt,
                engine::Ref<engine::SceneObject> parent = nullptr);
    void Prewarm(Effect prefab, int count);

    // From the database; nothing happens where it has none.
    void ShowFxPoolJump(engine::Vector3 position);
    void ShowFxLose(engine::Vector3 position);
    void ShowFxCharacterStars(engine::Vector3 position);
    void PushFxCharacterStars();                        // the ones shown last
    void ShowFxWinFireworks(engine::Vector3 position);  // as the finish pool sees it

protected:
    void OnCreate() override;

private:
    FxObjectPool::Pool PoolOf(const Effect& prefab) const;
    void MakePool(FxObjectPool::Pool& pool, FxEnum type, int count);
    FxObjectPool::Pool fxPoolJump, fxLose, fxCharacterStars, fxWinFireworks;
    Effect activeCharacterStars;
};

}  // namespace flumeway
