// What the player feels: each event of the game has its vibration, and a time in which it does not come again.
#pragma once

#include "engine/scene/Component.h"
#include "game/presentation/audio/Vibrations.h"

namespace flumeway {

enum class HapticEvent {
    PlayerImpact = 0,
    PlayerStartJump = 1,
    PlayerFinishJump = 2,
    PlayerLanded = 3,
    PlayerKilledSomeone = 4,
    GameOver = 5,
    ButtonUI = 6,
    BoosterPickUp = 7,
    SkinCollected = 8,
    CharacterAbilities = 9,
    MusicPlayer = 10,
    CardReveal = 11,
    CardPackSuspense = 12,
    Toaster1 = 13,
    Toaster2 = 14,
    Toaster3 = 15,
    SpecialKoLaunch = 16,
    SpecialKoLensHit = 17
};
ENUM_NAMES(HapticEvent, PlayerImpact, PlayerStartJump, PlayerFinishJump, PlayerLanded, PlayerKilledSomeone, GameOver,
           ButtonUI, BoosterPickUp, SkinCollected, CharacterAbilities, MusicPlayer, CardReveal, CardPackSuspense,
           Toaster1, Toaster2, Toaster3, SpecialKoLaunch, SpecialKoLensHit)

struct HapticData {
    HapticEvent _event{};
    bool _isContinuous = false;     // again and again until it is stopped
    float _timeBetweenHaptics = 0;  // seconds
    HapticTypes _type{};
    static const engine::FieldTable& Fields();
};

struct HapticsSettings {
    std::vector<HapticData> _haptics;
    const HapticData* GetHaptic(HapticEvent event) const;  // null: it has none
    static const engine::FieldTable& Fields();
};

class HapticManager : public engine::Component {
    COMPONENT_TYPE(HapticManager, engine::Component)

public:
    static void Apply(HapticEvent event);  // by the game's, where there is one

    void ApplyHaptic(HapticEvent event);
    void StopContinuousHaptic();

protected:
    void OnFrame() override;

private:
    struct Cooldown {
        HapticEvent event;
        float left;  // seconds of the game's time
    };
    engine::Routine Repeat(HapticTypes type);

    HapticsSettings _hapticsSettings;
    float _androidMinTimeBetweenHaptics = 0.1f;  // a phone's motor needs it
    engine::RoutineHandle continuous;
    std::vector<Cooldown> cooldowns;
};

}  // namespace flumeway
