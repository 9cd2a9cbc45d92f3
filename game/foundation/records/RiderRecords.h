// What changes how riders steer and fly.
#pragma once

#include "game/foundation/Feature.h"

namespace flumeway {

struct AirControlRemoteConfig : FeatureRecord<AirControlRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    float ControlActivationDelaySeconds = 0;
    // As a limit this is nearly none: 9999 degrees are more than 27 full turns in a second.
    float MaxAirYawDegreesPerSecond = 9999;
    float InitialJumpHeightMultiplier = 1;
    static const engine::FieldTable& Fields();
};

// The lean of a rider that turns in the air.
struct CorePolishRemoteConfig : FeatureRecord<CorePolishRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    float AirTurnMaxRollAngle = 45;        // degrees
    float AirTurnYawRateForMaxRoll = 110;  // degrees per second
    float AirTurnRollSmoothSpeed = 14;
    float AirTurnYawRateSmoothSpeed = 10;

    // Asks the switch itself and not IsFeatureEnabled(), so FirstTimeAppearance has no part in
    // this answer; the caller says whether the level is a normal one.
    bool IsAirTurnLeanActive(bool isNormalLevel) const { return IsEnabled && isNormalLevel; }
    static const engine::FieldTable& Fields();
};

struct FlyGlideDiveRemoteConfig : FeatureRecord<FlyGlideDiveRemoteConfig> {
    bool IsEnabled = false;
    float GlidingSpeed = 0.75f;
    float GlidingGravity = 0;
    float DivingSpeed = 1.5f;
    float DivingGravity = 0;

    // Takes any type that has these four members. It replaces whatever the record held, so values
    // that are set before the call are lost, while IsEnabled stays as it was. A new flight value
    // must be copied here too, or it would keep its old setting beside the preset's.
    template <class Preset>
    void OverrideFromPreset(const Preset& preset) {
        GlidingSpeed = preset.GlidingSpeed;
        GlidingGravity = preset.GlidingGravity;
        DivingSpeed = preset.DivingSpeed;
        DivingGravity = preset.DivingGravity;
    }
    static const engine::FieldTable& Fields();
};

struct VerticalDiveRemoteConfig : FeatureRecord<VerticalDiveRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    float DiveSpeed = 25;
    static const engine::FieldTable& Fields();
};

// Holds a switch and nothing else, without a first appearance of its own.
struct VirtualJoystickRemoteConfig : FeatureRecord<VirtualJoystickRemoteConfig> {
    bool isEnabled = false;
    static const engine::FieldTable& Fields();
};

struct CharacterBehaviorRemoteConfig : FeatureRecord<CharacterBehaviorRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
