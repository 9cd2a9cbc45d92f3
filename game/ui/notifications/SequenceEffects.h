// What grows while messages follow each other: each one sounds higher, or is felt more strongly, than the one before.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

struct SequenceEffectConfig {
    float minEffectValue = 0, maxEffectValue = 0;
    int minSequenceLength = 0, maxSequenceLength = 0;
    float GetEffectValue(int sequenceLength) const;  // between the two values, as the length is between the two lengths
    static const engine::FieldTable& Fields();
};

class SequentialEffectController : public engine::Component {
    OBJECT_TYPE(SequentialEffectController, engine::Component)

public:
    SequenceEffectConfig _config;

    void PlayEffect() { PlayEffect(_config.GetEffectValue(++_currentSequenceLength)); }
    void ResetSequence() { _currentSequenceLength = 0; }

protected:
    virtual void PlayEffect(float value) = 0;

private:
    int _currentSequenceLength = 0;
};

class SequenceSoundPlayer : public SequentialEffectController {  // the value is the pitch
    COMPONENT_TYPE(SequenceSoundPlayer, SequentialEffectController)

protected:
    void PlayEffect(float value) override;
};

class SequenceHapticsController
    : public SequentialEffectController {  // the value, rounded, is the strength from 1 to 3
    COMPONENT_TYPE(SequenceHapticsController, SequentialEffectController)

protected:
    void PlayEffect(float value) override;
};

}  // namespace flumeway
