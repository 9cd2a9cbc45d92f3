// Announces a new rank.
#pragma once

#include "engine/interface/Image.h"
#include "game/ui/views/RevealPopup.h"

namespace flumeway {

class LeaguesRankView;
struct LeaguesRankData;

class LeagueUpOverlayPopup : public RevealPopup {
    COMPONENT_TYPE(LeagueUpOverlayPopup, RevealPopup)

public:
    void SetLeague(const LeaguesRankData& rank);

protected:
    Object Icon() const override { return _leagueIcon; }

private:
    engine::Ref<LeaguesRankView> _leaguesRankView;
    engine::Ref<engine::Image> _raysImage;
    Object _leagueIcon;
};

}  // namespace flumeway
