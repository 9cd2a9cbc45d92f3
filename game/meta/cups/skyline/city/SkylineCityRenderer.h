// Draws a city for the main camera, instanced and without scene objects, and tells its shaders where to open the
// tunnel and the hole between camera and rider. Its buffers are made once for each city.
#pragma once

#include "engine/picture/Graphics.h"
#include "engine/scene/Component.h"
#include "game/meta/cups/skyline/city/SkylineCityData.h"

namespace flumeway {

class SkylineCityRenderer : public engine::Component {
    COMPONENT_TYPE(SkylineCityRenderer, engine::Component)

public:
    static constexpr int ExecutionOrder = 31000;  // after all that moves the camera
    static constexpr int CityLayer = 24;
    static constexpr int MaxInstancesPerDraw = 1023;
    static constexpr int FrustumPlaneCount = 6;
    static constexpr float SeeThroughRadius = 3;      // metres
    static constexpr float SeeThroughTargetLift = 1;  // metres
    static constexpr float AllSpaceDistance = 1e7f;

    static std::array<engine::Plane, FrustumPlaneCount> AllSpace();  // a frustum that every point is in

    engine::Ref<SkylineCityData> City() const { return _city; }
    void SetCity(engine::Ref<SkylineCityData> city);  // none keeps the present one
    int Detail() const { return _detail; }
    void SetDetail(int detail);
    void SetSeeThroughTarget(engine::Ref<engine::SceneObject> target) { _seeThroughTarget = target; }

    void Render(engine::Camera& camera);
    int DrawCount() const { return drawCount; }  // of the last Render

protected:
    void OnCreate() override { Initialise(); }
    void OnLateFrame() override;

private:
    void Initialise();
    engine::DrawSettings Parameters(engine::Camera& camera) const;
    void SendOpenings(engine::Vector3 eye) const;
    void DrawFarCellsAndShadow(const engine::DrawSettings& settings);
    void DrawBatch(const SkylineInstanceBatch& batch, std::span<const int> visible,
                   const engine::DrawSettings& settings);
    void DrawLevels(const SkylineInstanceBatch& batch, std::span<const int> visible, engine::Vector3 eye,
                    const engine::DrawSettings& settings);
    void DrawScratch(const engine::Ref<engine::Mesh>& mesh, std::span<const engine::Ref<engine::Material>> materials,
                     const engine::DrawSettings& settings);

    engine::Ref<SkylineCityData> _city;
    int _detail = SkylineLodRules::HighTierDetail;
    engine::Ref<engine::SceneObject> _seeThroughTarget;
    engine::Bounds _worldBounds{{}, {3000, 3000, 3000}};
    std::array<engine::Plane, FrustumPlaneCount> _frustum;
    std::vector<std::vector<int>> _visible;  // for each batch
    std::vector<engine::Matrix4> _scratch;   // of the next draw
    engine::PropertyBlock _farProperties;
    int drawCount = 0;
};

}  // namespace flumeway
