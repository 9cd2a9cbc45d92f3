// Mirrors the scene's tubes and lanes into the race world. A tube reports that its geometry changed or that it goes;
// what was reported is built at the next sync, tubes on inactive objects once they are active.
#pragma once

#include "game/race/simulation/RaceWorld.h"

namespace flumeway {

class DotsSlideSync {
public:
    void Reset() { *this = {}; }  // the race world was emptied
    void MarkDirty(engine::Ref<TubeSceneController> tube);
    void Release(RaceWorld& world, engine::Ref<TubeSceneController> tube);
    void Sync(RaceWorld& world);

    Handle<SlideTube> TryGetTubeEntity(engine::Ref<TubeSceneController> tube) const;  // none until it is built
    int TubeCount() const { return int(tubes.size()); }

private:
    // What a lane looked like when it was last written.
    struct LaneSignature {
        size_t count = 0;
        engine::ObjectId first, last;
        bool isComplete = false;
        bool operator==(const LaneSignature&) const = default;
    };
    template <typename Test>
    void Forget(RaceWorld& world, Test test);
    void BuildDirtyTubes(RaceWorld& world);
    void SyncLanes(RaceWorld& world);

    struct Tube {
        engine::Ref<TubeSceneController> source;
        Handle<SlideTube> slide;
    };
    std::vector<Tube> tubes;
    std::vector<engine::Ref<TubeSceneController>> _dirtyTubes;
    std::vector<LaneSignature> _laneSignatures;  // the main chain, then the racing lanes
    bool _lanesDirty = true;
};

}  // namespace flumeway
