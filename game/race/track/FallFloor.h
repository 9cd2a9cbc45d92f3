// Ends a flight that has missed the course, long before the sea would: triggers lie in steps below the track, just
// where no glide reaches a slide, a pad, a ring or the pool any more. They go with the track's finish tube.
// A cloud catches the player there.
#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace flumeway {

class FallFloor : public engine::Component {
    COMPONENT_TYPE(FallFloor, engine::Component)

public:
    float stepSize = 50;                     // metres, the edge of one trigger
    float bestGlide = 1.7f;                  // metres of way for each of height; a fifth more than a rider makes
    float margin = 24;                       // metres below that: what a level flight gains before it falls fastest
    engine::Ref<engine::SceneObject> cloud;  // its top is at its origin

protected:
    void OnCreate() override;

private:
    void OnLevelGenerated();
    void CatchPlayer();
    void RemoveCloud();
    engine::Routine LayWhenLanesStand();
    void Lay(const std::vector<engine::Vector3>& course, engine::SceneObject& parent, float lowest) const;

    engine::RoutineHandle laying;
    engine::Ref<engine::SceneObject> floor, shownCloud;
};

}  // namespace flumeway
