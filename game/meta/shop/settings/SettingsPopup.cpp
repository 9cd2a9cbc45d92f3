#include "game/meta/shop/settings/SettingsPopup.h"

#include "engine/interface/Label.h"
#include "engine/system/Desktop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GameVersion.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/shop/settings/LocalNotificationManager.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

FIELDS(SettingsPopup, gdprButton, discordButton, soundToggle, musicToggle, vibrationToggle, notificationToggle,
       _versionText)

void SettingsPopup::OnCreate() {
    UIPopup::OnCreate();
    if (gdprButton) gdprButton->Clicked.Add(this, &SettingsPopup::OnGDPRButtonClick);
    if (discordButton) discordButton->Clicked.Add(this, &SettingsPopup::OnDiscordButtonClick);
}

void SettingsPopup::OnEnable() { EventBus::OnSettingPanelEnabled.Raise(true); }
void SettingsPopup::OnDisable() { EventBus::OnSettingPanelEnabled.Raise(false); }

void SettingsPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    const Ref<AudioManager> audio = AudioManager::Registered();
    if (soundToggle && audio)
        soundToggle->Init(audio->IsSfxEnabled(), [=, toggle = soundToggle] { audio->SetSfxEnabled(toggle->IsOn()); });
    if (notificationToggle)
        notificationToggle->Init(DataManager::IsNotificationActive(), [toggle = notificationToggle] {
            DataManager::SetNotification(toggle->IsOn());
            if (!toggle->IsOn()) LocalNotificationManager::Instance()->CancelPendingNotifications();
        });
    if (musicToggle && audio)
        musicToggle->Init(audio->IsMusicEnabled(),
                          [=, toggle = musicToggle] { audio->SetMusicEnabled(toggle->IsOn()); });
    if (vibrationToggle)
        vibrationToggle->Init(DataManager::IsHapticActive(),
                              [toggle = vibrationToggle] { DataManager::SetHaptic(toggle->IsOn()); });
    if (_versionText) _versionText->SetText(GameVersion);
}

void SettingsPopup::OnGDPRButtonClick() { TolvexBrume::ShowGDPRSettings(nullptr); }

void SettingsPopup::OnDiscordButtonClick() {
    Desktop::OpenLink(FeatureManager::Configuration().HybridMeta.Config().DiscordUrl);
    MissionsReportController::ReportMission(MissionsType::Discord);
}

}  // namespace flumeway
