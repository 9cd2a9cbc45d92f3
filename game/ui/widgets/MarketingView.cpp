/*
 * Ties the panel to the game phase: a change to MARKETING_OPTIONS shows it, and a change to any
 * other phase hides it.
 */
#include "game/ui/widgets/MarketingView.h"

#include "game/race/flow/phases/FSMManager.h"

namespace flumeway {

FIELDS(MarketingView, m_FadeInDuration, m_FadeOutDuration, PanelGo, BackgroundIsColorBtn, BackgroundIsColorWrapper,
       BackgroundIsSkyboxBtn, BackgroundColorInput, ShowUiToggle, PlayerSkinButtons, BotsSkinButtons, BotsAmountSlider,
       BotsDensitySlider, BotsAmountNum, BotsDensityNum)

void MarketingView::OnGamePhaseChanged(GamePhase phase) {
    if (phase == GamePhase::MARKETING_OPTIONS) Show();
    else Hide();
}

}  // namespace flumeway
