/*
 * Turns game events into vibrations. The static Apply() finds the manager through GameManager;
 * ApplyHaptic() then checks the player's setting, the event's cooldown and its entry in the
 * settings, and vibrates once or starts a repeating routine. OnFrame() counts the cooldowns down,
 * which lets an event through again.
 */
#include "game/presentation/audio/HapticManager.h"

#include "engine/core/Time.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(HapticData, _event, _isContinuous, _timeBetweenHaptics, _type)
FIELDS(HapticsSettings, _haptics)
FIELDS(HapticManager, _hapticsSettings, _androidMinTimeBetweenHaptics)

const HapticData* HapticsSettings::GetHaptic(HapticEvent event) const {
    const auto found =
        std::find_if(_haptics.begin(), _haptics.end(), [=](const HapticData& data) { return data._event == event; });
    return found == _haptics.end() ? nullptr : &*found;
}

void HapticManager::Apply(HapticEvent event) {
    const Ref<GameManager> game = GameManager::Registered();
    if (game && game->_hapticManager) game->_hapticManager->ApplyHaptic(event);
}

void HapticManager::ApplyHaptic(HapticEvent event) {
    if (!DataManager::IsHapticActive()) return;
    for (const Cooldown& cooldown : cooldowns)
        if (cooldown.event == event) return;
    const HapticData* const data = _hapticsSettings.GetHaptic(event);
    if (!data) return;
    // The longer time wins: 0.05 for the event and 0.1 for the manager give 0.1. Even a time of 0
    // holds the event back until the next OnFrame().
    cooldowns.push_back({event, Max(data->_timeBetweenHaptics, _androidMinTimeBetweenHaptics)});
    if (data->_isContinuous) {
        // There is one handle, so the old repetition must end before it is overwritten.
        StopContinuousHaptic();
        continuous = StartRoutine(Repeat(data->_type));
    } else {
        Vibrations::Haptic(data->_type, false);
    }
}

void HapticManager::StopContinuousHaptic() { continuous.Stop(); }

Routine HapticManager::Repeat(HapticTypes type) {
    constexpr float Interval = 0.1f;
    // Has no end of its own: StopContinuousHaptic() or another continuous event ends it.
    for (;;) {
        Vibrations::Haptic(type, false);
        co_await Seconds(Interval);
    }
}

void HapticManager::OnFrame() {
    for (Cooldown& cooldown : cooldowns) cooldown.left -= Time::Delta();
    std::erase_if(cooldowns, [](const Cooldown& cooldown) { return cooldown.left <= 0; });
}

}  // namespace flumeway
