// A panel of options for recording advertisements. It is shown in the phase of that name alone, and only holds its
// controls for whoever records.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/ui/View.h"

namespace flumeway {

class MarketingView : public View<MarketingView> {
    COMPONENT_TYPE(MarketingView, View<MarketingView>)

public:
    using Part = engine::Ref<engine::SceneObject>;

    Part PanelGo;
    Part BackgroundIsColorBtn;
    Part BackgroundIsColorWrapper;
    Part BackgroundIsSkyboxBtn;
    engine::Ref<engine::InputField> BackgroundColorInput;
    engine::Ref<engine::Toggle> ShowUiToggle;
    std::vector<Part> PlayerSkinButtons;
    std::vector<Part> BotsSkinButtons;
    engine::Ref<engine::Slider> BotsAmountSlider;
    engine::Ref<engine::Slider> BotsDensitySlider;
    engine::Ref<engine::Label> BotsAmountNum;
    engine::Ref<engine::Label> BotsDensityNum;

    void OnGamePhaseChanged(GamePhase phase) override;
};

}  // namespace flumeway
