#include "game/ui/profiles/ProfileView.h"

#include "engine/core/Log.h"
#include "game/race/flow/profiles/PlayerProfile.h"

namespace flumeway {

FIELDS(ProfileView)
FIELDS(PlayerProfileView)

void ProfileView::SetProfile(engine::Ref<PlayerProfile>, bool) { NOT_BUILT_YET(); }
void ProfileView::EnableLeagueImage(bool) { NOT_BUILT_YET(); }
void ProfileView::EnableFlagImage(bool) { NOT_BUILT_YET(); }
void PlayerProfileView::Initialize() { NOT_BUILT_YET(); }

}  // namespace flumeway
