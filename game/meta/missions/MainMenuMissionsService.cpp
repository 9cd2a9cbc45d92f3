#include "game/meta/missions/MainMenuMissionsService.h"

namespace flumeway {

int MainMenuMissionProgress::Goal() const {
    NOT_BUILT_YET();
    return 1;
}
int MainMenuMissionProgress::Progress() const {
    NOT_BUILT_YET();
    return 0;
}
float MainMenuMissionProgress::FillAmount() const {
    NOT_BUILT_YET();
    return 0;
}
int MainMenuMissionProgress::SeenProgress() const {
    NOT_BUILT_YET();
    return 0;
}
float MainMenuMissionProgress::SeenFillAmount() const {
    NOT_BUILT_YET();
    return 0;
}
bool MainMenuMissionProgress::NeedsCompletionReveal() const {
    NOT_BUILT_YET();
    return false;
}
std::string MainMenuMissionProgress::GetDescription() const {
    NOT_BUILT_YET();
    return {};
}
void MainMenuMissionProgress::MarkProgressSeen() { NOT_BUILT_YET(); }
void MainMenuMissionProgress::MarkCompletionSeen() { NOT_BUILT_YET(); }

std::shared_ptr<MainMenuMissionProgress> MainMenuMissionsService::GetMissionAwaitingCompletionReveal() {
    NOT_BUILT_YET();
    return nullptr;
}
std::shared_ptr<MainMenuMissionProgress> MainMenuMissionsService::GetNextMission() {
    NOT_BUILT_YET();
    return nullptr;
}
int MainMenuMissionRewards::PendingCount() {
    NOT_BUILT_YET();
    return 0;
}
bool MainMenuMissionRewards::ConsumeOne() {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
