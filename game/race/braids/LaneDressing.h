// Tells the player what lanes there are and what they promise: an arch in its colour over each lane of a split, a sign
// on the arches of special lanes, arrows in the water of those that boost, and a mouth on every tunnel. The pattern of
// their water meets that of the track. It only changes the look. All of it stands below the lanes' tubes and goes with
// them.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Material;
class Mesh;
}  // namespace engine

namespace flumeway {

class BraidSection;
class TrackBraids;
class TubeSceneController;

class LaneDressing : public engine::Component {
    COMPONENT_TYPE(LaneDressing, engine::Component)

public:
    using Template = engine::Ref<engine::SceneObject>;

    Template arch;                  // gets its mesh here, and the lane's colour
    float archBeforeSplitEnd = 12;  // where the lanes are far enough apart
    Template boostSign;             // signs stand with their origin on top of the arch
    Template hazardSign;
    Template shortcutSign;
    float shortcutShare = 0.85f;  // a lane is one if it has at most so much of the track's length beside it
    Template arrow;               // a model of one mesh that lies on the floor
    float arrowsEvery = 14;

    void Dress(const TrackBraids& braids);

protected:
    void OnDestroy() override;

private:
    void DressLane(const TrackBraids& braids, const BraidSection& section, int chain);
    static void JoinWater(const BraidSection& section, int chain);
    Template SignOf(const TrackBraids& braids, const BraidSection& section, int chain) const;
    engine::SceneObject& RaiseArch(TubeSceneController& tube, float way, engine::Material& colour);
    void LayArrows(TubeSceneController& tube) const;

    engine::Ref<engine::Mesh> archMesh;
};

}  // namespace flumeway
