// The main menu's way to the slingshot: it shows the tickets, or, greyed, how long the event still rests.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/ShineEffect.h"
#include "engine/scene/Component.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class Translator;

class SlingshotMainMenuButton : public engine::Component {
    COMPONENT_TYPE(SlingshotMainMenuButton, engine::Component)

public:
    void OnSlingshotModeButtonClicked();

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    engine::Routine RefreshLoop();
    void OnBalanceChanged(CurrencyType type, int change, engine::Ref<engine::SceneObject> origin);
    void UpdateButton();
    void UpdateBackground(bool isOnCooldown);

    engine::Ref<engine::Label> _ticketsAmountText, _labelText;
    engine::Ref<engine::SceneObject> _playIndicator;
    engine::Ref<Translator> _labelTranslator;
    engine::Ref<engine::RectTransform> _comingSoonTooltipAnchor;  // none: its own rectangle
    engine::Ref<engine::Sprite> _grayedOutBackgroundSprite, _activeBackgroundSprite;
    engine::Ref<engine::Image> _widgetBackground;  // it is hidden while the mode is off
    engine::Ref<engine::ShineEffect> _backgroundShinyEffect;

    bool _isStarted = false;
    bool _wasOnCooldown = false;
};

}  // namespace flumeway
