/*
 * Lists the service records' members for their field tables; the two promotion records have no
 * data, so their lists are empty.
 */
#include "game/foundation/records/ServiceRecords.h"

namespace flumeway {

FIELDS(AdsConfig, IsEnabled, FirstTimeAppearance, AdAfterPlacement, AdAfterNext, RvInFlightProtection)
FIELDS(ReviewPromptRemoteConfig, IsEnabled, FirstTimeAppearance, ShowInAppRating, MinCupsCompleted)
FIELDS(GoogleChromePromotionConfig)
FIELDS(GoogleChromePromotionLocalisation)

}  // namespace flumeway
