// Celebrates a new tier.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/ui/views/RevealPopup.h"

namespace flumeway {

class PowerTierUnlockPopup : public RevealPopup {
    COMPONENT_TYPE(PowerTierUnlockPopup, RevealPopup)

public:
    void SetTier(int tier, engine::Ref<engine::Sprite> icon, std::string description);

protected:
    Object Icon() const override { return _iconRoot; }

private:
    Object _iconRoot;
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Label> _tierLineText, _titleText, _descriptionText;
};

}  // namespace flumeway
