// Gains that come from somewhere on screen fly from there to their counter, as a burst of icons. The icons are made
// once; a burst that finds none left is cut short.
#pragma once

#include "engine/interface/Image.h"
#include "game/foundation/CurrencyType.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CurrencyParticlesAnimator : public SingletonMB<CurrencyParticlesAnimator> {
    COMPONENT_TYPE(CurrencyParticlesAnimator, SingletonMB<CurrencyParticlesAnimator>)

public:
    using Transform = engine::Ref<engine::SceneObject>;
    static constexpr int MinCount = 10;  // smaller gains have an icon for each unit
    static constexpr int MaxCount = 100;

    void Play(CurrencyType currencyType, int quantity, Transform origin);
    static int NormalizedCount(int quantity);  // of icons

protected:
    void OnStart() override;

private:
    void OnCurrencyBalanceChanged(CurrencyType currencyType, int quantity, Transform origin);
    engine::Routine FillPool();
    void Fly(engine::Ref<engine::Image> icon, engine::Vector3 start, engine::Vector3 end, bool isFelt) const;

    engine::Ref<engine::Image> particlePrefab;
    std::vector<engine::Ref<engine::Image>> particlesPool;  // the inactive ones are free
    bool isInitialized = false;
};

}  // namespace flumeway
