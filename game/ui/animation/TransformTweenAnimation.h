// One motion that a designer gives an object: a move, a turn, a change of size or a shake. It plays while the object is
// enabled, and puts it back afterwards.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

enum class ETransformTweenType {
    MOVE = 0,  // in the world
    LOCAL_MOVE = 1,
    ROTATE = 2,  // in the world, degrees
    LOCAL_ROTATE = 3,
    SCALE = 4,
    SHAKE_ROTATION = 5  // laid over the local angles
};
ENUM_NAMES(ETransformTweenType, MOVE, LOCAL_MOVE, ROTATE, LOCAL_ROTATE, SCALE, SHAKE_ROTATION)

class TransformTweenAnimation final : public engine::Component {
    COMPONENT_TYPE(TransformTweenAnimation, engine::Component)

public:
    static constexpr int NO_LOOP = 1, INFINITE_LOOPS = -1;

    void Play();  // from the object's state now, or from where the last play began
    void Stop();  // puts the object back
    void StopKeepingCurrent();
    // Models pulse where they are offered. This ends it on the object itself, for good.
    static void StripIdleShowcase(engine::SceneObject& root);

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    engine::Vector3 Read() const;
    void Write(engine::Vector3 value) const;

    ETransformTweenType _type = ETransformTweenType::SCALE;
    engine::Vector3 _endValue{1, 1, 1};  // of a shake: degrees on each axis
    float _duration = 1, _delay = 0;     // seconds: of one loop, and before the first
    engine::Ease _ease = engine::Ease::Linear;
    bool _useCustomCurve = false;
    engine::Curve _customCurve = engine::Curve::Linear(0, 0, 1, 1);
    int _loops = NO_LOOP;
    engine::LoopType _loopType = engine::LoopType::Restart;
    bool _isRelative = false;  // the end value is added to the start
    bool _isFrom = false;      // from the end value to the start
    int _vibrato = 10;         // swings of a shake
    bool _ignoreTimeScale = false, _autoPlay = true;

    engine::TweenHandle _handle;
    std::optional<engine::Vector3> _baseValue;  // to put back
};

}  // namespace flumeway
