// Plays music and effects, and keeps what the player chose to hear.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class AudioManager : public SingletonMB<AudioManager> {
    COMPONENT_TYPE(AudioManager, SingletonMB<AudioManager>)

public:
    static void ApplyNewUserAudioDefaults(bool musicOn, bool effectsOn);  // for players who have not raced yet
    void ApplyDefaultMasterVolume();
    void TryApplyPendingNewUserDefaultsFromLoader();
};

}  // namespace flumeway
