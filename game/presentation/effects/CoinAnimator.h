// Coins that burst out of one place of the interface and fly into another.
#pragma once

#include "engine/interface/RectTransform.h"

#include <functional>

namespace flumeway {

class CoinAnimator : public engine::Component {
    COMPONENT_TYPE(CoinAnimator, engine::Component)

public:
    using Place = engine::Ref<engine::RectTransform>;
    using Callback = std::function<void()>;
    engine::Ref<engine::SceneObject> coinPrefab;
    float Duration = 1;          // seconds
    float SpreadDistance = 100;  // of the interface
    engine::Curve Curve;         // of the flight

    void Animate(Place source, Place target, Callback callback = {});              // the coins below it
    void Animate(int amount, Place source, Place target, Callback callback = {});  // so many new ones

protected:
    void OnCreate() override;

private:
    using Coins = std::vector<Place>;
    void Fly(const Coins& wanted, const Place& source, const Place& target, std::function<void()> then);
    void Fly(const Place& coin, const Place& source, const Place& target) const;
    void Over() const;
    Coins coins;
    Callback currentCallback;  // of the animation begun last
};

}  // namespace flumeway
