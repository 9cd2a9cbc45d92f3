// The tubes whose surface a racer touches, and those that it left last: touching these again is no landing.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"

#include <optional>
#include <vector>

namespace flumeway {

class PathFollower;
class TubeSceneController;
enum class TubeType;

class TubeContacts {
public:
    using Tube = engine::Ref<TubeSceneController>;

    const std::vector<Tube>& TubesThatCharacterIsOn() const { return touched; }  // some may be destroyed
    bool IsCharacterOnTube(TubeType type) const;                                 // whether one of them is of this type
    TubeType GetCurrentTubeType(const Tube& followed) const;
    Tube Last() const { return touched.empty() ? nullptr : touched.back(); }
    bool IsEmpty() const { return touched.empty(); }
    void Touch(const Tube& tube);
    void Leave(const Tube& tube);
    void CleanupTubes() { touched.clear(); }
    void CleanupMissingTubes();

    void RecordTakeOffTubes(const PathFollower* follower);  // from what is touched now
    bool IsLeft(const Tube& tube) const;                    // among those that it took off from
    bool IsTouchingTubeSinceTakeOff() const;
    bool IsTakeOffSlide(const Tube& tube, const PathFollower* follower) const;  // that it followed, or a neighbour
    void ForgiveTouch(const Tube& tube, const PathFollower* follower);          // of those

    bool TubeCollisionCheckingEnabled = true;  // a touch may land the rider, and losing the last may make it jump
    std::optional<engine::Vector3> _missedLandingSweepStart;  // where the search for slides between two steps goes on

private:
    std::vector<Tube> touched, _takeOffTubes;
    Tube _takeOffSlide;  // that it followed
};

}  // namespace flumeway
