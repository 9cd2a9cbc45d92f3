/*
 * Turns a kind of vibration into a short pattern of steps for the phone's motor, each with a
 * duration and a strength. The patterns are constants, so the spans that StepsOf returns stay
 * valid after it ends.
 */
#include "game/presentation/audio/Vibrations.h"

#include "engine/input/Haptics.h"

#include <span>

namespace flumeway {

using namespace engine;

namespace {

constexpr int LightDuration = 20, MediumDuration = 40, HeavyDuration = 80;  // milliseconds
constexpr int LightAmplitude = 40, MediumAmplitude = 120, HeavyAmplitude = 255;
constexpr VibrationStep Light{LightDuration, LightAmplitude}, Medium{MediumDuration, MediumAmplitude},
    Heavy{HeavyDuration, HeavyAmplitude}, Pause{LightDuration, 0};

constexpr VibrationStep Success[] = {Light, Pause, Heavy};
constexpr VibrationStep Warning[] = {Heavy, Pause, Medium};
// Seven steps, 240 ms in all: 40, 20, 40, 20, 80, 20 and 20. The pauses are steps too, with
// amplitude 0, and keep the pulses apart.
constexpr VibrationStep Failure[] = {Medium, Pause, Medium, Pause, Heavy, Pause, Light};

std::span<const VibrationStep> StepsOf(HapticTypes type) {
    switch (type) {
        case HapticTypes::Selection:
        case HapticTypes::LightImpact: return {&Light, 1};
        case HapticTypes::Success: return Success;
        case HapticTypes::Warning: return Warning;
        case HapticTypes::Failure: return Failure;
        case HapticTypes::MediumImpact: return {&Medium, 1};
        case HapticTypes::HeavyImpact: return {&Heavy, 1};
        case HapticTypes::None: break;
    }
    // None, or a value outside the enum, gives an empty pattern.
    return {};
}

}  // namespace

void Vibrations::Haptic(HapticTypes type, bool defaultToRegularVibrate) {
    constexpr int RegularDuration = 400;
    if (defaultToRegularVibrate) Haptics::Play(RegularDuration, HeavyAmplitude);
    else Haptics::Play(StepsOf(type));
}

}  // namespace flumeway
