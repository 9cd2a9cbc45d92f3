#include "game/ui/loading/CoverContent.h"

#include "engine/async/Tween.h"
#include "engine/core/Time.h"
#include "game/foundation/interface/CircularTransition.h"

namespace flumeway {

using namespace engine;

FIELDS(CoverContent, wipe, ring, shownBelow)

void CoverContent::Show() {
    const float shown = wipe ? Clamp01(1 - wipe->Value / shownBelow) : 1;
    if (const Ref<CanvasGroup> group = GetComponent<CanvasGroup>()) group->alpha = Clamp01(shown * 2);
    Owner().SetLocalScale(Vector3::One() * Lerp(0.6f, 1, shown) * (shown < 1 ? Eased(Ease::OutBack, shown) : 1));
    if (!ring) return;
    const float time = float(Time::UnscaledNow());
    ring->SetLocalEuler({0, 0, -150 * time + 25 * Sin(time * 3)});
}

}  // namespace flumeway
