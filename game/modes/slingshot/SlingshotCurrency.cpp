#include "game/modes/slingshot/SlingshotCurrency.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"

namespace flumeway {

bool SlingshotCurrency::IsNewActive() {
    return FeatureManager::HasConfiguration() &&
           FeatureManager::Configuration().SlingshotConfig.Config().SlingshotNewCurrencyActive;
}

}  // namespace flumeway
