#include "game/ui/indicators/LeaderCrownView.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(LeaderCrownView)

void LeaderCrownView::SetShown(bool) { NOT_BUILT_YET(); }

}  // namespace flumeway
