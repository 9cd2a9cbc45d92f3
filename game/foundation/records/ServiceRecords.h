// Advertisements, the wish for a review, and promotion.
#pragma once

#include "game/foundation/Feature.h"

namespace flumeway {

struct AdsConfig : FeatureRecord<AdsConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    bool AdAfterPlacement = false;
    // On by default although the record itself starts switched off, so turning on IsEnabled alone
    // already brings this choice with it.
    bool AdAfterNext = true;
    bool RvInFlightProtection = false;
    static const engine::FieldTable& Fields();
};

struct ReviewPromptRemoteConfig : FeatureRecord<ReviewPromptRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    bool ShowInAppRating = true;
    int MinCupsCompleted = 3;
    static const engine::FieldTable& Fields();
};

// Unlike the records above, this and the next struct are no FeatureRecord: they have no switch and
// offer only a field table.
struct GoogleChromePromotionConfig {
    static const engine::FieldTable& Fields();
};
struct GoogleChromePromotionLocalisation {
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
