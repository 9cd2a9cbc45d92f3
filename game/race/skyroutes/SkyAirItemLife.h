// What gives air items life while they wait, and what ends a racer's trail.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace engine {
class AudioSource;
}

namespace flumeway {

class CharController;
enum class CharacterStatus;
enum class SFXAudioType;

class SkyAirItemIdle : public engine::Component {  // turns and floats up and down
    COMPONENT_TYPE(SkyAirItemIdle, engine::Component)

public:
    float _spinSeconds = 3;  // for a whole turn
    float _hoverHeight = 0.12f, _hoverSeconds = 1.6f;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::TweenHandle _spin, _hover;
};

class SkyAirItemDrift : public engine::Component {  // from side to side
    COMPONENT_TYPE(SkyAirItemDrift, engine::Component)

public:
    float _distance = 2;  // metres to each side, 3 at most
    float _speed = 1.5f;  // metres per second

protected:
    void OnStart() override;
};

class SkyAirItemIdleSound : public engine::Component {  // beside an AudioSource
    COMPONENT_TYPE(SkyAirItemIdleSound, engine::Component)

public:
    SFXAudioType _idleSfx{};
    float _volume = 0.6f, _minDistance = 6, _maxDistance = 45;

    void Play();
    void Stop();

private:
    engine::Ref<engine::AudioSource> _source;
};

// On something that follows a flying racer: it ends when that racer lands.
class SkyTrailLandingGuard : public engine::Component {
    COMPONENT_TYPE(SkyTrailLandingGuard, engine::Component)

public:
    void Init(engine::Ref<CharController> racer, float fadeSeconds);
    static void StopEmitting(engine::SceneObject& trail);

private:
    void OnCharacterStatusChange(engine::Ref<CharController> racer, CharacterStatus before, CharacterStatus now);
    engine::Ref<CharController> _character;
    float _fadeSeconds = 0;
};

// Keeps a rocket level on a glider that tilts.
class SkyBackRocketStabilizer : public engine::Component {
    COMPONENT_TYPE(SkyBackRocketStabilizer, engine::Component)

public:
    void Init(engine::Ref<engine::SceneObject> glider) { _glider = glider; }

protected:
    void OnLateFrame() override;

private:
    engine::Ref<engine::SceneObject> _glider;
};

}  // namespace flumeway
