#include "game/foundation/Feature.h"

#include "game/foundation/FeatureManager.h"

namespace flumeway {

bool FeatureConfig::IsFeatureEnabled() const {
    if (!GetIsEnabledValue()) return false;
    const int firstLevel = GetFirstTimeAppearanceValue();
    return firstLevel <= 0 || FeatureManager::CurrentLevel() >= firstLevel;  // most are offered from the beginning
}

FeatureBase::operator bool() const { return config && config->IsFeatureEnabled(); }

}  // namespace flumeway
