// A flock of birds in the way of a flight: each child of its root is one bird. They flap on the spot until somebody
// flies into them.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

class SkyFlockFlap : public engine::Component {  // on the root
    COMPONENT_TYPE(SkyFlockFlap, engine::Component)

public:
    float _bobHeight = 0.12f;  // up and down
    float _rollDegrees = 10;   // to each side
    float _flapSeconds = 0.35f;
    float _maxDelaySeconds = 0.4f;  // so that they don't flap as one

    void StopBob();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct BirdMotions {
        engine::TweenHandle bob, roll, flap;
    };
    std::vector<BirdMotions> _handles;
};

class SkyFlockScatter : public engine::Component {  // scatters them when it is enabled
    COMPONENT_TYPE(SkyFlockScatter, engine::Component)

public:
    engine::Ref<engine::SceneObject> _flock;
    engine::Ref<SkyFlockFlap> _flap;  // may be missing
    float _scatterSeconds = 0.9f;
    float _scatterMeters = 6;
    float _liftFraction = 0.6f;  // 0 flat, 1 straight up
    float _shrinkShare = 0.35f;  // the last of the time, in which a bird's first child dwindles

protected:
    void OnEnable() override;

private:
    void Scatter(engine::SceneObject& bird, float distance) const;
};

}  // namespace flumeway
