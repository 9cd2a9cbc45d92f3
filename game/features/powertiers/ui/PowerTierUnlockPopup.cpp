#include "game/features/powertiers/ui/PowerTierUnlockPopup.h"

#include "game/features/powertiers/PowerTiersText.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerTierUnlockPopup, _iconRoot, _icon, _tierLineText, _titleText, _descriptionText)

void PowerTierUnlockPopup::SetTier(int tier, Ref<Sprite> icon, std::string description) {
    _tierLineText->SetText(PowerTiersText::GetUnlockedTierLine(tier));
    _titleText->SetText(PowerTiersText::Localize(PowerTiersText::UnlockedKey, PowerTiersText::UnlockedFallback));
    if (icon) _icon->SetSprite(icon);
    _descriptionText->SetText(std::move(description));
}

}  // namespace flumeway
