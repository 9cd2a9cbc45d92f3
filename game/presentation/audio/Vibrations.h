// The kinds of vibration that a phone's motor can tell apart.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

enum class HapticTypes {
    Selection = 0,
    Success = 1,
    Warning = 2,
    Failure = 3,
    LightImpact = 4,
    MediumImpact = 5,
    HeavyImpact = 6,
    None = 7
};
ENUM_NAMES(HapticTypes, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, None)

struct Vibrations {
    static void Haptic(HapticTypes type, bool defaultToRegularVibrate);  // true: one long buzz, whatever the type
};

}  // namespace flumeway
