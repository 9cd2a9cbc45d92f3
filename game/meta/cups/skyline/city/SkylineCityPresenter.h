// The city world's decor: it has the three cities with their tracks, and while one is shown it holds the scene's fog,
// sky and far plane against whoever else writes them. Releasing puts back what was there.
#pragma once

#include "engine/picture/Environment.h"
#include "game/meta/cups/skyline/SkylineTrackData.h"
#include "game/meta/cups/skyline/city/SkylineCityLighting.h"
#include "game/meta/cups/skyline/city/SkylineCityRenderer.h"

namespace flumeway {

class SkylineCityPresenter : public engine::Component {
    COMPONENT_TYPE(SkylineCityPresenter, engine::Component)

public:
    static constexpr int ExecutionOrder = SkylineCityRenderer::ExecutionOrder - 1;
    static constexpr float GameCameraFar = 2000;  // only a camera with this far plane is raised

    engine::Ref<SkylineCityRenderer> _renderer;
    std::vector<engine::Ref<SkylineTrackData>> _tracks;
    std::vector<engine::Ref<SkylineCityData>> _raceCities;  // from the first race on
    engine::Color _fogColour{0.78f, 0.88f, 0.97f};
    float _fogDensity = 0.0006f;
    engine::Ref<engine::Material> _skybox;  // none: the sky is never held
    SkylineCityLight _light;
    float _groundY = 0;

    engine::Ref<SkylineCityRenderer> Renderer() const { return _renderer; }
    engine::Ref<SkylineCityData> City() const { return _renderer ? _renderer->City() : nullptr; }
    engine::Ref<SkylineTrackData> TrackFor(int raceInCup) const;  // both may be none
    engine::Ref<SkylineCityData> CityFor(int raceInCup) const;

    void HoldFog(bool hold);
    void HoldSky(bool hold);
    void HoldFarPlane(bool hold);
    void ReleaseHolds();

protected:
    void OnEnable() override { SkylineCityLighting::Apply(_light, _groundY); }
    void OnLateFrame() override;
    void OnDestroy() override { ReleaseHolds(); }

private:
    struct Fog {
        bool isOn = false;
        engine::FogMode mode = engine::FogMode::Linear;
        engine::Color colour;
        float density = 0;
    };
    static void SetFog(const Fog& fog);
    void ApplyFog() const;
    void ApplySky() const;
    void ApplyFarPlane();

    bool _holdFog = false;
    bool _holdSky = false;
    bool _holdFar = false;
    Fog _savedFog;
    engine::Ref<engine::Material> _savedSkybox;
    engine::Ref<engine::Camera> _raisedCamera;
};

}  // namespace flumeway
