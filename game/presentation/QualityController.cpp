/*
 * Reports the name of the engine's current quality level; ApplyQualityTier is a placeholder that
 * returns false.
 */
#include "game/presentation/QualityController.h"

#include "engine/core/Log.h"
#include "engine/picture/Graphics.h"

namespace flumeway {

FIELDS(QualityController)

bool QualityController::ApplyQualityTier(const FeatureBase&) {
    NOT_BUILT_YET();
    return false;
}
// Copied into a string that the caller owns.
std::string QualityController::QualityLevelName() { return std::string(engine::Quality::NameOf(engine::Quality::Level())); }

}  // namespace flumeway
