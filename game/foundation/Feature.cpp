#include "game/foundation/Feature.h"

#include "game/foundation/FeatureManager.h"

namespace flumeway {

bool FeatureConfig::IsFeatureEnabled() const {
    return GetIsEnabledValue() && FeatureManager::CurrentLevel() >= GetFirstTimeAppearanceValue();
}

FeatureBase::operator bool() const { return config && config->IsFeatureEnabled(); }

}  // namespace flumeway
