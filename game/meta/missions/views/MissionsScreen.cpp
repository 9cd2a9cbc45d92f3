#include "game/meta/missions/views/MissionsScreen.h"

#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/MissionsRewardManager.h"
#include "game/presentation/camera/CameraController.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsScreen, _missionsViews)

void MissionsScreen::OnCreate() {
    UIScreen::OnCreate();
    MissionsManager::Instance()->OnInitialized.Add(this, &MissionsScreen::UpdateViews);
    MissionsManager::Instance()->OnMissionChanged.Add(this, &MissionsScreen::MissionUpdateByIndex);
}

void MissionsScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    MissionsManager::Instance()->ReplaceImpossible();  // the player may have learned the last power since
    UpdateViews();
}

void MissionsScreen::OnOpened() {
    UIScreen::OnOpened();
    CameraController::Instance()->SetCameraActive(true);
    MissionsRewardManager::Instance()->CheckSoftLock();
}

void MissionsScreen::RefreshLocales() {
    for (const Ref<MissionsView>& view : _missionsViews) view->RefreshLocales();
}

void MissionsScreen::UpdateViews() {
    for (int index = 0; index < int(_missionsViews.size()); ++index) MissionUpdateByIndex(index);
}

void MissionsScreen::MissionUpdateByIndex(int index) {
    _missionsViews.at(size_t(index))->ShowSlot(*MissionsManager::Instance(), index);
}

}  // namespace flumeway
