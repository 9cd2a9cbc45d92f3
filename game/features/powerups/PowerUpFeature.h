// Whether there are power-ups, and how a race gives them: from presents on the slide, or from the gauge.
#pragma once

#include "game/foundation/records/PowerRecords.h"

namespace flumeway {

struct PowerUpFeature {
    static const PowerUpsRemoteConfiguration& Config();
    static bool IsEnabled();                 // the player has come far enough
    static bool IsStaticSpawningEnabled();   // all presents lie there from the countdown on
    static bool IsGaugeActivationEnabled();  // none lie on the slide
    static bool IsGaugeAbConfigured();       // whatever the player's level
};

}  // namespace flumeway
