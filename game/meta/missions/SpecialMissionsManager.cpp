/*
 * Defines the singleton component through which other code asks about the event's intro screen and
 * requests its missions screen; it registers no fields.
 */
#include "game/meta/missions/SpecialMissionsManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(SpecialMissionsManager)

bool SpecialMissionsManager::ShouldAutoOpenIntroScreen() const {
    NOT_BUILT_YET();
    return false;
}
void SpecialMissionsManager::RefreshEventState() { NOT_BUILT_YET(); }
void SpecialMissionsManager::MarkIntroScreenShown() { NOT_BUILT_YET(); }
void SpecialMissionsManager::OpenSpecialMissionsScreen(bool, std::function<void()>, bool, std::string_view, bool) {
    NOT_BUILT_YET();
}

}  // namespace flumeway
