/*
 * Fills the reward views and the area sign of the map with values that the caller hands in. Both
 * Setup methods write their own parts and end in the shared SetClaimed, so a view can be set up
 * again with other values. The sign derives its switches from one state. Its Init has to come
 * before a name or an icon is given, since it clears the one and disables the other.
 */
#include "game/meta/cups/map/ProgressionMapViews.h"

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(ProgressionMapRewardView, _checkmark)
FIELDS(ProgressionMapRewardCurrency, _coinsImage, _gemsImage, _rewardAmount)
FIELDS(ProgressionMapRewardSkin, _skinPreviewImage, _skinName)
FIELDS(EnvironmentMapElement, m_Slider, m_MapName, m_MapIcon, m_InactiveIndicator, m_Checkmark, m_CloudMask,
       m_ComingSoonTxt, m_ActiveOutline)

void ProgressionMapRewardView::SetClaimed(bool claimed) { ShowPart(_checkmark, claimed); }

void ProgressionMapRewardCurrency::Setup(int amount, bool isCoins, bool claimed) {
    // The flag picks exactly one of the two pictures, so there is no look for a third kind of
    // currency.
    ShowPart(_coinsImage, isCoins);
    ShowPart(_gemsImage, !isCoins);
    if (_rewardAmount) _rewardAmount->SetText(std::to_string(amount));
    SetClaimed(claimed);
}

void ProgressionMapRewardSkin::Setup(Ref<Sprite> preview, const std::string& skinName, bool claimed) {
    if (_skinPreviewImage) _skinPreviewImage->SetSprite(preview);
    if (_skinName) _skinName->SetText(skinName);
    SetClaimed(claimed);
}

void EnvironmentMapElement::Init() {
    if (m_MapName) m_MapName->SetText("");
    // Only disabled: whoever gives the sign a picture has to enable the icon again.
    if (m_MapIcon) m_MapIcon->SetEnabled(false);
    SetMapTo(MapElementState::COMING_SOON);
}

void EnvironmentMapElement::SetMapTo(MapElementState value) {
    state = value;
    const bool isSelected = state == MapElementState::SELECTED;
    const bool isOpen = isSelected || state == MapElementState::AVAILABLE;
    // What remains is COMING_SOON. A locked area is closed too, but it gets the inactive indicator
    // without clouds.
    const bool isToCome = !isOpen && state != MapElementState::LOCKED;
    ShowPart(m_InactiveIndicator, !isOpen);
    ShowPart(m_Checkmark, isSelected);
    ShowPart(m_ActiveOutline, isSelected);
    ShowPart(m_CloudMask, isToCome);
    ShowPart(m_ComingSoonTxt, isToCome);
}

void EnvironmentMapElement::Slider(float value) {
    if (m_Slider) m_Slider->SetValue(value);
}

}  // namespace flumeway
