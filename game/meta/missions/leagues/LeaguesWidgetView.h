// The player's rank, the way to the next one, and the experience. The main menu's is a button; another floats in over
// other screens. It keeps what it shows, so that a gain can be counted up from there.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

struct LeaguesRankData;

class LeaguesWidgetView : public engine::Component {
    COMPONENT_TYPE(LeaguesWidgetView, engine::Component)

public:
    void UpdateProgress();
    void UpdateProgressAnimated();
    engine::Ref<engine::SceneObject> XPIconTransform() const { return _xpIconTransform; }
    void Callback_OnWidgetButtonClicked();

protected:
    void OnCreate() override;

private:
    void ShowRank(const LeaguesRankData* rank);
    void ShowXp(int xp);
    void ApplyProgress(float value);
    void UpdateBadge();
    engine::Routine CountXp(int target);

    bool _isButtonWidget = false;
    engine::Ref<engine::Image> _leagueIcon, _currentLeagueProgress;
    engine::Ref<engine::Label> _playerXp;
    engine::Ref<engine::SceneObject> _xpIconTransform;
    engine::Ref<engine::SceneObject> _notification;  // a reward waits on the tower

    int _currentXp = 0;
    float _currentProgress = 0;
    const LeaguesRankData* _currentRank = nullptr;
    MotionGroup motions;
    engine::RoutineHandle counting;
};

}  // namespace flumeway
