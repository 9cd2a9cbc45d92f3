#include "game/meta/missions/leagues/LeagueUpOverlayPopup.h"

#include "game/meta/missions/leagues/tower/LeaguesStepViews.h"

namespace flumeway {

using namespace engine;

FIELDS(LeagueUpOverlayPopup, _leaguesRankView, _raysImage, _leagueIcon)

void LeagueUpOverlayPopup::SetLeague(const LeaguesRankData& rank) {
    constexpr float RaysAlpha = 0.5f;
    _leaguesRankView->SetData(rank, {.shines = true});
    _raysImage->SetColor(rank.color.WithAlpha(RaysAlpha));
}

}  // namespace flumeway
