// A start or finish island with two looks: its own, and that of a roof in the city. The finish has a podium, the
// terrace round its pool, which is set on the nearest of the city's finish roofs.
#pragma once

#include "engine/picture/Renderer.h"

namespace flumeway {

class PoolController;

class SkylineDeck : public engine::Component {
    COMPONENT_TYPE(SkylineDeck, engine::Component)

public:
    static constexpr const char* PodiumName = "SkylinePodium";
    static constexpr float PodiumRoofReach = 60;  // metres from the pool's water

    std::vector<engine::Ref<engine::Renderer>> _liveRenderers;  // only in its own look
    std::vector<engine::Ref<engine::Renderer>> _cityRenderers;  // only in the city
    std::vector<engine::Ref<engine::SceneObject>> _cityMoved;
    std::vector<engine::Vector3> _cityPositions;  // of those, as the deck sees them

    void SetCityLook(bool cityLook);
    void AlignPodium(const std::vector<engine::Vector4>* roofs);  // x, z and the yaw in w; null: back to its place

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void PlacePodium();

    std::vector<engine::Vector3> _livePositions;
    engine::Ref<engine::SceneObject> _podium;
    engine::Vector3 _podiumCentre;  // of its mesh
    engine::Ref<PoolController> _pool;
    std::vector<engine::Vector4> _roofs;
    engine::Vector3 _placedPosition;  // of the deck, when the podium was placed
    engine::Quaternion _placedRotation;
};

}  // namespace flumeway
