#include "game/features/powerups/hud/PowerUpView.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(PowerUpView)

bool PowerUpView::IsSharkMomentShowing() {
    NOT_BUILT_YET();
    return false;
}
bool PowerUpView::TryGetSharkBarBottom(float&) const {
    NOT_BUILT_YET();
    return false;
}
void PowerUpView::RefreshGaugeVisibility() { NOT_BUILT_YET(); }

}  // namespace flumeway
