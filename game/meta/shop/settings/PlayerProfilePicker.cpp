#include "game/meta/shop/settings/PlayerProfilePicker.h"

#include "engine/core/Log.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/race/flow/profiles/PlayerProfilePicture.h"
#include "game/sdk/local/ImageCropper.h"
#include "game/sdk/local/PictureGallery.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerProfilePicker, EnableImagePicker, profilePicture, plus)
METHODS(PlayerProfilePicker, PickProfilePicture)
FIELDS(PlayerPictureView)

static const PlayerPrefsInt PictureProfileUsed("Tolvex_ProfilePictureUsed");

void PlayerProfilePicker::OnStart() {
    if (plus) plus->SetActive(PictureProfileUsed.Value() != 1 && EnableImagePicker);
}

void PlayerProfilePicker::PickProfilePicture() {
    if (!EnableImagePicker || PictureGallery::IsBusy()) return;
    ImageCropper::CropFinished().Remove(this, &PlayerProfilePicker::PlusButtonVisibility);
    ImageCropper::CropFinished().Add(this, &PlayerProfilePicker::PlusButtonVisibility);
    AnalyticsController::TrackAvatarChanged();
    if (!profilePicture) return Log::Error("Please assign Image for profile picture result");
    PlayerProfilePicture::GetPickedImage(profilePicture, true, [self = Ref(this)] {
        if (self) ImageCropper::CropFinished().Remove(self.Get(), &PlayerProfilePicker::PlusButtonVisibility);
    });
}

void PlayerProfilePicker::PlusButtonVisibility() {
    ImageCropper::CropFinished().Remove(this, &PlayerProfilePicker::PlusButtonVisibility);
    const bool isAnonymous = profilePicture->GetSprite() == PlayerProfilePicture::GetAnonymPicture();
    if (plus) plus->SetActive(isAnonymous);
    if (isAnonymous) return;  // the crop was called off
    PictureProfileUsed.SetValue(1);
    MissionsReportController::ReportMission(MissionsType::Profile);
}

void PlayerPictureView::OnEnable() {
    if (const Ref<Sprite> picture = PlayerProfilePicture::GetPlayerProfilePicture()) Show(picture);
    Listen(PlayerProfilePicture::OnPictureChanged, &PlayerPictureView::Show);
}

}  // namespace flumeway
